// A model as its recipe tells it: rigid parts on the bones of a skeleton, and named points.
// Plain data, built without a window; Mesh makes triangles of it.
#pragma once
#include <glm/glm.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Pose.h"
#include "engine/content/Recipe.h"
#include "engine/render/Palette.h"

enum class Shape : uint8_t { Box, Can, Ball, Dome, Pill, Ring, Star };
enum class Seen : uint8_t { Always, Near, Far };  // near: menu, bosses; far: battle

struct ModelPart {
  Shape shape;
  int bone = 0;
  glm::mat4 place{1};           // in the bone's space
  glm::vec3 size{1};            // the bounding box
  float round = 0;              // radius of the edges
  glm::vec2 taper{1}, lean{0};  // size and shift of the top, x and z
  int sides = 0;                // 0: as many as it takes to look round
  float hole = .5f, arc = 360;  // of stars, of rings
  Paint paint;
  Seen seen = Seen::Always;
  bool shadow = true;
};

struct ModelPoint {
  int bone;
  glm::mat4 place;
};

struct Model {
  std::string name;
  int number = 0;  // of all models made so far: what the renderer files its triangles under
  Skeleton skeleton;
  std::vector<ModelPart> parts;
  std::vector<std::pair<std::string, ModelPoint>> points;
  bool bends = false;    // leans away from whoever walks through it
  bool smooth = false;   // large and flat: lit at every pixel, so that shadows can fall on it
  bool onGround = true;  // false: floats or lies flat and has no contact shade

  // Made at the first call and kept for good. Parameters and worn pieces make another model:
  // Get("gunner", {{"level", "7"}}, "vest cape"). An unknown name gives a model without parts.
  static const Model& Get(std::string_view name, const recipe::Parameters& parameters,
                          std::string_view wear = {});
  static const Model& Get(std::string_view name) { return Get(name, {}); }
  static std::vector<std::string> Names();
  static std::vector<std::string> WearNames();

  const ModelPoint* Point(std::string_view name) const;  // none when it has no such point
  const Clip* FindClip(std::string_view name) const { return Clip::Find(name, skeleton.styles); }
};
