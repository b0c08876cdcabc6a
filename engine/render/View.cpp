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
