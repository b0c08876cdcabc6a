#include "game/battle/scenery/InteractionGrass.h"

#include "engine/render/Ground.h"
#include "game/battle/scenery/GlobalConfig.h"

REGISTER(InteractionGrass, Component)

void InteractionGrass::Update() {
  Treading& treading = Ground::treading;
  treading.count = 0;
  const GlobalConfig* config = GlobalConfig::_instance;
  if (config && !config->bGrassInteraction) return;
  for (const SceneObject* walker : objects)
    if (walker && treading.count < treading.places.size())
      treading.places[treading.count++] = walker->Position();
}

void InteractionGrass::Destroyed() { Ground::treading.count = 0; }
