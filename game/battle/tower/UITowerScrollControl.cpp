#include "game/battle/tower/UITowerScrollControl.h"

#include "engine/platform/Settings.h"
#include "engine/time/Chance.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/battle/tower/Buff.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/Purchase.h"

REGISTER(UITowerScrollControl, Component)

namespace {
constexpr const char* kTipsLeft = "ScollTipRemainTimes";
constexpr int kTips = 10;

bool IsTowerWhole() {  // there is nothing to heal
  const DefenseTowerManager* tower = DefenseTowerManager::_instance;
  return tower && tower->currHp >= tower->currHpMax;
}
}  // namespace

// It heals, where cards raise the most that there can be.
std::string UITowerScrollControl::NameOf(const TowerGain& gain) {
  return gain.stat == EnumTowerStrength::HpMax ? GetText("UI", "Text_DefendHP") : gain.Name();
}

void UITowerScrollControl::Created() {
  _instance = this;
  button->clicked.Add(this, &UITowerScrollControl::OnButtonClick);
}

void UITowerScrollControl::Enabled() { OpenScroll(false); }

void UITowerScrollControl::OpenScroll(bool isOpen) {
  isShow = isOpen && CalcPropAndSetValue();
  goRoot->Show(isShow);
  if (!isShow) return;
  currShowRemainTime = DefenseStaticHelper::timeCloseScoll;
  const int tips = Settings::Int(kTipsLeft, kTips);
  imageButtonTip->Show(tips > 0);
  Settings::Set(kTipsLeft, std::max(tips - 1, 0));
  goAd->Show(!OwnsNoAds());
}

bool UITowerScrollControl::CalcPropAndSetValue() {
  std::vector<const TowerGain*> gains;
  for (const TowerGain& gain : TowerGain::All())
    if (gain.offered && !(gain.stat == EnumTowerStrength::HpMax && IsTowerWhole()))
      gains.push_back(&gain);
  const TowerGain& gain = *Chance::Pick(gains);
  const List<int>& range = TowerRules().*gain.offered;
  if (range.size() < 2) return false;
  typeStrength = *gain.stat;
  valueStrength = static_cast<float>(Chance::Int(range[0], range[1] + 1));
  if (gain.IsFactor()) valueStrength = valueStrength / 100 + 1;
  gain.Show(*imageProp, *imageBackGround);
  textNameProp->SetText(NameOf(gain));
  textValueProp->SetText(gain.Reads(valueStrength));
  return true;
}

void UITowerScrollControl::OnButtonClick() {
  WatchAd(
      this, "DefenseTowerStrengthInit", [this] { AddRealProp(); }, [this] { OpenScroll(false); });
}

void UITowerScrollControl::AddRealProp() {
  OpenScroll(false);
  if (!DefenseTowerManager::_instance) return;  // the run ended meanwhile
  DefenseTowerManager::_instance->SetRealScollAddTowerStrength(typeStrength, valueStrength);
  DefenseStaticHelper::ScollRemainTimes--;
}

void UITowerScrollControl::Update() {
  if (!isShow) return;
  currShowRemainTime -= Time::unscaledDelta;
  if (currShowRemainTime <= 0) OpenScroll(false);
}
