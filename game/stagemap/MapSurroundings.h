// The board goes on around the stages: lower tiles that nobody can play. They are unpainted
// plastic, and take on their colours row by row as the player advances.
#pragma once
#include "engine/object/Component.h"
#include "game/stagemap/StageStruct.h"

class Figure;
class MapGeneration;

// What lies around one chapter's stages: its ground, and the landmarks that its name promises.
struct ChapterLand {
  int chapter = 0;
  std::string ground;              // a colour of the palette
  std::vector<std::string> marks;  // parameters of the model land_mark
  FIELDS(chapter, ground, marks)
};

class MapSurroundings : public Component {
 public:
  Ref<SceneObject> piece;  // the template of one tile
  float shade = 0.8f;      // of their plastic, so that locked stages stand out
  std::vector<ChapterLand> lands;
  FIELDS(piece, shade, lands)

  void Surround(const MapGeneration& map, const MapPreferStruct& art);
  void Clear();

 private:
  void Dress(Figure& figure, StagePoint at, const MapPreferStruct& art) const;
};
