// The floor of a place as a picture: strokes are collected first, then it is painted on all cores,
// whole or in parts.
#pragma once
#include <glm/glm.hpp>
#include <vector>

#include "engine/render/Pixels.h"

struct Stroke {
  // Where: a box or a disc, turned by degrees, with a soft edge.
  glm::vec2 centre{0}, half{1};
  float turn = 0, soft = 1;
  float rough = 0;  // size of the rags at its edge
  bool round = false;
  // What: a colour, or with `dark` the part of the sky's light that is lost.
  glm::vec3 color{0};
  float amount = 1;
  float noise = 0;       // size of the patches that it comes in
  glm::vec3 spared{-1};  // a colour that stays
  float dark = 0;
};

class PaintedGround {
 public:
  PaintedGround(glm::vec4 area, glm::vec3 color) : area_(area), color_(color) {}
  void Add(const Stroke& stroke) { strokes_.push_back(stroke); }
  Pixels Paint(int size) const;  // alpha: the light that is left
  // Parts of it, as x, z, width, depth; each becomes so many texels wide.
  std::vector<Pixels> Paint(const std::vector<glm::vec4>& parts, int size) const;

 private:
  glm::vec4 area_;  // x, z, width, depth
  glm::vec3 color_;
  std::vector<Stroke> strokes_;
};
