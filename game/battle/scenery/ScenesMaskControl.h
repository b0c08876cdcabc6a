// Lays a pattern over the ground of a scene: wear and the shadows of clouds, so that no two streets
// of one pavement look the same.
#pragma once
#include <string>
#include <vector>

#include "engine/object/Component.h"

class Material;

struct ISceneMask {
  std::vector<const Material*> mats;  // of the ground
  vec2 title{1}, offset{0};           // how often it fits; parts of it that it is moved by
  std::string maskTexture;            // a recipe of content/world/scenes
  FIELDS(mats, title, offset, maskTexture)

  void StartMask() const;
};

class ScenesMaskControl : public Component {
 public:
  ISceneMask sceneMask;
  FIELDS(sceneMask)

  void Started() override { sceneMask.StartMask(); }
};
