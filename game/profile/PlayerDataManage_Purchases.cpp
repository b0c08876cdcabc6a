// Purchases on their way, and what was spent so far.
#include "engine/object/Numbers.h"
#include "game/foundation/saves/WriteReadDJsonData.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkHolder.h"

namespace {
constexpr const char* kOrders = "PurchaseOrder.json";

template <class Fits>
bool RemoveFirst(List<LimitedGiftPackData_Back>& list, Fits fits) {
  for (size_t i = 0; i < list.size(); i++) {
    if (!fits(list[i])) continue;
    list.RemoveAt(i);
    return true;
  }
  return false;
}
}  // namespace

void PlayerDataManage::LoadGPurchaseOrder() {
  GPurchaseOrder = {};
  LoadRecord(kOrders, GPurchaseOrder);
}

void PlayerDataManage::SaveGPurchaseOrder() {
  WriteReadDJsonData::_instance->ForceSaveJson(ToJson(GPurchaseOrder), kOrders, true);
}

void PlayerDataManage::Set_now_buy_gift_data(const LimitedGiftPackData_Back& one) {
  const std::string order = one._orderID.value_or("");
  if (SdkHolder::IsChiese()) {
    for (const auto& known : GPurchaseOrder._now_buy_gift_data)
      if (known._orderID.value_or("") == order) return;
    GPurchaseOrder._now_buy_gift_data.Add(one);
    return SaveGPurchaseOrder();
  }
  for (auto& known : _save_data._now_buy_gift_data) {
    if (!order.empty() && known._orderID.value_or("") == order) return;
    if (!order.empty() || known._onceID != one._onceID) continue;
    known = one;
    return SaveData(false);
  }
  _save_data._now_buy_gift_data.Add(one);
  SaveData(false);
}

std::optional<LimitedGiftPackData_Back> PlayerDataManage::Get_now_buy_gift_data(
    const std::string& orderID, const std::string& priceID) const {
  const bool chinese = SdkHolder::IsChiese();
  const bool byOrder = chinese || priceID.empty();
  for (const auto& one :
       chinese ? GPurchaseOrder._now_buy_gift_data : _save_data._now_buy_gift_data)
    if (byOrder ? one._orderID == orderID : one._priceID == priceID) return one;
  return std::nullopt;
}

void PlayerDataManage::Remove_now_buy_gift_data(const std::string& gOrderID,
                                                const std::string& onceID) {
  if (SdkHolder::IsChiese()) {
    if (!gOrderID.empty() && RemoveFirst(GPurchaseOrder._now_buy_gift_data,
                                         [&](const auto& one) { return one._orderID == gOrderID; }))
      SaveGPurchaseOrder();
    return;
  }
  if (RemoveFirst(_save_data._now_buy_gift_data, [&](const auto& one) {
        return onceID.empty() ? one._orderID == gOrderID : one._onceID == onceID;
      }))
    SaveData(false);
}

void PlayerDataManage::Clear_now_buy_gift_data() {
  if (SdkHolder::IsChiese()) {
    GPurchaseOrder._now_buy_gift_data.clear();
    return SaveGPurchaseOrder();
  }
  _save_data._now_buy_gift_data.clear();
  SaveData(false);
}

bool PlayerDataManage::IsGet_buy_gift_data() const {
  return SdkHolder::IsChiese() && GPurchaseOrder._now_buy_gift_data.size() > 1;
}

void PlayerDataManage::UpdateFBAny(float price) {
  if (price <= 0) return;
  PlayerSaveData& p = _save_data;
  const auto report = [](const char* one, const char* other) {
    SdkHolder::EventAna(one);
    SdkHolder::EventAna(other);
  };
  if (p.FBAddPaymentInfo == 0) {
    p.FBAddPaymentInfo = price;
    report("fb_mobile_add_payment_info", "generate_lead");
  }
  const struct {
    float& sum;
    int& steps;
    float step;
    const char *one, *other;
  } figures[] = {
      {p.FBAddtoCart, p.FBAddtoCart_num, 2.99f, "fb_mobile_add_to_cart", "add_payment_info"},
      {p.FBAddtoWishList, p.FBAddtoWishList_num, 5.99f, "fb_mobile_add_to_wishlist", "add_to_cart"},
      {p.FBSearch, p.FBSearch_num, 11.99f, "fb_search_string", "add_to_wishlist"},
      {p.FBContentView, p.FBContentView_num, 24.99f, "fb_content", "view_item"},
      {p.FBInitiatedCheckout, p.FBInitiatedCheckout_num, 49.99f, "fb_mobile_initiated_checkout",
       "view_item_list"},
      {p.FBTutorialCompletion, p.FBTutorialCompletion_num, 99.99f, "fb_mobile_tutorial_completion",
       "view_search_results"}};
  for (const auto& figure : figures) {
    figure.sum += price;
    const int steps = ToInt32(figure.sum / figure.step);
    if (steps <= figure.steps) continue;
    figure.steps = steps;  // however many steps one purchase passed
    report(figure.one, figure.other);
  }
}

void PlayerDataManage::SetDoubleBackReward() {
  if (_save_data.DoubleBackReward <= 0.01f) _save_data.DoubleBackReward = 1;
  SaveData(false);
}
