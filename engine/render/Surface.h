// One part of a model as triangles around its own centre.
#pragma once
#include <vector>

#include "engine/render/Model.h"

struct Surface {
  std::vector<glm::vec3> points, normals;
  std::vector<int> corners;  // three a triangle, clockwise from outside
};

enum class Grain {
  Fine,    // seen close: menu, portraits
  Coarse,  // seen from the battle's camera
  Tiny,    // the same in a small picture
  Hull,    // what throws the shadow in battle
};

// `pixels`: how many one unit of the part covers on the screen.
Surface MakeSurface(const ModelPart& part, float pixels, Grain grain);
