// Server offers: sorted by the small code each carries, remembered when they were shown, and shown
// when something happens that they wait for.

#include <cmath>

#include "engine/platform/Log.h"
#include "engine/platform/ParseNumber.h"
#include "engine/platform/WallClock.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/PlayerDataManage.h"
#include "game/store/offers/LimitedGiftPackControl.h"

namespace {

constexpr int kBoughtKept = 100;
constexpr const char* kNoCode = "0";  // what an offer carries that the server sent without one

// "(b.2):(2,1-300)": kind b, value 2, trigger 2, for 1 to 300.
struct OfferCode {
  std::string kind, value = "0", trigger = "0", low = "0", high = "0";
};

std::string Before(const std::string& text, char mark) { return text.substr(0, text.find(mark)); }
std::string After(const std::string& text, char mark) {
  const size_t at = text.find(mark);
  return at == text.npos ? "" : text.substr(at + 1);
}
std::string OrZero(std::string text) { return text.empty() ? "0" : text; }

OfferCode ReadCode(std::string text) {
  text = Before(text, '/');
  std::erase_if(text, [](char c) { return c == '(' || c == ')'; });
  const std::string left = Before(text, ':'), right = After(text, ':');
  const std::string range = After(right, ',');
  return {Before(left, '.'), OrZero(After(left, '.')), OrZero(Before(right, ',')),
          OrZero(Before(range, '-')), OrZero(After(range, '-'))};
}

std::optional<int> NumberIn(const std::optional<std::string>& text) {
  return ParseNumber<int>(text.value_or(""));
}

int Number(const std::optional<std::string>& text) { return NumberIn(text).value_or(0); }

bool HasNumbers(const KestromActivity& offer) {
  return NumberIn(offer.TriggerType_value1) && NumberIn(offer.TriggerType_value2) &&
         NumberIn(offer.DicountType_value);
}

void Label(KestromActivity& offer, const OfferCode& code) {
  offer.dicountType = code.kind;
  offer.DicountType_value = code.value;
  offer.TriggerType = code.trigger;
  offer.TriggerType_value1 = code.low;
  offer.TriggerType_value2 = code.high;
}

bool Lists(const KestromActivitiesRes& offers, const KestromActivity& offer) {
  return std::ranges::any_of(offers.listKestromActivity, [&](const KestromActivity& known) {
    return known.activityid == offer.activityid;
  });
}

bool IsHeroOffer(const KestromActivity& offer) {
  for (const GameItem& item : offer.gameitems)
    if (item.itemIdAndType.goodType == "5") return true;
  return false;
}

bool IsPrice(const std::optional<std::string>& text) {
  const auto price = ParseNumber<float>(text.value_or(""));
  return price && std::isfinite(*price) && *price >= 0;
}

// Nothing is sold whose price or goods are in doubt.
const char* FaultIn(const KestromActivity& offer) {
  constexpr int kKinds = static_cast<int>(AllResouresIcon::GiftPack1) + 1;
  if (!IsPrice(offer.price) || !IsPrice(offer.originalprice))
    return "has a price that is no number";
  for (const GameItem& item : offer.gameitems) {
    const auto& [id, type] = item.itemIdAndType;
    const int kind = NumberIn(type).value_or(-1);
    const bool needsId = kind >= static_cast<int>(AllResouresIcon::Box) &&
                         kind <= static_cast<int>(AllResouresIcon::RoleEq);
    if (kind < 0 || kind >= kKinds || item.num <= 0) return "holds something unknown";
    if (needsId ? Number(id) <= 0 : !id.value_or("").empty() && !NumberIn(id))
      return "holds something whose id is no number";
  }
  return nullptr;
}

bool Holds(const List<activitiesRes_detail>& shown, const std::string& id) {
  for (const activitiesRes_detail& one : shown)
    if (one.activitiesResID == id) return true;
  return false;
}

int Today() { return DayOfMonth(LocalNow()); }

}  // namespace

void PlayerDataManage::SetactivitiesRes(const KestromActivitiesRes& reply) {
  haveOffersCome = true;
  for (const KestromActivity& offer : activitiesRes.listKestromActivity)
    if (!Lists(formerOffers, offer)) formerOffers.listKestromActivity.Add(offer);
  for (KestromActivitiesRes* list :
       {&activitiesRes, &activitiesRes_CoinTimeLimit, &activitiesRes_DayPurchase,
        &activitiesRes_HeroDiscount, &activitiesRes_Condition, &activitiesRes_Discount})
    *list = {};
  for (const KestromActivity& offer : reply.listKestromActivity)
    if (const char* fault = FaultIn(offer))
      Warn("PlayerDataManage", "offer {} {}", offer.activityid.value_or(""), fault);
    else
      activitiesRes.listKestromActivity.Add(offer);
  const auto listOfKind = [&](const std::string& kind) -> KestromActivitiesRes* {
    if (kind.find('a') != kind.npos) return &activitiesRes_CoinTimeLimit;
    if (kind.find('b') != kind.npos) return &activitiesRes_DayPurchase;
    if (kind.find('c') != kind.npos) return &activitiesRes_HeroDiscount;
    return kind.find('d') != kind.npos ? &activitiesRes_Condition : nullptr;
  };
  for (KestromActivity& offer : activitiesRes.listKestromActivity) {
    const OfferCode code = ReadCode(offer.extradata.value_or(""));
    if (!code.kind.empty() && offer.extradata != kNoCode) {
      Label(offer, code);
      if (!HasNumbers(offer))
        Warn("PlayerDataManage", "offer {} has the code '{}', which holds no numbers",
             offer.activityid.value_or(""), *offer.extradata);
      else if (KestromActivitiesRes* offers = listOfKind(code.kind))
        offers->listKestromActivity.Add(offer);
    } else if (!IsHeroOffer(offer)) {
      activitiesRes_Discount.listKestromActivity.Add(offer);
    } else if (!Lists(activitiesRes_HeroDiscount, offer)) {
      Label(offer, {.kind = "c", .trigger = "2", .low = "1", .high = "10000"});  // at any level
      activitiesRes_HeroDiscount.listKestromActivity.Add(offer);
    }
  }
  offersLast = INT64_MAX;
  for (const KestromActivity& offer : activitiesRes.listKestromActivity)
    offersLast = std::min(offersLast,
                          offer.endtime >= UtcSeconds() ? offer.endtime : UtcSeconds() + kAskAgain);
  RefreshActivitiesID();
}

void PlayerDataManage::RefreshActivitiesID() {
  if (!haveOffersCome) return;
  const auto offerOf = [&](const std::string& id) -> const KestromActivity* {
    for (const KestromActivity& offer : activitiesRes.listKestromActivity)
      if (offer.activityid == id) return &offer;
    return nullptr;
  };
  auto& daily = _save_data._activitiesRes_DayPurchase_ID;
  List<activitiesRes_detail>* lists[] = {&_save_data._activitiesRes_CoinTimeLimit_ID, &daily,
                                         &_save_data._activitiesRes_HeroDiscount_ID,
                                         &_save_data._activitiesRes_Condition_ID};
  for (auto* list : lists) {
    const size_t before = list->size();
    std::erase_if(list->Items(), [&](const activitiesRes_detail& shown) {
      const KestromActivity* offer = offerOf(shown.activitiesResID);
      return !offer || offer->endtime < UtcSeconds() || (list == &daily && shown.day != Today());
    });
    if (list->size() != before) SaveData(false);
  }
  // Of what he bought: the oldest, once it is listed no more. By their number, not by their time:
  // after a wrong clock an offer may come again.
  int tooMany = _save_data._ActivitiesIDs.Count() - kBoughtKept;
  std::erase_if(_save_data._ActivitiesIDs.Items(), [&](const std::string& id) {
    return tooMany > 0 && !offerOf(id) && tooMany-- > 0;
  });
}

void PlayerDataManage::TriggerActivityWindows(int triggerType, int roleOrEquipmentID) {
  if (!_save_data._past_stage_list.Contains(1003)) return;
  Debug("PlayerDataManage", "1");
  const auto within = [](int value, int low, int high) {
    return value >= low && (high == 0 || value <= high);
  };
  const auto matches = [&](const KestromActivity& offer) {
    const int low = Number(offer.TriggerType_value1), high = Number(offer.TriggerType_value2);
    if (offer.TriggerType != std::to_string(triggerType)) return false;
    switch (triggerType) {
      case occasion::PlayerLevel:
        return within(_save_data._user_level, low, high);
      case occasion::Chapter:
        return within(now_chapter_ID, low, high);
      case occasion::HeroUnlocked:
      case occasion::GearUnlocked:
        return low == 0 || low == roleOrEquipmentID;
      default:
        return triggerType >= occasion::GoldShort && triggerType <= occasion::GemsShort;
    }
  };
  const struct {
    const KestromActivitiesRes& offers;
    List<activitiesRes_detail>& shown;
    LimitGiftPackType kind;
  } kinds[] = {{activitiesRes_CoinTimeLimit, _save_data._activitiesRes_CoinTimeLimit_ID,
                LimitGiftPackType::coinlimit_type},
               {activitiesRes_DayPurchase, _save_data._activitiesRes_DayPurchase_ID,
                LimitGiftPackType::dailylimit_type},
               {activitiesRes_HeroDiscount, _save_data._activitiesRes_HeroDiscount_ID,
                LimitGiftPackType::rolelimit_type},
               {activitiesRes_Condition, _save_data._activitiesRes_Condition_ID,
                LimitGiftPackType::condition_type}};
  for (const auto& [offers, shown, kind] : kinds) {
    for (const KestromActivity& offer : offers.listKestromActivity) {
      const std::string id = offer.activityid.value_or("");
      const bool isCounted = kind == LimitGiftPackType::dailylimit_type;
      if (Holds(shown, id) || !matches(offer) || !LimitedOffers::IsForSale(offer, isCounted))
        continue;
      shown.Add(
          {id, offer.starttime, offer.endtime, 0, Number(offer.DicountType_value), Today(), true});
      SaveData(false);
      if (NewLimitedGiftPackControl* popup = NewLimitedGiftPackControl::_instance)
        popup->hasComeUp = true;
      return;
    }
  }
}

void PlayerDataManage::PurchaseDayPurchaseActivityOK(const std::string& activityID) {
  for (activitiesRes_detail& one : _save_data._activitiesRes_DayPurchase_ID)
    if (one.activitiesResID == activityID) {
      one.purchaseTimes++;
      return;
    }
}

void PlayerDataManage::PurchaseNotDayPurchaseActivityOK(const std::string& activityID) {
  for (auto* list :
       {&_save_data._activitiesRes_CoinTimeLimit_ID, &_save_data._activitiesRes_HeroDiscount_ID,
        &_save_data._activitiesRes_Condition_ID})
    for (size_t i = 0; i < list->size(); i++)
      if ((*list)[i].activitiesResID == activityID) return list->RemoveAt(i);
}
