#include "game/store/AdMark.h"

#include "engine/object/World.h"
#include "game/store/AdGiftDataManager.h"

REGISTER(AdMark, Component)

void AdMark::Update() {
  if (OwnsNoAds()) object->Show(false);
}
