#include "game/battle/tower/UIGoInitStrengthTower.h"

#include <cmath>

#include "engine/platform/Log.h"
#include "engine/time/Timers.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sight.h"
#include "engine/ui/Text.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/Purchase.h"

REGISTER(UIGoInitStrengthTower, UIBase)
REGISTER(UIGoInitStrengthTowerItem, Component)

namespace {
size_t Picks() { return Player().IsVIP() ? 2 : 1; }
}  // namespace

// --------------------------------------------------------------------------------- one of the five
void UIGoInitStrengthTowerItem::Created() {
  toggle->changed.Add(this, &UIGoInitStrengthTowerItem::OnToggleChange);
}
void UIGoInitStrengthTowerItem::SetPropValue(float value) {
  valueProp = value;
  const TowerGain& gain = TowerGain::Of(typeStrength);
  gain.Show(*icon, *plate);
  textNameProp->SetText(gain.Name());
  textValueProp->SetText(gain.Reads(value));
}
void UIGoInitStrengthTowerItem::ToggleFalse() { toggle->Set(false); }
void UIGoInitStrengthTowerItem::OnToggleChange(bool isOn) {
  object->Above<UIGoInitStrengthTower>()->OnToggleChange(this, isOn);
}

// ----------------------------------------------------------------------------------------- filling
void UIGoInitStrengthTower::Created() {
  _instance = this;
  buttonUniverse->clicked.Add(this, &UIGoInitStrengthTower::OnButtonUniverseClick);
  buttonDouble->clicked.Add(this, &UIGoInitStrengthTower::OnButtonDoubleClick);
  auto row = listUIGoInitStrengthTowerItem.begin();
  for (const TowerGain& gain : TowerGain::All()) {
    if (!gain.pick) continue;
    if (row == listUIGoInitStrengthTowerItem.end())
      return Error("UIGoInitStrengthTower", "TowerRun.xml has no pick for '{}'", gain.name);
    (*row++)->typeStrength = *gain.stat;
  }
}

void UIGoInitStrengthTower::ResetToggle() {
  for (UIGoInitStrengthTowerItem* row : listUIGoInitStrengthTowerItem) row->ToggleFalse();
  listSelectItem.clear();
  ShowButtons();
}

void UIGoInitStrengthTower::SetItemData(EnumTowerStrength typeEnum, float strength) {
  for (UIGoInitStrengthTowerItem* row : listUIGoInitStrengthTowerItem)
    if (row->typeStrength == typeEnum) row->SetPropValue(strength);
  TimeDoubleRemain = TimeDoubleInit;
  isDoubleDuration = SdkHolder::IsTowerDefenseInitStrengthAd() && SdkHolder::IsHaveAdFill();
  ShowButtons();
}

void UIGoInitStrengthTower::OpenLayer() {
  is_open = true;
  textTitle->SetText(GetText("UI", "Text_DefendChooseReward") + (Picks() == 2 ? " x2" : ""));
  UIBase::OpenLayer();
  pause_.emplace();
}

void UIGoInitStrengthTower::Enabled() {
  is_open = false;
  thisLayer->Show(false);
  Layermask->object->Show(false);
}

// ---------------------------------------------------------------------------------------- choosing
// The choice that is too many drops the earliest one.
void UIGoInitStrengthTower::OnToggleChange(UIGoInitStrengthTowerItem* item, bool isAdd) {
  std::erase(listSelectItem, item);
  if (isAdd) listSelectItem.emplace_back(item);
  if (listSelectItem.size() > Picks()) return listSelectItem.front()->ToggleFalse();
  ShowButtons();
}

// As long as the video is offered it is the only way on.
void UIGoInitStrengthTower::ShowButtons() {
  const bool doubles = HasAllOffers() && (isDoubleDuration || OwnsNoAds());
  buttonDouble->object->Show(doubles);
  buttonUniverse->object->Show(!doubles);
  buttonDouble->interactable = buttonUniverse->interactable = listSelectItem.size() == Picks();
  std::string text = GetText("UI", "Text_DoubleRise");
  if (!OwnsNoAds()) text += fmt::format(" {:.0f}", std::ceil(TimeDoubleRemain));
  textButtonDouble->SetText(text);
}

void UIGoInitStrengthTower::Update() {
  if (!is_open || !isDoubleDuration) return;
  isDoubleDuration = !CountDown(TimeDoubleRemain, Time::unscaledDelta);
  if (!isDoubleDuration) ui::Replaces(*buttonUniverse->object);
  ShowButtons();
}

void UIGoInitStrengthTower::OnButtonUniverseClick() {
  PlayBigClick();
  FinishSelect(false);
}

void UIGoInitStrengthTower::OnButtonDoubleClick() {
  PlayBigClick();
  WatchAd(
      this, "DefenseTowerStrengthInit", [this] { FinishSelect(true); },
      [this] { FinishSelect(false); });
}

void UIGoInitStrengthTower::FinishSelect(bool isDouble) {
  if (!std::exchange(is_open, false)) return;
  for (UIGoInitStrengthTowerItem* row : listSelectItem)
    DefenseTowerManager::_instance->SetRealTowerStrength(row->typeStrength,
                                                         row->valueProp * (isDouble ? 2 : 1));
  CloseLayer();
  pause_.reset();
}
