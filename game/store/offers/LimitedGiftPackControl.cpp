#include "game/store/offers/LimitedGiftPackControl.h"

#include <algorithm>
#include <array>

#include "engine/object/Numbers.h"
#include "engine/platform/ParseNumber.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/menus/heroes/RoleControl.h"
#include "game/menus/heroes/RoleDetails.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/services/SdkId.h"
#include "game/stagemap/MapControl.h"
#include "game/store/offers/ExchangeGift.h"
#include "game/store/offers/PageStrip.h"

REGISTER(NewLimitedGiftPackControl, LimitedOffers)
REGISTER(LimitedGiftPackControl, LimitedOffers)

namespace {
constexpr float kMenuSettles = 4, kLook = 1;         // seconds
constexpr int64_t kPresentPricesSince = 1594684800;  // 2020-07-14
}  // namespace

// ------------------------------------------------------------------------------------ triggered
void NewLimitedGiftPackControl::Started() {
  LimitedOffers::Started();
  CallRepeating(&NewLimitedGiftPackControl::ShowNews, kLook, kLook);
}

// What came up since the last look waits for the next one: first the player sees why it comes.
void NewLimitedGiftPackControl::ShowNews() {
  using enum LimitGiftPackType;
  constexpr std::array kinds{condition_type, rolelimit_type, dailylimit_type, coinlimit_type};
  const auto news = std::ranges::find_if(kinds, [](LimitGiftPackType kind) {
    return std::ranges::any_of(TurnData(kind), &LimitedGiftPackData::isUnseen);
  });
  const bool hadNews = std::exchange(hasNews_, news != kinds.end());
  hasComeUp |= hasNews_;
  if (!hadNews || !hasNews_ || !MapControl::_instance->IsQuiet()) return;
  if (RoleControl::_instance->is_RoleDetailsPlane) RoleDetails::_instance->CloseRoleDetailsPlane();
  Open(*news, true);
}

// ------------------------------------------------------------------------------------- the sale
LimitedGiftPackControl::LimitedGiftPackControl() { firstKind = LimitGiftPackType::publicoff_type; }

void LimitedGiftPackControl::Started() {
  LimitedOffers::Started();
  CallLater(&LimitedGiftPackControl::DoubleBack, kMenuSettles);
}

void LimitedGiftPackControl::DoubleBack() {
  constexpr std::array channels{"huawei", "oppo", "vivo", "mi", "uc"};
  if (Player().GetDoubleBackReward() >= 1) return;
  if (!SdkHolder::IsChiese()) return Player().SetDoubleBackReward();
  if (std::ranges::count(channels, SdkId::Channel) > 0)
    SdkHolder::PurchaseReturn({this, &LimitedGiftPackControl::PayBack});
}

void LimitedGiftPackControl::PayBack(const SdkLabels& orders) {
  float spent = 0;
  for (const auto& [order, entry] : orders) {
    const size_t bar = std::min(entry.find('|'), entry.size());
    const auto time = ParseNumber<int64_t>(std::string_view(entry).substr(0, bar));
    const auto price =
        ParseNumber<float>(std::string_view(entry).substr(std::min(bar + 1, entry.size())));
    if (time && price && *time < kPresentPricesSince) spent += *price;
  }
  if (spent > 0) EXChangeController::GetBackDoubleReward(ToInt32(spent / 10));
  Player().SetDoubleBackReward();
}
