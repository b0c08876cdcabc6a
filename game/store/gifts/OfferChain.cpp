#include "game/store/gifts/OfferChain.h"

#include "game/menus/UIDatamManager.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/SevenDaySignPop.h"
#include "game/rewards/GiftRewaardPop.h"
#include "game/stagemap/MapControl.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/ShovolGiftManager.h"
#include "game/store/gifts/FreePackagePopup.h"
#include "game/store/gifts/NoAdDayGift.h"
#include "game/store/gifts/PackagePopup.h"

REGISTER(OfferChain, Component)

namespace {
constexpr size_t kStagesForAThankYou = 3;
}

bool OfferChain::IsAnyOn() {
  return ShovolGiftManager::_instence->GetShovolGift() ||
         GiftPackageDataManager::_instence->GetShowGift();
}

void OfferChain::Started() {
  GiftRewaardPop::_instence->closed.Add(this, &OfferChain::GoOn);
  CallLater(&OfferChain::ThreeStagePop, .5f);
}

void OfferChain::Begin() {
  MapControl::WhenAtRest([] { _instance->OfferFirst(); });
}

void OfferChain::GoOn() {
  const int received = GiftRewaardPop::_instence->rewardType;
  if (received == GiftRewaardPop::SignIn) Begin();
  if (received == GiftRewaardPop::DayGift) MapControl::WhenAtRest(OfferPacks);
}

void OfferChain::OfferFirst() {
  if (!SevenDaySignPop::_instence->OpenThisLayer() && !NoAdDayGift::_instence->OpenThisLayer())
    OfferPacks();
}

void OfferChain::OfferPacks() {
  if (IsAnyOn()) FreePackagePopupHelper::TryOpenPopupAfterEnterGame();
}

// Once, when he comes home with his third street won. Who closed the game on that victory comes
// home from another one.
void OfferChain::ThreeStagePop() {
  const UIDatamManager& menu = *UIDatamManager::_instance;
  if (PassedStages().size() < kStagesForAThankYou || !menu.is_entergame ||
      menu.Last_Select_Map->last_GameState != SelectMapData::Won ||
      PlayerConfig::_instance->ThreeStagePassPop())
    return;
  MapControl::WhenAtRest([] {
    PlayerConfig::_instance->SetThreeStagePassPop(true);
    PackagePopupHelper::TryOpenPopupAfterLevelThree();
  });
}
