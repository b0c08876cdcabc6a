#include "game/store/gifts/NoAdDayGift.h"

#include "engine/platform/WallClock.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/popups/Notices.h"
#include "game/rewards/GiftPackageUnit.h"
#include "game/rewards/GiftRewaardPop.h"
#include "game/store/AdGiftDataManager.h"

REGISTER(NoAdDayGift, UIBase)

void NoAdDayGift::Started() {
  auto cell = cells.begin();
  for (const auto& [kind, good] : AdGiftDataManager::DayGift()) (*cell++)->SetData(kind, good);
  SetaDataMainButton();
}

void NoAdDayGift::SetaDataMainButton() {
  mainButton->Show(AdGiftDataManager::_instence->IsShowDayGift());
}

bool NoAdDayGift::OpenThisLayer() {
  SetaDataMainButton();
  if (!mainButton->IsOn()) return false;
  PlayBigClick();
  OpenLayer();
  return true;
}

void NoAdDayGift::OnReciveButton() {
  if (!IsOpen()) return;  // a double tap
  PlayBigClick();
  CloseLayer();
  AdGiftDataManager& gifts = *AdGiftDataManager::_instence;
  if (!gifts.IsShowDayGift()) {  // taken on another way meanwhile
    SetaDataMainButton();
    return ICloudPop::_instence->OpenLayer_New_QRW(ICloudPop::TowerGiftTaken);
  }
  gifts.SetOpenLayerTime(LocalNow());
  gifts.GetRewardDayGift(false);
  SetaDataMainButton();
  GiftRewaardPop::_instence->OpenThisLayer(AdGiftDataManager::DayGift(), true,
                                           GiftRewaardPop::DayGift);
}
