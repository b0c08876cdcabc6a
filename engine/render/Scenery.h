// A place as its recipe tells it (content/world/scenes): a painted ground and the props that stand
// on it. The same recipe always gives the same place.
#pragma once
#include <string>
#include <vector>

#include "engine/render/Model.h"
#include "engine/render/Pixels.h"

struct Prop {
  const Model* model;
  glm::vec3 at;
  float turn, size;
  glm::vec3 dye;

  glm::mat4 Place() const;
};

struct Scenery {
  // Paints, which takes a moment. `others` stand there too and shade the ground.
  static Scenery Load(const std::string& name, const std::vector<Prop>& others = {});

  std::string light;
  std::vector<Prop> props;
  Pixels ground;  // colour; alpha: the light left by what stands there
  glm::vec4 area{-64, -64, 128, 128};  // x, z, width, depth in units
};
