#include "game/debug/Shapes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Log.h"

REGISTER(TriangleFan, Visual)
REGISTER(DrawSectorSolid, Component)
REGISTER(test, Visual)

namespace {

constexpr float kOutline = .1f, kOverGround = .1f;  // units
constexpr float kFinestTheta = .0001f;

Quad Flat(vec3 centre, vec3 right, vec3 up, const Color& color) {
  return {centre, right, up, Quad::Kind::Picture, 0, {color.r, color.g, color.b, color.a}};
}

}  // namespace

// In strips from the tip to the far side, so narrow that nobody sees they are no triangles.
void TriangleFan::Show(View& view, const Frustum&) {
  constexpr float kNarrow = .06f;
  for (size_t i = 2; i < points.size(); i++) {
    const vec3 tip = object->ToWorld(points[0]), corner = object->ToWorld(points[i - 1]),
               side = object->ToWorld(points[i]) - corner;
    const float strips = std::ceil(glm::length(side) / kNarrow);
    for (float strip = .5f; strip < strips; strip++) {
      const vec3 foot = corner + side * (strip / strips);
      view.quads.push_back(
          Flat((tip + foot) / 2.f, side / (2 * strips), (foot - tip) / 2.f, color));
    }
  }
}

// -------------------------------------------------------------------------------- reach of a blow
void DrawSectorSolid::ToDrawSectorSolid(const SceneObject& from, vec3 centre, float angle,
                                        float radius) {
  constexpr int kParts = 100, kPoints = 98;
  std::vector<vec3> vertices{centre};
  for (int i = 0; i < kPoints; i++) {
    const float yaw = angle * static_cast<float>(i) / kParts - angle / 2;
    vertices.push_back(centre + AngleAxis(yaw, kUp) * from.Forward() * radius);
  }
  CreateMesh(vertices);
}

SceneObject* DrawSectorSolid::CreateMesh(const std::vector<vec3>& vertices) {
  if (!go) {
    go = World::New("mesh");
    go->SetPosition(kUp * kOverGround);
    go->Add<TriangleFan>();
  }
  go->Get<TriangleFan>()->points = vertices;
  return go;
}

void DrawSectorSolid::ToDrawRectangle(SceneObject& from, vec3 bottomMiddle, float far, float wide) {
  const vec3 ahead = from.Forward() * far, aside = from.Right() * (wide / 2);
  const vec3 corner = bottomMiddle - aside;
  Line* line = GetLineRenderer(from);
  line->width = kOutline;
  line->points = {corner, corner + ahead, bottomMiddle + aside + ahead, bottomMiddle + aside,
                  corner};
}

Line* DrawSectorSolid::GetLineRenderer(SceneObject& object) {
  Line* line = object.Get<Line>();
  return line ? line : object.Add<Line>();
}

float DrawSectorSolid::AngleGet(vec3 from, vec3 to) {
  const float angle = Angle(from, to);
  return glm::cross(from, to).z > 0 ? angle : 360 - angle;
}

float DrawSectorSolid::CalcAngle(vec3 from, vec3 to) {
  const float angle = Angle(from, to);
  Info("DrawSectorSolid", "{:.1f}", angle);
  return angle;
}

void DrawSectorSolid::RectCheckEnemy(vec3 centre) const {
  const vec3 ahead = object->Forward() * length, aside = object->Right() * (width / 2);
  const std::array corners{centre - aside, centre - aside + ahead, centre + aside + ahead,
                           centre + aside};
  Physics::Found found;
  Physics::Sphere(object->Position(), length, kAllLayers, found);
  Info("DrawSectorSolid", " enemy length = {}", found.size());
  for (const SceneObject* one : found) {
    vec3 eye = one->Position();
    eye.y = centre.y;
    float sum = 0;
    for (size_t i = 0; i < corners.size(); i++) {
      const float angle = Angle(corners[i] - eye, corners[(i + 1) % corners.size()] - eye);
      Info("DrawSectorSolid", "a{} = {:.1f}", i + 1, angle);
      sum += angle;
    }
    Info("DrawSectorSolid", "sum = {:.1f}", sum);
  }
}

// ------------------------------------------------------------------------------------------ range
void test::Show(View& view, const Frustum&) {
  if (!m_Transform) return;
  const auto pointAt = [&](float angle) {
    return m_Transform->ToWorld(m_Radius * vec3(std::cos(angle), 0, std::sin(angle)));
  };
  const float step = std::max(m_Theta, kFinestTheta), all = glm::two_pi<float>();
  for (float angle = 0; angle < all; angle += step) {
    const vec3 from = pointAt(angle), half = (pointAt(std::min(angle + step, all)) - from) / 2.f;
    const vec3 side = Normalized(glm::cross(half, m_Transform->Up())) * (kOutline / 2);
    view.quads.push_back(Flat(from + half, side, half, m_Color));
  }
}
