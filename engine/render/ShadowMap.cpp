/*
 * Works out which box of the world the sun's depth picture covers, and keeps the texture and
 * framebuffer it is drawn into. Around, InSight and Widened all end in the private constructor,
 * which snaps the box to texels and builds its matrix. ShadowMap needs a current OpenGL context
 * for its whole life, and Begin leaves its framebuffer and viewport set, so whoever draws
 * elsewhere next must set their own.
 */
#include "engine/render/ShadowMap.h"

#include <epoxy/gl.h>

#include <glm/gtc/matrix_transform.hpp>
#include <initializer_list>

#include "engine/render/View.h"

using glm::vec2, glm::vec3, glm::vec4;

// Up is z, so the sun may not shine along z: the axes could not be worked out.
static glm::mat4 LookFrom(vec3 sun) { return glm::lookAtLH(sun * 60.f, vec3(0), vec3(0, 0, 1)); }

SunWindow::SunWindow(vec3 sun, vec3 middle, vec3 reach, int texels) : sun(sun), reach(reach) {
  // With reach 32 and 1024 texels a step is .0625, and a middle of 10.1 snaps to 10.0625. `texels`
  // must be the size of the map drawn into, or the steps do not fit.
  const vec3 texel(2.f * vec2(reach) / float(texels), 1);
  this->middle = glm::floor(middle / texel) * texel;
  const vec3 low = this->middle - reach, high = this->middle + reach;
  view = glm::orthoLH_NO(low.x, high.x, low.y, high.y, low.z, high.z) * LookFrom(sun);
}

SunWindow SunWindow::Around(vec3 centre, vec2 half, vec3 sun, int texels) {
  return {sun, LookFrom(sun) * vec4(centre, 1), vec3(half, half.y * 1.6f + 6), texels};
}

SunWindow SunWindow::InSight(const ViewPoint& camera, float aspect, vec3 sun, int texels) {
  constexpr float kTall = 8;   // units: as a boss
  constexpr float kDeep = 60;  // what flies throws its shadow from far
  const glm::mat4 look = LookFrom(sun);
  vec3 low(1e9f), high(-1e9f);
  for (const vec2 corner : {vec2(0, 0), vec2(1, 0), vec2(0, 1), vec2(1, 1)})
    for (const float height : {0.f, kTall}) {
      const ViewPoint::Ray ray = camera.Through(corner, aspect);
      // Corner rays must slope down: a level one would divide by zero.
      const float way = (height - ray.from.y) / ray.direction.y;
      const vec3 at = look * vec4(ray.from + ray.direction * way, 1);
      low = glm::min(low, at), high = glm::max(high, at);
    }
  // Whole units: a size that trembled would make every edge tremble.
  const vec2 half = glm::ceil(vec2(high - low) * .5f + .2f);
  return {sun, (low + high) * .5f, vec3(half, kDeep), texels};
}

SunWindow SunWindow::Widened(float rim, float times, int texels) const {
  return {sun, middle, vec3(vec2(reach) + rim, reach.z) * times, texels};
}

bool SunWindow::Covers(const SunWindow& other) const {
  const vec3 room = reach - other.reach - glm::abs(middle - other.middle);
  return sun == other.sun && room.x >= 0 && room.y >= 0 && room.z >= 0;
}

SunWindow::Change SunWindow::From(const SunWindow& other) const {
  // Half the reach around the same middle gives scale .5 and shift .25, so 0 to 1 becomes .25 to
  // .75. Both windows must share one sun.
  const vec3 scale = other.reach / reach;
  return {scale, (other.middle - middle) / (2.f * reach) + .5f - .5f * scale};
}

ShadowMap::ShadowMap(int size) : size_(size) {
  glGenTextures(1, &depths_);
  glBindTexture(GL_TEXTURE_2D, depths_);
  // 16 bits are steps of a few thousandths of a unit
  glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, size, size, 0, GL_DEPTH_COMPONENT,
               GL_UNSIGNED_SHORT, nullptr);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
  for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_BORDER);
  // Outside the map the depth is the farthest, so everything there counts as lit.
  const float lit[4] = {1, 1, 1, 1};
  glTexParameterfv(GL_TEXTURE_2D, GL_TEXTURE_BORDER_COLOR, lit);
  glGenFramebuffers(1, &canvas_);
  glBindFramebuffer(GL_FRAMEBUFFER, canvas_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depths_, 0);
  const GLenum none = GL_NONE;
  glDrawBuffers(1, &none);
}

ShadowMap::~ShadowMap() {
  glDeleteTextures(1, &depths_);
  glDeleteFramebuffers(1, &canvas_);
}

void ShadowMap::Begin() const {
  glBindFramebuffer(GL_FRAMEBUFFER, canvas_);
  glViewport(0, 0, size_, size_);
  // The clear obeys the depth mask, so depth writing must be on.
  glClear(GL_DEPTH_BUFFER_BIT);
}

void ShadowMap::Bind(int unit) const {
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(GL_TEXTURE_2D, depths_);
}
