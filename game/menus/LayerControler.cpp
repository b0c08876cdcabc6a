#include "game/menus/LayerControler.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadUserData.h"
#include "game/foundation/ToolControler.h"
#include "game/foundation/UIDatamManager.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/menus/NavalGuideControler.h"
#include "game/menus/TabPage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/MapControl.h"

REGISTER(LayerControler, Component)

namespace {
constexpr float kLightPlaces[] = {-263, -131, 0, 133, 265};
constexpr float kWidth = 132, kChosenWidth = 195, kSpan = 1000;  // between two screens
constexpr float kTabTime = 0.3f;
constexpr int kTallRise = 50;

void TakeTouches(const Ref<Button>& button, bool on) {
  if (Image* image = button->Get<Image>()) image->takesTouches = on;
}
void Step(int step) {
  if (NavalGuideControler::_instence) NavalGuideControler::_instence->StartGuideStep(step);
}
}  // namespace

void LayerControler::Started() {
  for (size_t i = 0; i < goUIList.size(); i++) goUIList[i]->Show(i == Map);
  fiveLayer->SetLocalPosition({-kSpan * Map, 0, 0});
  if (ToolControler::IsFullScreen()) KeepClearOfEdges();
  EffectSoundManager::PlayLoopMusic(EffectSoundType(86), false);
  ButtonAddlistener();
  if (MapControl::_instance) MapControl::_instance->EnterTab(Map);
  for (int step : {70, 4, 7, 10}) Step(step);
  SetLevelAndPro();
  ShowMoney();
  PlayerDataManage::_instance->moneyChanged.Add(this, &LayerControler::ShowMoney);
  CallLater(&LayerControler::PayNotSendCheck, 3);
}

// Tall windows have round corners and cameras: the bars reach further in, and what lies between
// them gives way.
void LayerControler::KeepClearOfEdges() {
  const auto grow = [](SceneObject* part, float height) {
    RectOf(*part).SetHeight(RectOf(*part).Height() + height);
  };
  ToolControler::FullScreenMove(TopNode, kTallRise);
  ToolControler::FullScreenMove(fiveButtonNode, -kTallRise);
  heighAll += kTallRise;
  grow(_maskImage->object, kTallRise);
  for (const Ref<Button>& button : _buttonList) grow(button->object, kTallRise);
  for (const Ref<SceneObject>& part : betweenBars) grow(part, -2 * kTallRise);
}

void LayerControler::PayNotSendCheck() { SdkHolder::PayNotSend(); }

void LayerControler::ButtonAddlistener() {
  for (int i = 0; i < static_cast<int>(_buttonList.size()); i++) {
    _buttonList[i]->clicked.Add(this, [this, i](SceneObject*) {
      EffectSoundManager::PlaySingleMusic(EffectSoundType(132));
      if (i == Shop) goleOrGem = 0;
      OnButtonChangeLayer(i, _buttonList[i], true);
    });
    ToolControler::AddTriggerListenerDowenButton(_buttonList[i]);
  }
  levelButton->clicked.Add(this, &LayerControler::OnLevelButton);
  goldButton->clicked.Add(this, &LayerControler::OnGoldButton);
  dimondButton->clicked.Add(this, &LayerControler::OnDimondButton);
  setUpButton->clicked.Add(this, &LayerControler::OnSetUpButton);
  for (const Ref<Button>& button : {levelButton, goldButton, dimondButton, setUpButton})
    ToolControler::AddTriggersListener(button->object, false, false, true);
}

// ---------------------------------------------------------------------------------------- tabs
void LayerControler::OnButtonChangeLayer(int index, Button* button, bool isNavalGuide) {
  if (index == Map && isNavalGuide && !_redPointList[Map]->object->IsOn()) Step(70);
  ComeAndOutLayer(index);
  buttonWitch.Stop();
  buttonWitch = StartRoutine(&LayerControler::ButtonWitch,
                             Ref<Button>(button ? button : _buttonList[index].get()));
}

void LayerControler::ComeAndOutLayer(int index) {
  goUIList[index]->Show(true);
  _maskImage->takesTouches = index != Map;  // the map lies under the bar
  const int last = lastButtonIndex;
  if (bgSmall) bgSmall->Show(index == Information);
  if (index < static_cast<int>(pages.size()) && pages[index]) pages[index]->EnterTab(last);
  if (index == Information) Step(5);
  if (index == Map) Step(100);
  if (last != index && last < static_cast<int>(pages.size()) && pages[last])
    pages[last]->LeaveTab();
}

Routine LayerControler::ButtonWitch(Ref<Button> button) {
  for (float t = 0.05f; t <= 1.0001f; t += 0.05f) {
    const bool first = t < 0.06f;
    for (int i = 0; i < static_cast<int>(_buttonList.size()); i++) {
      const bool chosen = _buttonList[i] == button;
      Rect& rect = RectOf(*_buttonList[i]->object);
      rect.SetSize({Lerp(rect.Width(), chosen ? kChosenWidth : kWidth, t), heighAll});
      SceneObject* icon = _buttonIcon[i]->object;
      if (!chosen) {
        if (first) ScaleTo(icon, 1.f, kTabTime);
        continue;
      }
      if (!first) continue;
      MoveXTo(_maskImage->object, kLightPlaces[i], 2 * kTabTime).Ease(OutQuartic);
      Sequence().Append(ScaleTo(icon, 1.4f, kTabTime)).Append(Punch(icon, {0, 14, 0}, 0.2f, 2));
      const int last = lastButtonIndex;
      lastButtonIndex = i;
      SlideTo(i, last);
    }
    co_await Seconds(0.01f);
  }
}

// Only the screens that pass by are shown; neighbours change faster.
void LayerControler::SlideTo(int index, int lastIndex) {
  const int way = std::abs(index - lastIndex), between = index > lastIndex ? index - 1 : index + 1;
  for (int i = 0; i < static_cast<int>(fiveLayerList.size()); i++)
    fiveLayerList[i]->Show(i == index || i == lastIndex || (way >= 2 && i == between));
  const float time = way == 1 ? 0.354f : 2 * kTabTime;
  MoveXTo(fiveLayer, -kSpan * static_cast<float>(index), time).Ease(OutQuartic);
}

bool LayerControler::HasNews(int tab) const {
  return tab < static_cast<int>(pages.size()) && pages[tab] && pages[tab]->HasNews();
}

void LayerControler::Update() {
  bool others = false;
  for (int tab : {Information, Heroes, Chests, Shop}) {
    const bool news = HasNews(tab);
    others |= news;
    _redPointList[tab]->object->Show(news);
  }
  // The map's badge leads a newcomer to the second stage.
  _redPointList[Map]->object->Show(
      !others && !PlayerDataManage::_instance->_save_data._past_stage_list.Contains(1002));
}

// ------------------------------------------------------------------------------------- top bar
void LayerControler::OnLevelButton() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  OnButtonChangeLayer(Information, nullptr, true);
}

void LayerControler::OnGoldButton() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  goleOrGem = 1;
  OnButtonChangeLayer(Shop, nullptr, true);
}

void LayerControler::OnDimondButton() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  goleOrGem = 2;
  OnButtonChangeLayer(Shop, nullptr, true);
}

void LayerControler::OnSetUpButton() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  if (openSettings) openSettings();
}

void LayerControler::ShowMoney() {
  goldNumberText->SetText(ToolControler::UnitConversion(
      static_cast<float>(PlayerDataManage::_instance->GetGoldNumber())));
  dimondNumberText->SetText(ToolControler::UnitConversion(
      static_cast<float>(PlayerDataManage::_instance->GetDiamondNumber())));
}

void LayerControler::WriteExp(float exp, int need) {
  levelProText->SetText(ToolControler::UnitConversion(exp) + "/" +
                        ToolControler::UnitConversion(static_cast<float>(need)));
  levelPro->fill = need > 0 ? std::min(exp / static_cast<float>(need), 1.f) : 0;
}

void LayerControler::SetLevelAndPro() {
  const PlayerSaveData& player = PlayerDataManage::_instance->_save_data;
  const auto& row = ReadUserData::_instance->GetDataByLevel(player._user_level);
  levelText->SetText(std::to_string(player._user_level));
  WriteExp(static_cast<float>(player._user_exp), row.Exp);
  if (row.Level == 0 || row.MaxLevel > player._user_level) return;
  levelPro->fill = 1;
  levelProText->SetText("MAX");
}

void LayerControler::SetLevelAndProByAnim(int origeLevel, int nowLevel, float origeExp,
                                          float nowExp) {
  const int need = ReadUserData::_instance->GetDataByLevel(nowLevel).Exp;
  const auto write = [this, need](float exp) { WriteExp(exp, need); };
  if (origeLevel == nowLevel) {
    CountTo(this, origeExp, nowExp, 0.3f, write);
    return;
  }
  Sequence()
      .Append(CountTo(this, origeExp, static_cast<float>(need), 0.2f, write))
      .Append(ScaleTo(levelStart->object, 1.2f, 0.2f))
      .Call([this, nowLevel, write] {
        levelText->SetText(std::to_string(nowLevel));
        write(0);
      })
      .Append(ScaleTo(levelStart->object, 1.f, 0.2f))
      .Join(CountTo(this, 0, nowExp, 0.2f, write));
}

// ---------------------------------------------------------------------------------- challenges
void LayerControler::InChallengeLayer() {
  for (const Ref<Button>& button : {levelButton, goldButton, dimondButton})
    button->interactable = false;
  if (MapControl::_instance) MapControl::_instance->CloseBeginPlane();
  std::vector<vec3>& places = UIDatamManager::_instance->downFiveButtonImage;
  if (places.empty())
    places = {_maskImage->object->LocalPosition(), fiveButtonNode->LocalPosition(),
              fiveButtonBg->object->LocalPosition(), TopNode->LocalPosition()};
  Sequence()
      .Append(MoveYTo(fiveButtonNode, places[1].y - 200, 0.5f))
      .Join(MoveYTo(fiveButtonBg->object, places[2].y - 200, 0.5f))
      .Join(MoveYTo(_maskImage->object, places[0].y - 200, 0.15f))
      .Join(MoveYTo(TopNode, places[3].y + 200, 0.2f))
      .Wait(0.2f)
      .Append(MoveYTo(TopNode, places[3].y, 0.25f));
}

void LayerControler::OutChanllengeLayer() {
  for (const Ref<Button>& button : {levelButton, goldButton, dimondButton})
    button->interactable = true;
  const std::vector<vec3>& places = UIDatamManager::_instance->downFiveButtonImage;
  if (places.size() < 4) return;
  fiveButtonNode->SetLocalPosition({places[1].x, places[1].y - 200, 0});
  _maskImage->object->SetLocalPosition(
      {_maskImage->object->LocalPosition().x, places[0].y - 200, 0});
  Sequence()
      .Append(MoveYTo(TopNode, places[3].y + 200, 0.2f))
      .Wait(0.4f)
      .Call([] {
        if (MapControl::_instance) MapControl::_instance->OpenBeginPlane();
      })
      .Append(MoveYTo(TopNode, places[3].y, 0.25f))
      .Join(MoveYTo(fiveButtonNode, places[1].y, 0.15f))
      .Join(MoveYTo(fiveButtonBg->object, places[2].y, 0.15f))
      .Join(MoveYTo(_maskImage->object, places[0].y, 0.15f));
}

// --------------------------------------------------------------------------------------- locks
void LayerControler::SetDownFiveButton(bool _value) {
  for (const Ref<Button>& button : _buttonList) TakeTouches(button, _value);
}

void LayerControler::CloseAllButton(bool mapButton) {
  SetDownFiveButton(false);
  for (const Ref<Button>& button : {levelButton, goldButton, dimondButton, setUpButton}) {
    TakeTouches(button, false);
    button->interactable = false;
  }
  if (mapButton && MapControl::_instance) MapControl::_instance->MapPlaneClickControl(1, 1001);
}

void LayerControler::OpenAllButton() {
  SetDownFiveButton(true);
  for (const Ref<Button>& button : {levelButton, goldButton, dimondButton, setUpButton}) {
    TakeTouches(button, true);
    button->interactable = true;
  }
  if (MapControl::_instance) MapControl::_instance->MapPlaneClickControl(3, 1001);
}

void LayerControler::OpenInformationButton() { TakeTouches(_buttonList[Information], true); }
void LayerControler::OpenMapOneShovelButton() {
  if (MapControl::_instance) MapControl::_instance->MapPlaneClickControl(2, 1001);
}
