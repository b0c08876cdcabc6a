#include "game/menus/start/H5Mask.h"

#include "game/services/SdkHolder.h"

REGISTER(H5Mask, Component)

void H5Mask::Close() {
  H5MaskPlane->Show(false);
  SdkHolder::CloseLeaderboard();
}
