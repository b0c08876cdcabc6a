#include "game/store/BackGift.h"

#include <algorithm>
#include <iterator>

#include "engine/content/Json.h"
#include "engine/object/Numbers.h"
#include "engine/platform/Log.h"
#include "engine/platform/OutsideServices.h"
#include "engine/platform/ParseNumber.h"
#include "engine/platform/Settings.h"
#include "engine/render/Particles.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/popups/ChangeTimePop.h"
#include "game/rewards/ChestControler.h"
#include "game/rewards/GiftPackageUnit.h"
#include "game/rewards/Reward.h"
#include "game/stagemap/MapControl.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/GiftGrants.h"
#include "game/store/GiftOffers.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/ScoreManager.h"
#include "game/store/ShovolGiftManager.h"
#include "game/store/gifts/NoAdDayGift.h"
#include "game/store/vip/VipControlor.h"

REGISTER(BackGift, UIBase)
REGISTER(BackGiftReceive, GiftRewaardPop)

using DataStruct::GiftGood;
using DataStruct::GiftGoods;
using DataStruct::GiftType;

namespace {
constexpr const char *kOwed = "owedGifts", *kVipBack = "vip";
constexpr float kWordsHeight = 92;  // on the card

void Add(GiftGoods& goods, GiftType kind, const GiftGood& more) {
  GiftGood& good = goods[kind];
  good.Number = ::Add(good.Number, more.Number);
  good.Id = more.Id;
}
void Add(GiftGoods& goods, const GiftGoods& more) {
  for (const auto& [kind, good] : more) Add(goods, kind, good);
}

struct PaidGift {
  int id = 0;
  GiftGoods goods;
  int score = 0;
  FIELDS(id, goods, score)
};

struct OwedGoods {
  List<int> gifts;
  GiftGoods goods;  // beside those of the gifts
  int reason = BackGift::Returned;
  Map<int, GiftGoods> paidFor;  // by gift
  Map<int, int> scores;         // likewise
  FIELDS(gifts, goods, reason, paidFor, scores)
  bool IsEmpty() const { return gifts.empty() && goods.empty(); }
};

// A gift may have left the tables since it was paid for. Its goods have not.
const GiftGoods* FindGone(const OwedGoods& owed, int gift) {
  return BackGift::GetRewardList({gift}).empty() ? owed.paidFor.Find(gift) : nullptr;
}

OwedGoods Owed() {
  OwedGoods owed;
  std::string error;
  const std::string text = Settings::Text(kOwed);
  if (!text.empty() && !FromJson(text, owed, Nulls::Ignored, &error))
    Error("BackGift", "what is owed cannot be read: {}", error);
  return owed;
}
void Owe(const OwedGoods& owed) { Settings::Set(kOwed, ToJson(owed)); }

GiftGoods GoodsOf(const OwedGoods& owed) {
  GiftGoods goods = BackGift::GetRewardList(owed.gifts);
  for (const int gift : owed.gifts)
    if (const GiftGoods* gone = FindGone(owed, gift)) Add(goods, GoodsForPlayer(*gone));
  Add(goods, GoodsForPlayer(owed.goods));
  return BackGift::SortArray(goods);
}

int GemsIn(int gift) {
  const GiftOffer* offer = FindGiftOffer(gift);
  return offer ? offer->gems : 0;
}

void Give(const OwedGoods& owed, int gift) {
  const bool isShopPack = gift < 1000;
  const int* score = owed.scores.Find(gift);
  if (const GiftGoods* gone = FindGone(owed, gift)) {
    GrantGift({gift, *gone}, isShopPack ? GiftSource::ShopPack : GiftSource::DugGift,
              score ? std::max(*score, 0) : 0);
  } else if (const int gems = GemsIn(gift)) {
    Grant({RewardKind::Gems, 0, gems});
    ScoreManager::_instance->AddMaxScoreByDiamond(gems);
  } else if (isShopPack) {
    GiftPackageDataManager::_instence->BuyGiftPackage(gift);
  } else if (gift != kNoAdsGift) {
    ShovolGiftManager::_instence->BuyGift(gift);
  } else {
    AdGiftDataManager& noAds = *AdGiftDataManager::_instence;
    noAds.SetOpenLayerTime(LocalNow());
    Grant({RewardKind::NoAds});
    noAds.GetRewardDayGift(true);
    NoAdDayGift::_instence->SetaDataMainButton();  // the day's gift may have waited there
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

bool BackGift::Owes(const std::string& product) {
  const GiftOffer* offer = FindProduct(product);
  if (!offer) return false;
  return product == kVipProduct ? GetVipBack() : Owed().gifts.Contains(offer->id);
}

void BackGift::Settle(const std::string& product) {
  if (product == kVipProduct) {
    SetVipBack(0);
    return VipControlor::_instance->SetInformButtonData();
  }
  OwedGoods owed = Owed();
  owed.gifts.Remove(FindProduct(product)->id);
  Owe(owed);
  _instence->Show();
}

// ------------------------------------------------------------------------------------------- VIP
bool BackGift::GetVipBack() { return Settings::Text(kVipBack) == kVipProduct; }
void BackGift::SetVipBack(int product) { Settings::Set(kVipBack, std::to_string(product)); }

// --------------------------------------------------------------------------------------- the goods
GiftGoods BackGift::GetRewardList(const List<int>& gifts) {
  GiftGoods goods;
  for (const int gift : gifts) {
    if (gift == kNoAdsGift) {
      Add(goods, GiftType::NoAdImage, {});
      Add(goods, AdGiftDataManager::DayGift());
    } else if (const int gems = GemsIn(gift)) {
      Add(goods, GiftType::Dimond, {gems});
    } else if (const auto* row = ReadGiftPackage::_instence->GetStructByID(gift)) {
      Add(goods, GoodsForPlayer(row->GiftList));
    }
  }
  return SortArray(goods);
}

GiftGoods BackGift::SortArray(const GiftGoods& goods) {
  std::vector<GiftType> kinds;
  for (const auto& [kind, good] : goods) kinds.push_back(kind);
  std::ranges::stable_sort(kinds, {}, RankOf);
  GiftGoods sorted;
  for (const GiftType kind : kinds) sorted[kind] = goods.At(kind);
  return sorted;
}

// ---------------------------------------------------------------------------------------- the card
void BackGift::Started() { Show(); }

void BackGift::ShowThisLayer(const List<int>& products, Reason reason) {
  OwedGoods owed = Owed();
  for (const int product : products) {
    const std::string name = std::to_string(product);
    const GiftOffer* offer = FindProduct(name);
    if (offer && offer->id > 0) owed.gifts.Add(offer->id);
    if (name != kVipProduct) continue;
    SetVipBack(product);
    if (!_instence) continue;
    VipControlor::_instance->SetInformButtonData();
    ChangeTimePop::Tell(ChangeTimePop::VipBack);
  }
  owed.reason = reason;
  if (owed.IsEmpty()) return;
  Owe(owed);
  if (_instence) _instence->Show();
}

std::string BackGift::ContentsOf(const std::string& product) {
  const GiftOffer* offer = FindProduct(product);
  if (!offer || offer->id == 0) return "";
  const auto* row = ReadGiftPackage::_instence->GetStructByID(offer->id);  // not yet for him
  return ToJson(PaidGift{offer->id, row ? row->GiftList : GetRewardList({offer->id}),
                         ReadGiftPackage::_instence->GetStaticDataByID(offer->id).GetScore});
}

bool BackGift::Bring(const StoreOrder& order) {
  const int product = ParseNumber<int>(order.goods).value_or(0);
  const bool isSold = FindProduct(order.goods) != nullptr;
  PaidGift paid;
  if (FromJson(order.brings, paid)) {
    OwedGoods owed = Owed();
    owed.paidFor[paid.id] = paid.goods;
    owed.scores[paid.id] = paid.score;
    if (!isSold) owed.gifts.Add(paid.id);
    Owe(owed);
  } else if (!isSold) {
    return false;
  }
  ShowThisLayer({product}, Returned);
  return true;
}

void BackGift::ShowThisLayer(const GiftGoods& goods, Reason reason) {
  if (goods.empty()) return;
  OwedGoods owed = Owed();
  Add(owed.goods, goods);
  owed.reason = reason;
  Owe(owed);
  if (_instence) _instence->Show();
}

void BackGift::Show() {
  const OwedGoods owed = Owed();
  if (owed.IsEmpty()) return;
  constexpr const char* kTitles[] = {"@BackGiftPopTitle", "@GiftCodeTitle", "@BackDoubleReward"};
  constexpr const char* kWords[] = {"@BackGiftPopDes", "@GiftCodeDes", "@BackDoubleRewardDes"};
  const int reason = std::clamp<int>(owed.reason, Returned, DoubleReward);
  title->SetText(kTitles[reason]);
  des->SetText(kWords[reason]);
  const GiftGoods goods = GoodsOf(owed);
  const std::vector<GiftPackageUnit*> cells = thisLayer->AllBelow<GiftPackageUnit>(true);
  for (const GiftPackageUnit* cell : cells) cell->object->Show(false);
  size_t place = 0;
  for (const auto& [kind, good] : goods) {
    if (place == cells.size()) break;
    cells[place]->object->Show(true);
    cells[place++]->SetData(kind, good, true);
  }
  GiftRewaardPop::FitCard(*thisLayer, *cells[0]->object->Parent(), place, kWordsHeight);
  if (IsOpen()) return;
  StopRoutine(&BackGift::ComeInTurn);
  StartRoutine(&BackGift::ComeInTurn);
}

Routine BackGift::ComeInTurn() {
  co_await NextFrame();  // the menu may only just begin to show a new chapter
  while (!MapControl::_instance->IsQuiet()) co_await NextFrame();
  if (Owed().IsEmpty()) co_return;  // he got it where he wanted to buy it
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
  const GiftGoods goods = GoodsOf(owed);
  Settings::Remove(kOwed);
  for (const int gift : owed.gifts) Give(owed, gift);
  for (const auto& [kind, good] : GoodsForPlayer(owed.goods)) Grant(FromGift(kind, good));
  BackGiftReceive& taken = *BackGiftReceive::_instence;
  taken.thisLayer->Child("Title/Text")
      ->Get<Text>()
      ->SetText(owed.reason == Returned ? "@BackGiftRecivePopTitle" : "@Congratulations");
  taken.OpenThisLayer(goods, false, GiftRewaardPop::Other);
  ChestControler::_instence->SetCarData();  // behind any tab: countdowns begin
}
