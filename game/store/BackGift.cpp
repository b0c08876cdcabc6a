#include "game/store/BackGift.h"

#include <algorithm>
#include <iterator>

#include "engine/content/Json.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "engine/render/Particles.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ParseNumber.h"
#include "game/menus/popups/ChangeTimePop.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/rewards/ChestControler.h"
#include "game/rewards/GiftPackageUnit.h"
#include "game/rewards/Reward.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/ShovolGiftManager.h"
#include "game/store/vip/VipControlor.h"

REGISTER(BackGift, UIBase)
REGISTER(BackGiftReceive, GiftRewaardPop)

using DataStruct::GiftType;

namespace {
constexpr const char *kOwed = "owedGifts", *kVipBack = "vip";
constexpr int kGems[] = {100, 300, 700, 2000, 4500, 10000};  // products 1 to 6
constexpr int kFirstGems = 10001, kNoAds = 20001, kVipProduct = 20;
// Product and gift.
constexpr std::pair<int, int> kGifts[] = {
    {1, 10001}, {2, 10002}, {3, 10003}, {4, 10004}, {5, 10005},   {6, 10006}, {9, 1},
    {10, 2},    {11, 3},    {12, 4},    {13, 5},    {14, 1001},   {15, 2001}, {16, 3001},
    {17, 1002}, {18, 2002}, {19, 3002}, {21, 4001}, {22, kNoAds}, {23, 5001}, {24, 6001}};

struct OwedGoods {
  List<int> gifts;
  Map<int, BackGiftStruct> goods;  // by GiftType, beside those of the gifts
  int reason = BackGift::Returned;
  FIELDS(gifts, goods, reason)
  bool IsEmpty() const { return gifts.empty() && goods.empty(); }
};

OwedGoods Owed() {
  OwedGoods owed;
  std::string error;
  const std::string text = Settings::Text(kOwed);
  if (text.empty() || FromJson(text, owed, Nulls::Ignored, &error)) return owed;
  Error("BackGift", "what is owed cannot be read: {}", error);
  return {};
}
void Owe(const OwedGoods& owed) { Settings::Set(kOwed, ToJson(owed)); }

template <class Key>
void Add(Map<Key, BackGiftStruct>& goods, Key kind, int64_t number, int id) {
  BackGiftStruct& entry = goods[kind];
  entry.Number += number;
  entry.Id = id;
}

BackGift::GiftMap GoodsOf(const OwedGoods& owed) {
  BackGift::GiftMap goods = BackGift::GetRewardList(owed.gifts);
  for (const auto& [kind, entry] : owed.goods)
    Add(goods, static_cast<GiftType>(kind), entry.Number, entry.Id);
  return BackGift::SortArray(goods);
}

void Give(int gift) {
  if (gift < 1000) {
    GiftPackageDataManager::_instence->BuyGiftPackage(gift);
  } else if (gift < kFirstGems) {
    ShovolGiftManager::_instence->BuyGift(gift);
  } else if (gift < kNoAds) {
    Grant({RewardKind::Gems, 0, kGems[gift - kFirstGems]});
  } else {
    AdGiftDataManager& noAds = *AdGiftDataManager::_instence;
    noAds.SetOpenLayerTime(LocalNow());
    noAds.BuyGift();
    noAds.GetRewardDayGift(true);
  }
}

int RankOf(GiftType kind) {
  constexpr GiftType kFirst[] = {GiftType::Gold, GiftType::Dimond, GiftType::Shovel,
                                 GiftType::EquipBox, GiftType::PiceBox};
  constexpr GiftType kLast[] = {GiftType::NinjaRoleEqup1, GiftType::NinjaRoleEqup2,
                                GiftType::NinjaRoleEqup3, GiftType::Role_Doc_Fram,
                                GiftType::DocRole,        GiftType::Role_Magicboy_Fram,
                                GiftType::MagicboyRole};
  const auto first = std::ranges::find(kFirst, kind);
  if (first != std::end(kFirst)) return static_cast<int>(first - kFirst);
  if (kind == GiftType::SniperRole || kind == GiftType::NinjaRole) return 8;
  return std::ranges::count(kLast, kind) > 0 ? 9 : 7;
}
}  // namespace

// ------------------------------------------------------------------------------------------- VIP
bool BackGift::GetVipBack() {
  return ParseNumber<int>(Settings::Text(kVipBack)).value_or(0) == kVipProduct;
}
void BackGift::SetVipBack(int product) { Settings::Set(kVipBack, std::to_string(product)); }

// --------------------------------------------------------------------------------------- the goods
BackGift::GiftMap BackGift::GetRewardList(const List<int>& gifts) {
  GiftMap goods;
  for (const int gift : gifts) {
    if (gift >= kNoAds) {
      Add(goods, GiftType::NoAdImage, 0, 0);
      Add(goods, GiftType::Gold, AdGiftDataManager::kDailyGold, 0);
      Add(goods, GiftType::Dimond, AdGiftDataManager::kDailyGems, 0);
      Add(goods, GiftType::Shovel, AdGiftDataManager::kDailyShovels, 0);
      continue;
    }
    if (gift >= kFirstGems) {
      Add(goods, GiftType::Dimond, kGems[gift - kFirstGems], 0);
      continue;
    }
    const DataStruct::GiftDataStruct* row = ReadGiftPackage::_instence->GetStructByID(gift);
    if (!row) continue;
    int place = 0;
    for (const auto& [kind, number] : row->GiftList) {
      Add(goods, kind, number, place < row->chestID.Count() ? row->chestID[place] : 0);
      place++;
    }
  }
  return SortArray(goods);
}

BackGift::GiftMap BackGift::SortArray(const GiftMap& goods) {
  std::vector<GiftType> kinds;
  for (const auto& [kind, entry] : goods) kinds.push_back(kind);
  std::ranges::stable_sort(kinds, {}, RankOf);
  GiftMap sorted;
  for (const GiftType kind : kinds) sorted[kind] = goods[kind];
  return sorted;
}

// ---------------------------------------------------------------------------------------- the card
void BackGift::Started() { Show(); }

void BackGift::ShowThisLayer(const List<int>& products, Reason reason) {
  OwedGoods owed = Owed();
  for (const int product : products) {
    for (const auto& [known, gift] : kGifts)
      if (known == product) owed.gifts.Add(gift);
    if (product != kVipProduct) continue;
    SetVipBack(product);
    VipControlor::_instance->SetInformButtonData();
    ChangeTimePop::_instence->OpenLayer_New(ChangeTimePop::VipBack);
  }
  owed.reason = reason;
  if (owed.IsEmpty()) return;
  Owe(owed);
  Show();
}

void BackGift::ShowThisLayer(const GiftMap& goods, Reason reason) {
  if (goods.empty()) return;
  OwedGoods owed = Owed();
  for (const auto& [kind, entry] : goods)
    Add(owed.goods, static_cast<int>(kind), entry.Number, entry.Id);
  owed.reason = reason;
  Owe(owed);
  Show();
}

void BackGift::Show() {
  const OwedGoods owed = Owed();
  if (owed.IsEmpty()) return;
  constexpr const char* kTitles[] = {"@BackGiftPopTitle", "@GiftCodeTitle", "@BackDoubleReward"};
  constexpr const char* kWords[] = {"@BackGiftPopDes", "@GiftCodeDes", "@BackDoubleRewardDes"};
  const int reason = std::clamp<int>(owed.reason, Returned, DoubleReward);
  title->SetText(kTitles[reason]);
  des->SetText(kWords[reason]);
  const GiftMap goods = GoodsOf(owed);
  for (const Ref<GiftPackageUnit>& cell : giftList) cell->object->Show(false);
  size_t place = 0;
  for (const auto& [kind, entry] : goods) {
    if (place == giftList.size()) break;
    giftList[place]->object->Show(true);
    giftList[place++]->SetData(kind, entry.Number, entry.Id, true);
  }
  if (thisLayer->IsOn()) return;
  StopRoutine(&BackGift::ComeInTurn);
  StartRoutine(&BackGift::ComeInTurn);
}

Routine BackGift::ComeInTurn() {
  while (IsAnyOpen() || NavalGuideControler::IsTeaching()) co_await NextFrame();
  OpenLayer();
  co_await Seconds(0.2f);
  pairtic->Show(true);
  co_await Seconds(1);
  pairtic->Show(false);
}

// It is granted and struck off in one frame, so both reach the disk or neither.
void BackGift::OnRecive() {
  const OwedGoods owed = Owed();
  if (owed.IsEmpty()) return;  // a double tap
  PlayBigClick();
  CloseLayer();
  pairtic->Show(false);
  const GiftMap goods = GoodsOf(owed);
  Settings::Remove(kOwed);
  for (const int gift : owed.gifts) Give(gift);
  for (const auto& [kind, entry] : owed.goods)
    Grant(FromGift(static_cast<GiftType>(kind), entry.Id, entry.Number));
  BackGiftReceive::_instence->ShowThisLayer(goods);
  ChestControler::_instence->SetCarData();
}

void BackGiftReceive::ShowThisLayer(const BackGift::GiftMap& goods) {
  GiftList gifts;
  List<int> ids;
  for (const auto& [kind, entry] : goods) {
    gifts[kind] = entry.Number;
    ids.Add(entry.Id);
  }
  OpenThisLayer(gifts, ids, false, 0);
}
