/*
 * Runs the frame of the main menu: five pages on one sliding strip, the tabs, and a top bar with
 * level and money. A change of tab goes through OnButtonChangeLayer, which enters the new page and
 * leaves the old one, then starts ButtonWitch to move highlight, strip and tab widths.
 * `lastButtonIndex` names the open page and still means the old one while Enter and Leave run.
 * During a slide LateUpdate places the pages from what LineUp stored. The last methods take the
 * bars away for a challenge or lock them.
 */
#include "game/menus/LayerControler.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Log.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sight.h"
#include "engine/ui/Text.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/foundation/ui/UIBase.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/epic/ChallengeLayer.h"
#include "game/menus/heroes/RoleControl.h"
#include "game/menus/popups/SetUp.h"
#include "game/menus/tutorial/Moment.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/rewards/ChestControler.h"
#include "game/services/SdkHolder.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/MapControl.h"
#include "game/store/gifts/ShovolGiftControler.h"
#include "game/store/offers/DVGiftPlane.h"
#include "game/store/shop/ShopControler.h"
#include "game/store/vip/VipControlor.h"

REGISTER(LayerControler, Component)

namespace {
constexpr const char* kSource = "LayerControler";
// Indexed by Tab, as kHighlightX is, so both must keep the order of the tabs.
constexpr const char* kTabNames[] = {"信息", "角色", "地图", "宝箱", "商城"};

constexpr float kHighlightX[] = {-263, -131, 0, 133, 265};
constexpr float kScreenSpan = 1000;  // from one screen to the next
constexpr float widthAll = 132, widthSelect = 195;
constexpr float kChosenIcon = 1.4f, kIconHop = 20;
constexpr float changeLayerTime = 0.3f;
constexpr int kWidthSteps = 20;
constexpr float kTallRise = 50;      // how much further in the bars of tall windows reach
constexpr float kAway = 200;         // where bars wait during a challenge
constexpr float kPageCovers = 0.8f;  // seconds until nothing of the map is seen

void TakeTouches(const Button& button, bool on) { button.Get<Image>()->takesTouches = on; }
}  // namespace

// --------------------------------------------------------------------------------------- start
void LayerControler::Started() {
  CloseFiveUI();
  if (ToolControler::IsFullScreen()) KeepClearOfEdges();
  // Read after KeepClearOfEdges, which shifts TopNode on tall windows; the challenge moves bring
  // the bar back to this height.
  topRest_ = TopNode->LocalPosition().y;
  EffectSoundManager::PlayLoopMusic(EffectSoundType::大厅, false);
  for (Moment moment : {Moment::MapInView, Moment::HomeFromFirstBattle,
                        Moment::HomeFromSecondBattle, Moment::ShovelsAtHome})
    Teach(moment);
  ButtonAddlistener();
  MapControl::_instance->OpenMapPlane();
  SetLevelAndPro();
  ShowMoney();
  Player().moneyChanged.Add(this, &LayerControler::ShowMoney);
  CallLater(&LayerControler::PayNotSendCheck, 3);
  SdkHolder::SendNews();  // of a battle; or the last visit found no cloud
}

// Tall windows have round corners and cameras: the bars reach further in, and what lies between
// them gives way.
void LayerControler::KeepClearOfEdges() {
  const auto grow = [](SceneObject* part, float height) {
    RectOf(*part).SetHeight(RectOf(*part).Height() + height);
  };
  ToolControler::FullScreenMove(TopNode, kTallRise);
  ToolControler::FullScreenMove(fiveButtonNode->Parent(), -kTallRise);
  // ButtonWitch writes `heighAll` into the tabs at every step, so without this the first change of
  // tab would undo the growth below.
  heighAll += kTallRise;
  grow(_maskImage->object, kTallRise);
  for (const Ref<Button>& button : _buttonList) grow(button->object, kTallRise);
  for (const Ref<SceneObject>& part : betweenBars) grow(part, -2 * kTallRise);
}

void LayerControler::ButtonAddlistener() {
  for (int i = 0; i < kTabs; i++) {
    _buttonList[i]->clicked.Add(this,
                                [this, i](SceneObject*) { OnClickDownButton(_buttonList[i], i); });
    ToolControler::AddTriggerListenerDowenButton(_buttonList[i]);
  }
  levelButton->clicked.Add(this, &LayerControler::OnLevelButton);
  goldButton->clicked.Add(this, &LayerControler::OnGoldButton);
  dimondButton->clicked.Add(this, &LayerControler::OnDimondButton);
  setUpButton->clicked.Add(this, &LayerControler::OnSetUpButton);
  for (const Ref<Button>& button : {levelButton, goldButton, dimondButton, setUpButton})
    ToolControler::AddTriggersListener(button->object, false, false, true);
}

void LayerControler::PayNotSendCheck() { SdkHolder::PayNotSend(); }

// ---------------------------------------------------------------------------------------- tabs
// The map's page stays on: hiding it for a moment would end the scroll that it has begun.
void LayerControler::CloseFiveUI() {
  for (int i = 0; i < kTabs; i++) goUIList[i]->Show(i == Map);
}
void LayerControler::OpenUIByIndex(int index) { goUIList[index]->Show(true); }

void LayerControler::OnClickDownButton(Button* button, int index) {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::按钮_标签);
  // A plain tap clears the section that an earlier tap on gold or gems chose, and ScrollShop then
  // leaves the shop's position alone.
  if (index == Shop) goleOrGem = ShopTop;
  OnButtonChangeLayer(index, button, true);
}

// `button` may be null, as from the top bar; the tab's own button then stands in. The pages change
// before ButtonWitch starts, because ComeAndOutLayer needs the old `lastButtonIndex`. Stopping the
// running routine keeps two of them from setting the widths against each other.
void LayerControler::OnButtonChangeLayer(int index, Button* button, bool isNavalGuide) {
  if (index == Map && isNavalGuide && !_redPointList[Map]->object->IsOn()) Teach(Moment::MapInView);
  ComeAndOutLayer(index);
  buttonWitch.Stop();
  buttonWitch = StartRoutine(&LayerControler::ButtonWitch,
                             Ref<Button>(button ? button : _buttonList[index].get()));
}

// A tap on the tab already open enters it again but leaves nothing. What OpenUIByIndex switches on
// stays on when another tab is chosen, and LineUp lets a page pass by only if it has been switched
// on.
void LayerControler::ComeAndOutLayer(int index) {
  const int from = lastButtonIndex;
  OpenUIByIndex(index);
  SetFiveLayerActive(true, index);  // no routine starts on a hidden page
  Enter(index, from);
  if (from != index) Leave(from);
}

// `from` is the tab the player comes from: the chest page gets Left from a tab with a lower index,
// Right from the shop, and Here when it was open already.
void LayerControler::Enter(int index, int from) {
  Debug(kSource, "进入{}界面", kTabNames[index]);
  _maskImage->takesTouches = index != Map;  // the board lies under its upper edge
  switch (index) {
    case Information:
      InformationControler::_instence->ShowThisLayer();
      if (from == Map) MapControl::_instance->HideMap();
      VipControlor::_instance->SetInformButtonData();
      VipControlor::_instance->NeedOpen();
      return Teach(Moment::InformationEntered);
    case Heroes:
      return RoleControl::_instance->OpenRolePlane();
    case Map:
      MapControl::_instance->OpenMapPlane();
      MapControl::_instance->DisPlayMap();
      ChallengeLayer::_instence->MainLayerShow();
      ShovolGiftControler::_instence->SetMainGiftData();
      DVGiftPlane::_instance->UpOpenButton();
      Teach(Moment::MapTabEntered);
      if (ChapterControl::_instance->is_open_chapter)
        ChapterControl::_instance->CloseChapterPlane();
      return;
    case Chests:
      return ChestControler::_instence->ShowThisLayer(from < Chests    ? ChestControler::Left
                                                      : from == Chests ? ChestControler::Here
                                                                       : ChestControler::Right);
    case Shop:
      return ShopControler::_instence->ShowThisLayer(from != Shop);
  }
}

void LayerControler::Leave(int index) {
  Debug(kSource, "离开{}界面", kTabNames[index]);
  if (index == Information) InformationControler::_instence->StopRefresh();
  if (index == Information && InformationControler::_instence->is_showDetailedLayer)
    InformationControler::_instence->OnDetailedButton();
  if (index == Heroes) RoleControl::_instance->CloseRolePlane();
  if (index == Map) MapControl::_instance->CloseMapPlane();
}

// Its first step runs within the call that starts it: callers rely on the new `lastButtonIndex`.
Routine LayerControler::ButtonWitch(Ref<Button> button) {
  const auto index = static_cast<int>(std::ranges::find(_buttonList, button) - _buttonList.begin());
  Highlight(index);
  SetLayerActive(index, lastButtonIndex);
  lastButtonIndex = index;
  // Each step starts from the width reached so far, not from the first one: from 132 to 195, step
  // 1 adds 3.15 and step 2 a tenth of the remaining 59.85. At step 20 the share is 1, so the
  // widths end exact.
  for (int step = 1; step <= kWidthSteps; step++) {
    const float t = static_cast<float>(step) / kWidthSteps;
    for (const Ref<Button>& tab : _buttonList) {
      Rect& rect = RectOf(*tab->object);
      rect.SetSize({Lerp(rect.Width(), tab == button ? widthSelect : widthAll, t), heighAll});
    }
    co_await Seconds(0.01f);
  }
}

void LayerControler::Highlight(int index) {
  MoveXTo(_maskImage->object, kHighlightX[index], 2 * changeLayerTime).Ease(OutQuartic);
  for (int i = 0; i < kTabs; i++)
    if (i != index) ScaleTo(_buttonIcon[i]->object, 1.f, changeLayerTime);
  SceneObject* icon = _buttonIcon[index]->object;
  Sequence()
      .Append(ScaleTo(icon, kChosenIcon, changeLayerTime))
      .Append(MoveYTo(icon, kIconHop, 0.1f))
      .Append(MoveYTo(icon, 0, 0.1f));
}

// Only the two screens and the last one on the way are shown; neighbours change faster. A finger
// finds the page that comes, not those that pass below it.
void LayerControler::SetLayerActive(int index, int lastIndex) {
  // From Information to Shop `before` is Chests, so pages 0, 3 and 4 are on. For neighbours
  // `before` is the old page itself.
  const int way = std::abs(index - lastIndex), before = index > lastIndex ? index - 1 : index + 1;
  for (int i = 0; i < kTabs; i++) {
    SetFiveLayerActive(i == index || i == lastIndex || (way >= 2 && i == before), i);
    UIBase::AddCompents(goUIList[i])->takesTouches = i == index;
  }
  // The heroes page is only passed here, as on the way from the map to Information, so it gets
  // PassBy in place of a full entry.
  if (way >= 2 && before == Heroes && goUIList[Heroes]->IsOn()) RoleControl::_instance->PassBy();
  const float seconds = 2 * changeLayerTime * (way == 1 ? std::pow(0.9f, 5.f) : 1);
  if (way > 0) {
    ui::Moves(*fiveLayer, seconds);
    LineUp(index, lastIndex);
  }
  MoveXTo(fiveLayer, -kScreenSpan * static_cast<float>(index), seconds)
      .Ease(OutQuartic)
      .Then(this, [this, comes = index == Shop && lastIndex != Shop] {
        // The player may have left the shop before the strip arrived, so the tab is tested again.
        // If the shop was open already, GoShopping has done the scrolling.
        if (comes && lastButtonIndex == Shop) ScrollShop();
      });
}

// Where the tab's page would stand in view if it had no offset of its own: 0 is in place, 1000 one
// screen to the right. With the strip at -2000, Shop gives 2000.
float LayerControler::PlaceOf(int tab) const {
  return fiveLayer->LocalPosition().x + kScreenSpan * static_cast<float>(tab);
}

// However far a page comes, it follows close behind the last one, or behind the page between them:
// the finger is answered at once, and the wall is never bare. All that is in sight moves as one.
void LayerControler::LineUp(int index, int lastIndex) {
  // From Information to Shop, with Chests opened before: the strip travels 4000, but Chests starts
  // at 1000 and Shop at 2000, right behind the old page at 0. If Chests was not opened yet, Shop
  // starts at 1000.
  const int step = index > lastIndex ? 1 : -1, between = index - step;
  const auto isInSight = [this](int tab) {
    return std::abs(PlaceOf(tab) + goUIList[tab]->LocalPosition().x) < kScreenSpan;
  };
  const float last = PlaceOf(lastIndex) + goUIList[lastIndex]->LocalPosition().x;
  const float beside = kScreenSpan * static_cast<float>(step);
  const bool passesBy = between != lastIndex && between != Map && goUIList[between]->IsOn();
  // A page in sight keeps the spot it has now, so a tap during a slide causes no jump; the others
  // start from their plain place on the strip.
  for (int i = 0; i < kTabs; i++)
    slidesFrom_[i] = PlaceOf(i) + (isInSight(i) ? goUIList[i]->LocalPosition().x : 0);
  if (!isInSight(index)) slidesFrom_[index] = last + beside * (passesBy ? 2.f : 1.f);
  if (passesBy && !isInSight(between)) slidesFrom_[between] = last + beside;
  // How far the strip still has to go, with its sign. LateUpdate divides by it, and 0 means that
  // no slide is running.
  way_ = PlaceOf(index);
  wallFrom_ = wall->LocalPosition().x;
  // Map stands for "no page" here: between two other tabs the wall only finishes a way it had
  // begun. Otherwise it goes with the page that slides next to the map.
  const int tab = index == Map ? lastIndex : index;
  wallComesWith_ = index != Map && lastIndex != Map ? Map : passesBy ? between : tab;
}

void LayerControler::LateUpdate() {
  if (way_ == 0) return;
  const float left = PlaceOf(lastButtonIndex) / way_;  // 1 to 0
  // All pages shift by the same amount, the one that brings the arriving page to 0. Halfway from
  // Information to Shop, with `left` at 0.5, Shop has come from 2000 to 1000, Chests from 1000 to
  // 0 and Information from 0 to -1000.
  const auto now = [&](int tab) {
    return slidesFrom_[tab] - slidesFrom_[lastButtonIndex] * (1 - left);
  };
  // Subtracting PlaceOf cancels the strip's own movement, so a page lands where `now` says. At the
  // end the offsets are 0 and the strip alone holds the places.
  for (int i = 0; i < kTabs; i++)
    goUIList[i]->SetLocalPosition(
        {left == 0 ? 0 : now(i) - PlaceOf(i), goUIList[i]->LocalPosition().y, 0});
  float x = wallFrom_ * left;   // it may still have been on its way
  if (wallComesWith_ != Map) {  // as if the map lay beside it
    x = now(wallComesWith_);
    // The wall follows its page as far as 0 and stops there. From the map to Shop by way of Chests
    // it comes from 1000 to 0 and stays, while Chests goes on to -1000.
    x = wallComesWith_ < Map ? std::min(x, 0.f) : std::max(x, 0.f);
  }
  wall->SetLocalPosition({x, wall->LocalPosition().y, 0});
  if (left == 0) way_ = 0;
}

void LayerControler::ScrollShop() {  // it opens at its top
  if (goleOrGem == ShopGems) ShopControler::_instence->ShowGems();
  if (goleOrGem == ShopGold) ShopControler::_instence->SetLayerValue(0);
}

// The shop's own rules go on while its shelves are hidden.
void LayerControler::SetFiveLayerActive(bool is_Show, int index) {
  (index == Shop ? fiveLayerList[index]->Child(0) : fiveLayerList[index].get())->Show(is_Show);
}

void LayerControler::Pulse(SceneObject* object) { ::Pulse(object, 1.2f, 0.1f, 0.1f); }

// What holds the icon, so that the chosen tab's icon stays large.
void LayerControler::PulseTab(int index) { Pulse(_buttonIcon[index]->object->Parent()); }

void LayerControler::Update() {
  const auto badge = [this](Tab tab, bool on) {
    _redPointList[tab]->object->Show(on);
    return on;
  };
  const bool information = badge(Information, InformationControler::_instence->RefreshRedPoint());
  const bool heroes = badge(Heroes, RoleControl::_instance->RoleUpgradable());
  const bool chests = badge(Chests, ChestControler::_instence->RefreshRedPoint());
  badge(Shop, ShopControler::_instence->RefreshRedPoint());
  // The map's badge leads a newcomer to the second stage, when nothing else waits for him. The
  // shop's does not count: a gift lies there from the first minute on.
  badge(Map, !information && !heroes && !chests && !PassedStages().Contains(kSecondStage));
}

// ------------------------------------------------------------------------------------- top bar
void LayerControler::OnLevelButton() {
  PlayBigClick();
  OnButtonChangeLayer(Information, nullptr, true);
}

void LayerControler::OnGoldButton() { GoShopping(ShopGold); }
void LayerControler::OnDimondButton() { GoShopping(ShopGems); }

void LayerControler::GoShopping(ShopSection section) {
  PlayBigClick();
  goleOrGem = section;
  // With the shop open no arrival follows that would scroll it, so it is done here.
  if (lastButtonIndex == Shop) ScrollShop();
  OnButtonChangeLayer(Shop, nullptr, true);
}

void LayerControler::OnSetUpButton() {
  PlayBigClick();
  Debug(kSource, "点击设置按钮");
  SetUp::_instence->OpenLayer();
  if (SdkHolder::IsOpenGM()) SetUp::OpenGMSetting();
}

void LayerControler::ShowMoney() {
  goldNumberText->SetText(AmountText(Player().GetGoldNumber()));
  dimondNumberText->SetText(AmountText(Player().GetDiamondNumber()));
}

void LayerControler::WriteExp(float exp, int need) {
  levelProText->SetText(ToolControler::UnitConversion(exp) + "/" + AmountText(need));
  // Capped at a full bar; a need of 0 shows an empty one instead of dividing by it.
  levelPro->fill = need > 0 ? std::min(exp / static_cast<float>(need), 1.f) : 0;
}

void LayerControler::SetLevelAndPro() {
  levelRun_.Complete();  // else it would go on to an older number
  if (lastButtonIndex == Information) InformationControler::_instence->SetInformationData(false);
  const PlayerSaveData& player = Player()._save_data;
  const auto& row = ReadUserData::_instance->GetDataByLevel(player._user_level);
  levelText->SetText(std::to_string(player._user_level));
  WriteExp(static_cast<float>(player._user_exp), row.Exp);
  if (row.Level == 0 || row.MaxLevel > player._user_level) return;
  levelPro->fill = 1;
  levelProText->SetText("MAX");
}

void LayerControler::SetLevelAndProByAnim(int origeLevel, int nowLevel, float origeExp,
                                          float nowExp) {
  const auto& row = ReadUserData::_instance->GetDataByLevel(nowLevel);
  levelRun_.Complete();  // one gain may follow the other
  if (row.MaxLevel <= nowLevel) return SetLevelAndPro();
  const auto writeOf = [this](int need) {
    return [this, need](float exp) { WriteExp(exp, need); };
  };
  const auto write = writeOf(row.Exp);
  if (origeLevel == nowLevel) {
    levelRun_ = CountTo(this, origeExp, nowExp, 0.3f, write);
    return;
  }
  // The old level's bar fills up with its own need, then the new one starts from nothing: from 80
  // of 100 to 10 of 150 it reaches 100/100, restarts at 0/150 and ends at 10/150. Levels skipped
  // by one large gain are not shown.
  const int full = ReadUserData::_instance->GetDataByLevel(origeLevel).Exp;
  newLevel->Show(false);
  levelRun_ = Sequence()
                  .Append(CountTo(this, origeExp, static_cast<float>(full), 0.2f, writeOf(full)))
                  .Append(ScaleTo(levelStart->object, 1.5f, 0.2f))
                  .Call(this,
                        [this, nowLevel, write] {
                          newLevel->Show(true);
                          PlaySoundNamed("player_level");
                          levelText->SetText(std::to_string(nowLevel));
                          write(0);
                        })
                  .Append(ScaleTo(levelStart->object, 1.f, 0.2f))
                  .Join(CountTo(this, 0, nowExp, 0.2f, write));
}

// ---------------------------------------------------------------------------------- challenges
void LayerControler::InChallengeLayer() {
  levelButton->interactable = goldButton->interactable = dimondButton->interactable = false;
  MapControl::_instance->CloseBeginPlane();
  std::vector<vec3>& rest = UIDatamManager::_instance->downFiveButtonImage;
  // Taken once, so a later call during a move cannot record a height halfway. The list lives in
  // UIDatamManager: 0 is the highlight, 1 `fiveButtonNode`, 2 `fiveButtonBg`.
  if (rest.empty())
    rest = {_maskImage->object->LocalPosition(), fiveButtonNode->LocalPosition(),
            fiveButtonBg->object->LocalPosition()};
  CallLater(&LayerControler::HideBoard, kPageCovers);
  bars_.Stop();
  // The lower bars go down by 200 and stay away. The top bar goes out and comes back, now with its
  // level, gold and diamond buttons off; the settings button is left as it was.
  bars_ = Sequence()
              .Append(MoveYTo(fiveButtonNode, rest[1].y - kAway, 0.5f))
              .Join(MoveYTo(fiveButtonBg->object, rest[2].y - kAway, 0.5f))
              .Join(MoveYTo(_maskImage->object, rest[0].y - kAway, 0.15f))
              .Join(MoveYTo(TopNode, topRest_ + kAway, 0.2f))
              .Wait(0.2f)
              .Append(MoveYTo(TopNode, topRest_, 0.25f));
}

void LayerControler::HideBoard() { Camera::Main()->Enable(false); }

// True from the moment the challenge starts to come in, while the camera still draws.
bool LayerControler::IsMapCovered() const {
  return IsCallPending(&LayerControler::HideBoard) || !Camera::Main()->IsEnabled();
}

void LayerControler::OutChanllengeLayer() {
  // Leaving within 0.8 seconds would otherwise let the pending HideBoard switch the camera off
  // again.
  CancelCalls(&LayerControler::HideBoard);
  Camera::Main()->Enable(true);
  levelButton->interactable = goldButton->interactable = dimondButton->interactable = true;
  const std::vector<vec3>& rest = UIDatamManager::_instance->downFiveButtonImage;
  if (rest.empty()) return;  // they never left
  SceneObject* highlight = _maskImage->object;
  // Puts tabs and highlight down before they rise, whatever height a stopped move had reached. The
  // highlight keeps its present x, since the stored one belongs to the tab that was open when it
  // was taken.
  fiveButtonNode->SetLocalPosition({rest[1].x, rest[1].y - kAway, 0});
  highlight->SetLocalPosition({highlight->LocalPosition().x, rest[0].y - kAway, 0});
  bars_.Stop();
  bars_ = Sequence()
              .Append(MoveYTo(TopNode, topRest_ + kAway, 0.2f))
              .Wait(0.4f)
              .Call(this, [] { MapControl::_instance->OpenBeginPlane(); })
              .Append(MoveYTo(TopNode, topRest_, 0.25f))
              .Join(MoveYTo(fiveButtonNode, rest[1].y, 0.15f))
              .Join(MoveYTo(fiveButtonBg->object, rest[2].y, 0.15f))
              .Join(MoveYTo(highlight, rest[0].y, 0.15f));
}

// --------------------------------------------------------------------------------------- locks
void LayerControler::SetDownFiveButton(bool _value) {
  for (const Ref<Button>& button : _buttonList) TakeTouches(*button, _value);
}

// Takes the touches from the images and also makes the buttons uninteractable, while
// SetDownFiveButton does only the first.
void LayerControler::LockTopBar(bool locked) {
  for (const Ref<Button>& button : {levelButton, goldButton, dimondButton, setUpButton}) {
    TakeTouches(*button, !locked);
    button->interactable = !locked;
  }
}

// With `mapButton` false the map is left as it is; OpenAllButton frees the map in either case.
void LayerControler::CloseAllButton(bool mapButton) {
  SetDownFiveButton(false);
  LockTopBar(true);
  ChallengeLayer::_instence->LockMainIcon(true);
  if (mapButton) MapControl::_instance->MapPlaneClickControl(MapControl::LockAll, kFirstStage);
}

void LayerControler::OpenAllButton() {
  SetDownFiveButton(true);
  LockTopBar(false);
  ChallengeLayer::_instence->LockMainIcon(false);
  MapControl::_instance->MapPlaneClickControl(MapControl::FreeAll, kFirstStage);
}

// Gives back one tab after CloseAllButton, while the rest stays locked.
void LayerControler::OpenInformationButton() { TakeTouches(*_buttonList[Information], true); }
void LayerControler::OpenMapOneShovelButton() {
  MapControl::_instance->MapPlaneClickControl(MapControl::FreeOne, kFirstStage);
}
