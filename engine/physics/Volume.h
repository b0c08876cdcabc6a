// Where something is and how much room it takes: a box whose edges are rounded by `radius`.
// A sphere is one without extent, a capsule one with height alone, so one formula serves all.
#pragma once
#include <glm/glm.hpp>
#include <optional>

struct Volume {
  glm::vec3 centre{0};
  glm::mat3 turn{1};  // columns: its own x, y and z in the world
  glm::vec3 half{0};  // half its extent along them, without the rounding
  float radius = 0;

  static Volume Sphere(glm::vec3 centre, float radius) {
    return {centre, glm::mat3(1), glm::vec3(0), radius};
  }
};

inline constexpr float kStepHeight = 0.3f;  // figures walk over what is lower

struct Bounds {
  glm::vec3 low, high;
};
Bounds BoundsOf(const Volume& volume);

float Distance(const Volume& volume, glm::vec3 point);  // below 0 inside
float Gap(const Volume& a, const Volume& b);            // 0 or less when they touch

// How far along `way` (a fraction of it) the moving volume first touches the other one.
std::optional<float> FirstTouch(const Volume& moving, glm::vec3 way, const Volume& other);
