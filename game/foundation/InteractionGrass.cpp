#include "game/foundation/InteractionGrass.h"

#include "engine/render/Ground.h"

REGISTER(InteractionGrass, Component)

void InteractionGrass::Update() {
  Treading& treading = Ground::treading;
  treading.count = 0;
  for (const SceneObject* walker : objects)
    if (walker && treading.count < treading.places.size())
      treading.places[treading.count++] = walker->Position();
}

void InteractionGrass::Destroyed() { Ground::treading.count = 0; }
