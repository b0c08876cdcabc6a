#include "game/store/gifts/GiftView.h"

#include "engine/platform/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadGiftPackage.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/rewards/GiftPackageUnit.h"
#include "game/rewards/Reward.h"
#include "game/store/GiftOffers.h"

REGISTER(GiftView, Component)

namespace {
constexpr const char* kWindows[] = {"common", "common", "rare", "epic", "legend"};
}

void GiftView::Started() {
  CountDown(*timeLeft, UtcNow()).ended.Add(this, [this] { ended(); });
}

void GiftView::Show(const GiftOffer& offer, UtcTime until) {
  const int tier = offer.id / 1000;
  const std::string wrapping = "UI/公用/礼包_" + std::to_string(tier);
  title->SetText(GetText("UI", offer.name));
  discount->SetText(OffText(offer.off));
  price->SetText(GetText("UI", "BUG") + "   " + PriceText(offer.product));
  window->SetSprite(std::string("ui/window/") + kWindows[tier]);
  CountDown(*timeLeft, until);

  const DataStruct::GiftDataStruct* contents = ReadGiftPackage::_instence->GetStructByID(offer.id);
  if (!contents) return Error("GiftView", "there is no gift {}", offer.id);
  int heroId = 0;
  size_t cell = 0;
  for (const auto& [kind, good] : contents->GiftList) {
    const Reward reward = FromGift(kind, good);
    if (reward.kind == RewardKind::Hero)
      heroId = reward.id;
    else if (cell < cells.size())
      cells[cell++]->SetData(kind, good);
  }
  for (size_t i = 0; i < cells.size(); i++) cells[i]->object->Show(i < cell);
  gift->object->Show(heroId == 0);
  hero->object->Show(heroId > 0);
  unlocks->Show(heroId > 0);
  if (heroId == 0) return gift->SetSprite(wrapping);
  hero->SetSprite("ui/figure/" + std::to_string(heroId));
  heroName->SetText(UIDatamManager::GetRoleOccupation(static_cast<DataStruct::RoleType>(heroId)));
}

// There is no room for a leading zero.
Countdown& CountDownBelow(const SceneObject& button, UtcTime until) {
  return CountDown(*button.Child("Text")->Get<Text>(), until, [](int64_t seconds) {
    const std::string time = ToolControler::SecondToTimeStr(seconds);
    return time.starts_with('0') ? time.substr(1) : time;
  });
}
