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
  goAd->Show(!AdGiftDataManager::_instence->IsBuyAdGift());
}

bool UITowerScrollControl::CalcPropAndSetValue() {
  const auto& rules = TowerRules();
  const List<int>* ranges[] = {&rules.listValueAttackLimit, &rules.listSpeedAttackLimit,
                               &rules.listHpLimit, &rules.listScopeLimit, &rules.listNumberLimit};
  const auto draw = [&] { return Chance::Int(0, static_cast<int>(std::size(ranges))); };
  int stat = draw();
  while (stat == int(EnumTowerStrength::HpMax) && IsTowerWhole()) stat = draw();
  const List<int>& range = *ranges[stat];
  if (range.size() < 2) return false;
  typeStrength = static_cast<EnumTowerStrength>(stat);
  valueStrength = static_cast<float>(Chance::Int(range[0], range[1] + 1));
  if (tower_gain::IsFactor(typeStrength)) valueStrength = valueStrength / 100 + 1;
  const std::string picture = tower_gain::PictureOf(typeStrength);
  imageProp->SetSprite(picture);
  imageBackGround->SetSprite(picture + "BackGround");
  // It heals, where cards raise the most that there can be.
  textNameProp->SetText(typeStrength == EnumTowerStrength::HpMax
                            ? GetText("UI", "Text_DefendHP")
                            : tower_gain::NameOf(typeStrength));
  textValueProp->SetText(tower_gain::AmountOf(typeStrength, valueStrength));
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
