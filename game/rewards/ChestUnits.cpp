#include "game/rewards/ChestUnits.h"

#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "engine/platform/Settings.h"
#include "engine/time/Chance.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/ui/Refusal.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/ChestControler.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/OpenChestLayer.h"
#include "game/services/SdkHolder.h"
#include "game/store/AdMark.h"
#include "game/store/Purchase.h"

REGISTER(GoldGemChestUnit, Component)
REGISTER(CarChestUnit, Component)

using DataStruct::ChestStruct;
using DataStruct::ChestType;

namespace {
constexpr float kLabelRest = -60, kLabelTop = -22, kLabelStays = 0.5f;  // of a shortage

ChestControler& ChestPage() { return *ChestControler::_instence; }
bool OffersAds() { return Settings::Int("isdiamond") == 0 && !SdkHolder::IsChannel(); }

std::string WaitText(ChestSaveData::Span left) {
  const int64_t seconds = left.count() / 1000;
  return fmt::format("{}:{:02}:{:02}", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
}

int64_t Draw(const ChestStruct& row) { return Chance::Int(row.min_number, row.max_number); }
}  // namespace

// ---------------------------------------------------------------------------------- gold and gems
void GoldGemChestUnit::Created() {
  openButton->clicked.Add(this, &GoldGemChestUnit::OnOpenButton);
  ToolControler::AddButtonScaleAndLiget(openButton, ButtonDown::Scale, 1.05f, 1);
}

void GoldGemChestUnit::SetData(const ChestSaveData& chest) {
  once_id_ = chest.once_id;
  const ChestStruct& row = ReadChestData::_instance->GetDataByID(chest._chest_id);
  isGold_ = row.Type == ChestType::CHEST_GOlD;
  Breathe(icon->object, true);
  icon->sprite = ChestControler::GetSpriteByChestID(chest._chest_id);
  goldDimonsNumber = Draw(row);
  const bool isRange = row.max_number != row.min_number;
  amount->SetText(AmountText(row.min_number) + (isRange ? "~" + AmountText(row.max_number) : ""));
}

void GoldGemChestUnit::OnOpenButton() {
  if (!Chests().GetChestByData(once_id_)) return;
  PlayBigClick();
  const int64_t before = isGold_ ? Player().GetGoldNumber() : Player().GetDiamondNumber();
  const int64_t found = goldDimonsNumber;
  Chests().Open(once_id_, found);
  OpenChestLayer::_instence->OpenthisLayer(
      isGold_ ? ChestType::CHEST_GOlD : ChestType::CHEST_DIAMOND, found, before, 0, false, false);
  if (isGold_)
    ChestPage().SetGoldData();
  else
    ChestPage().SetGemData();
}

// ------------------------------------------------------------------------------------------ cards
bool CarChestUnit::IsGuideChest(int id) {
  return id == 3002 || id == 3012 || id == 3022 || id == 3032;
}

void CarChestUnit::Created() {
  const Ref<Button> card = Get<Button>();
  for (const Ref<Button>& button : {buyButton, card}) {
    button->clicked.Add(this, &CarChestUnit::OnBuyButton);
    ToolControler::AddButtonScaleAndLiget(button, ButtonDown::ScaleAndLiget, 1.05f, 1);
  }
  adButton->clicked.Add(this, &CarChestUnit::ADShow);
  ToolControler::AddButtonScaleAndLiget(adButton, ButtonDown::ScaleAndLiget, 1.05f, 1);
}

ChestSaveData* CarChestUnit::Chest() const { return Chests().GetChestByData(once_id_); }

void CarChestUnit::SetData(const ChestSaveData& chest, int dex) {
  once_id_ = chest.once_id;
  is_guideChest = IsGuideChest(chest._chest_id);
  icon->sprite = ChestControler::GetSpriteByChestID(chest._chest_id);
  const bool isVip = Player().IsVIP(), isActive = dex < ChestDataManage::Slots();
  const bool isExtra = dex >= ChestDataManage::kSlots && dex < ChestDataManage::kVipSlots;
  is_OverTime = isActive && chest.IsOverdue();
  Show(is_OverTime ? Look::Ready : isActive ? Look::Counting : Look::Waiting);
  vipSlot->Show(isExtra && isVip && !is_OverTime);
  vipNeeded->Show(isExtra && !isVip);
  SetTime();
}

void CarChestUnit::Show(Look look) {
  const bool ready = look == Look::Ready, counting = look == Look::Counting;
  Get<Image>()->SetSprite(ready ? "ui/cell/done" : "ui/cell/common");
  Get<Button>()->interactable = ready;
  Get<Animator>()->Play(ready ? "CarChestAllow" : "None");
  icon->object->SetScale(ready ? 1.1f : 1);
  icon->color = look == Look::Waiting ? Color{0.55f, 0.6f, 0.65f, 1} : Color{};
  clock->Show(counting);
  time->object->Show(counting);
  waiting->Show(look == Look::Waiting);
  shortage->Show(false);
  buyButton->object->Show(counting);
  adButton->object->Show(counting);
  if (ready) vipSlot->Show(false);
  if (counting) ShowButtons();
}

void CarChestUnit::ShowButtons() {
  const bool ad = !is_guideChest && OffersAds();
  adButton->object->Show(ad);
  buyButton->object->Show(!ad);
  price->Show(!is_guideChest);
  freeText->Show(is_guideChest);
}

void CarChestUnit::SetTime() {
  const ChestSaveData* chest = Chest();
  if (!chest || is_OverTime || !time->object->IsOn()) return;
  if (chest->IsOverdue()) {
    is_OverTime = true;
    return Show(Look::Ready);
  }
  const ChestSaveData::Span left = chest->RemainingTime();
  time->SetText(WaitText(left));
  adText->SetText(fmt::format("-{}min", MinutesSooner(left)));
  dimondsNumber = Chests().GetReceiveDiamond(once_id_);
  dimondsText->SetText(AmountText(dimondsNumber));
}

void CarChestUnit::CutButton() {
  if (time->object->IsOn() && !is_guideChest) ShowButtons();
}

void CarChestUnit::OnBuyButton() {
  ChestSaveData* chest = Chest();
  if (!chest) return;
  PlayBigClick();
  if (!is_OverTime && is_guideChest) {
    chest->_chest_end_time = chest->_open_start_time;
    Chests().SaveData(false);
    is_OverTime = true;
    return Show(Look::Ready);
  }
  const int price = Chests().GetReceiveDiamond(once_id_);
  if (is_OverTime && price > 0) return ChestPage().SetCarData();  // the clock was set back
  if (Player().GetDiamondNumber() < price) {
    Player().TriggerActivityWindows(occasion::GemsShort, occasion::kNoItem);
    return ShowRefusal(shortage, kLabelRest, kLabelTop, kLabelStays);
  }
  const int id = chest->_chest_id;
  const std::vector<int> drawn = Chests().Open(once_id_);
  if (drawn.empty()) {
    // A chest without cards: nothing to show.
  } else if (drawn.front() == ChestStruct::kNothingDrawn) {
    OpenChestLayer::_instence->OpenthisLayer(
        ChestType::CHEST_GOlD, ChestDataManage::kGoldForNothing,
        Player().GetGoldNumber() - ChestDataManage::kGoldForNothing, id, false, false);
  } else {
    OpenChestLayer::_instence->OpenThisLayer(drawn, id);
  }
  ChestPage().SetCarData();
}

void CarChestUnit::ADShow() {
  const auto report = [] { SdkHolder::LogEvent("adv_action", {{"scene", "11"}}); };
  const auto shorten = [this, report, chest = once_id_] {
    report();
    if (ChestSaveData* held = Chests().GetChestByData(chest)) held->ExpediteAD(kAdMinutes);
    Chests().SaveData(false);
    SetTime();
  };
  WatchAd(this, "Open Card Chest", shorten, report);
}

int CarChestUnit::GetConsumedDiamonds() const { return Chests().GetReceiveDiamond(once_id_); }

std::vector<int> CarChestUnit::GetReward() { return Chests().Open(once_id_); }

void CarChestUnit::Open8() { PlayBigClick(); }
