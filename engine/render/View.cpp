/*
 * Turns a viewpoint into a matrix, and uses it to place points in the picture, to send rays back
 * out of it and to leave out what lies outside, with clip depth running from -1 to 1 throughout.
 */
#include "engine/render/View.h"

#include <glm/gtc/matrix_transform.hpp>

glm::mat4 ViewPoint::Matrix(float aspect) const {
  const glm::mat4 look = glm::lookAtLH(eye, target, up);
  if (height <= 0)
    return glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearest, farthest) * look;
  const float y = height / 2, x = y * aspect;
  return glm::orthoLH_NO(-x, x, -y, y, nearest, farthest) * look;
}

glm::vec3 ViewPoint::ToViewport(glm::vec3 point, float aspect) const {
  const glm::vec4 clip = Matrix(aspect) * glm::vec4(point, 1);
  // Behind a perspective camera clip.w is negative and mirrors x and y, so look at z before using
  // them.
  const glm::vec2 at = glm::vec2(clip) / clip.w * .5f + .5f;
  return {at, glm::dot(point - eye, glm::normalize(target - eye))};
}

ViewPoint::Ray ViewPoint::Through(glm::vec2 viewport, float aspect) const {
  const glm::mat4 back = glm::inverse(Matrix(aspect));
  const auto at = [&](float depth) {
    const glm::vec4 p = back * glm::vec4(viewport * 2.f - 1.f, depth, 1);
    return glm::vec3(p) / p.w;
  };
  const glm::vec3 from = at(-1);
  return {from, glm::normalize(at(1) - from)};
}

Frustum::Frustum(const glm::mat4& view) {
  const glm::mat4 m = glm::transpose(view);
  for (int i = 0; i < 3; i++)
    for (int side = 0; side < 2; side++) {
      // Sums and differences of the matrix's rows give planes that point inwards; at length 1
      // their distances compare with a radius in units.
      const glm::vec4 plane = side ? m[3] - m[i] : m[3] + m[i];
      planes_[i * 2 + side] = plane / glm::length(glm::vec3(plane));
    }
}

bool Frustum::MaySee(glm::vec3 centre, float radius) const {
  for (const glm::vec4& plane : planes_)
    if (glm::dot(glm::vec3(plane), centre) + plane.w < -radius) return false;
  return true;
}

bool Frustum::MaySee(const glm::mat4& place, glm::vec3 centre, glm::vec3 half) const {
  for (const glm::vec4& plane : planes_) {
    // The plane in the box's own space. A scaled normal does no harm: both sides of the test grow
    // alike.
    const glm::vec4 own = plane * place;
    const glm::vec3 normal(own);
    if (glm::dot(normal, centre) + own.w < -glm::dot(glm::abs(normal), half)) return false;
  }
  return true;
}
