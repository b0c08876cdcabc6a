// The board goes on around the stages: lower tiles that nobody can play. They are unpainted
// plastic, and take on their colours row by row as the player advances.
#pragma once
#include "engine/object/Component.h"
#include "game/stagemap/StageStruct.h"

class MapGeneration;

class MapSurroundings : public Component {
 public:
  Ref<SceneObject> piece;  // the template of one tile
  float shade = 0.8f;      // of their plastic, so that locked stages stand out
  FIELDS(piece, shade)

  void Surround(const MapGeneration& map, const MapPreferStruct& art);
  void Clear();
};
