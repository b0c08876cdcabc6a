/*
 * Turns color text into numbers and does the vector and rotation arithmetic for a left-handed
 * world with angles in degrees. The functions keep no state between calls; only SmoothDamp has
 * any, and its caller holds it in velocity. Directions pass through Normalized, which answers an
 * exact zero for very short vectors, so callers can test for that. FromEuler and ToEuler share one
 * turning order and must change together.
 */
#include "engine/object/Math.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <map>

namespace {

// fmod keeps the sign, so -90 degrees comes out as 270. Values a hair below 360, often a rounded
// negative zero, become 0.
float Degrees360(float radians) {
  float d = glm::degrees(radians);
  d = std::fmod(d, 360.f);
  if (d < 0) d += 360.f;
  return d > 359.9999f ? 0.f : d;
}

int HexDigit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

}  // namespace

Color ColorFrom(std::string_view text) {
  static const std::map<std::string_view, Color> names = {
      {"white", {1, 1, 1, 1}},      {"black", {0, 0, 0, 1}},  {"red", {1, 0, 0, 1}},
      {"green", {0, 1, 0, 1}},      {"blue", {0, 0, 1, 1}},   {"yellow", {1, 0.92f, 0.016f, 1}},
      {"grey", {.5f, .5f, .5f, 1}}, {"clear", {0, 0, 0, 0}},  {"orange", {1, 0.65f, 0, 1}},
      {"cyan", {0, 1, 1, 1}},       {"magenta", {1, 0, 1, 1}}};
  if (auto named = names.find(text); named != names.end()) return named->second;
  // Only these lengths give whole digit pairs, so text[i + 1] below stays in range. Names match in
  // lower case only.
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return {0, 0, 0, 0};
  float parts[4] = {0, 0, 0, 1};
  for (size_t i = 1; i < text.size(); i += 2) {
    const int high = HexDigit(text[i]), low = HexDigit(text[i + 1]);
    if (high < 0 || low < 0) return {0, 0, 0, 0};
    // For "#FF8000" i runs 1, 3, 5 and fills parts 0, 1, 2 with 1, 128/255 and 0; alpha keeps its
    // 1.
    parts[i / 2] = static_cast<float>(high * 16 + low) / 255.f;
  }
  return {parts[0], parts[1], parts[2], parts[3]};
}

quat FromEuler(vec3 degrees) {
  return AngleAxis(degrees.y, kUp) * AngleAxis(degrees.x, kRight) * AngleAxis(degrees.z, kForward);
}

vec3 ToEuler(const quat& q) {
  // Rotation matrix entries of Ry Rx Rz.
  const float sinX = 2 * (q.w * q.x - q.y * q.z);
  // Looking straight up or down, y and z turn about the same line, so z is set to 0 and y takes
  // the whole turn. This also keeps a sine rounded above 1 away from asin.
  if (std::abs(sinX) > 0.99999f) {
    const float y = 2 * std::atan2(q.y, q.w);
    return {sinX > 0 ? 90.f : 270.f, Degrees360(y), 0.f};
  }
  return {Degrees360(std::asin(sinX)),
          Degrees360(std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y))),
          Degrees360(std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z)))};
}

quat LookRotation(vec3 forward, vec3 up) {
  const vec3 z = Normalized(forward);
  if (z == vec3(0)) return kNoTurn;
  vec3 x = glm::cross(up, z);
  // Forward along up leaves no sideways direction. Straight up with the default up takes x =
  // right, which makes y (0, 0, -1).
  if (glm::dot(x, x) < 1e-10f) x = std::abs(z.y) > 0.9f ? kRight : glm::cross(kUp, z);
  x = Normalized(x);
  const vec3 y = glm::cross(z, x);
  return glm::normalize(glm::quat_cast(glm::mat3(x, y, z)));
}

quat AngleAxis(float degrees, vec3 axis) {
  return glm::angleAxis(glm::radians(degrees), Normalized(axis));
}

vec3 Normalized(vec3 v) {
  const float length = std::sqrt(glm::dot(v, v));
  return length > 0.00001f ? v / length : vec3(0);
}

bool Same(vec3 a, vec3 b) {
  const vec3 d = a - b;
  return glm::dot(d, d) < 1e-10f;
}

float Angle(vec3 a, vec3 b) {
  const float lengths = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
  if (lengths < 1e-15f) return 0;
  // Rounding can push the cosine just past 1, where acos gives not-a-number.
  return glm::degrees(std::acos(std::clamp(glm::dot(a, b) / lengths, -1.f, 1.f)));
}

vec3 MoveTowards(vec3 from, vec3 to, float most) {
  const vec3 way = to - from;
  const float length = std::sqrt(glm::dot(way, way));
  // The last step lands exactly on the goal: from 8 towards 10 with most 3 gives 10. The zero test
  // matters for a negative most, which would otherwise divide by zero.
  return length <= most || length == 0 ? to : from + way / length * most;
}

float Clamp01(float v) { return std::clamp(v, 0.f, 1.f); }
vec3 Lerp(vec3 a, vec3 b, float t) { return a + (b - a) * Clamp01(t); }
float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }

vec3 Slerp(vec3 a, vec3 b, float t) {
  t = Clamp01(t);
  const float lengthA = std::sqrt(glm::dot(a, a)), lengthB = std::sqrt(glm::dot(b, b));
  if (lengthA < 1e-6f || lengthB < 1e-6f) return Lerp(a, b, t);
  const vec3 from = a / lengthA, to = b / lengthB;
  const float cosine = std::clamp(glm::dot(from, to), -1.f, 1.f);
  const float length = Lerp(lengthA, lengthB, t);
  if (cosine > 0.9999f) return Normalized(Lerp(from, to, t)) * length;
  vec3 side = to - from * cosine;
  // Opposite directions span no plane, so any perpendicular will do; right replaces up when from
  // is itself nearly vertical.
  if (cosine < -0.9999f) side = glm::cross(from, std::abs(from.y) < 0.9f ? kUp : kRight);
  const float angle = std::acos(cosine) * t;
  return (from * std::cos(angle) + Normalized(side) * std::sin(angle)) * length;
}

quat Nlerp(const quat& a, const quat& b, float t) {
  t = Clamp01(t);
  // q and -q are the same rotation; flipping one takes the shorter way.
  const float sign = glm::dot(a, b) < 0 ? -1.f : 1.f;
  return glm::normalize(a * (1 - t) + b * (t * sign));
}

vec3 SmoothDamp(vec3 from, vec3 to, vec3& velocity, float smoothTime, float dt) {
  return {SmoothDamp(from.x, to.x, velocity.x, smoothTime, dt),
          SmoothDamp(from.y, to.y, velocity.y, smoothTime, dt),
          SmoothDamp(from.z, to.z, velocity.z, smoothTime, dt)};
}

float SmoothDamp(float from, float to, float& velocity, float smoothTime, float dt) {
  if (dt <= 0) return from;
  const float omega = 2 / std::max(smoothTime, 0.0001f), x = omega * dt;
  // Approximates exp(-x) for a critically damped spring. From 0 to 10 at rest, with smoothTime 1
  // and dt 0.1, x is 0.2, decay about 0.819, the result about 0.17 and the new velocity about
  // 3.28.
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const float change = from - to;
  const float pull = (velocity + omega * change) * dt;
  velocity = (velocity - omega * pull) * decay;
  const float result = to + (change + pull) * decay;
  // True while the result is still on the starting side of the goal; reaching or crossing it ends
  // the motion below.
  if ((to - from > 0) != (result > to)) return result;
  velocity = 0;  // never past the goal
  return to;
}

vec3 Bezier(vec3 a, vec3 control, vec3 b, float t) {
  const float u = 1 - t;
  return a * (u * u) + control * (2 * u * t) + b * (t * t);
}
