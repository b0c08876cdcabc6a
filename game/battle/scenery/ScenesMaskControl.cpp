#include "game/battle/scenery/ScenesMaskControl.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/render/Ground.h"

REGISTER(ScenesMaskControl, Component)

void ISceneMask::StartMask() const {
  for (Ground* ground : World::All<Ground>())
    if (std::ranges::find(mats, ground->look) != mats.end())
      ground->mask = {maskTexture, title, offset};
}
