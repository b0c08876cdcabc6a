// What the sun sees, as a picture of depths.
#pragma once
#include <glm/glm.hpp>

struct ViewPoint;

// The part of the world that a shadow map covers: a box along the sunlight. It moves by whole
// texels, so that shadows do not crawl.
struct SunWindow {
  glm::mat4 view{0};
  glm::vec3 sun{0}, middle{0};  // the middle in the sun's own space
  glm::vec3 reach{0};           // half sizes: across, along, in depth

  SunWindow() = default;
  static SunWindow Around(glm::vec3 centre, glm::vec2 reach, glm::vec3 sun, int texels);
  // The ground that a camera sees, and whoever stands on it; the camera looks down.
  static SunWindow InSight(const ViewPoint& camera, float aspect, glm::vec3 sun, int texels);
  SunWindow Widened(float rim, float times, int texels) const;
  bool Covers(const SunWindow& other) const;

  struct Change {  // of places in another window's map into those of this one
    glm::vec3 scale{0}, shift{.5f};
  };
  Change From(const SunWindow& other) const;

 private:
  SunWindow(glm::vec3 sun, glm::vec3 middle, glm::vec3 reach, int texels);
};

class ShadowMap {
 public:
  explicit ShadowMap(int size);
  ~ShadowMap();
  ShadowMap(const ShadowMap&) = delete;

  int Size() const { return size_; }
  void Begin() const;  // draw into it; it is empty now
  void Bind(int unit) const;

 private:
  int size_;
  unsigned depths_, canvas_;
};
