#include "game/store/AdMark.h"

#include "engine/object/World.h"
#include "game/store/AdGiftDataManager.h"

REGISTER(AdMark, Component)

void AdMark::Update() {
  const AdGiftDataManager* pack = AdGiftDataManager::_instence;
  if (pack && pack->IsBuyAdGift()) object->Show(false);
}
