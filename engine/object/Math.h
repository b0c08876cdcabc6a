// Vectors as the game uses them: left-handed, y up, z forward, x right; angles in degrees.
#pragma once
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <string>
#include <string_view>

using glm::mat4;
using glm::quat;
using glm::vec2;
using glm::vec3;
using glm::vec4;

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
};
// #RRGGBB, #RRGGBBAA, a name; unreadable: transparent black.
Color ColorFrom(std::string_view text);

inline constexpr vec3 kUp{0, 1, 0}, kForward{0, 0, 1}, kRight{1, 0, 0};
inline const quat kNoTurn{1, 0, 0, 0};

quat FromEuler(vec3 degrees);                    // about z, then x, then y
vec3 ToEuler(const quat& rotation);              // each 0 to 360
quat LookRotation(vec3 forward, vec3 up = kUp);  // none for a zero vector: no turn
quat AngleAxis(float degrees, vec3 axis);

vec3 Normalized(vec3 v);      // zero stays zero
bool Same(vec3 a, vec3 b);    // within 0.00001
float Angle(vec3 a, vec3 b);  // 0 to 180 degrees
vec3 MoveTowards(vec3 from, vec3 to, float most);
float Clamp01(float v);
vec3 Lerp(vec3 a, vec3 b, float t);  // t clamped to 0..1
float Lerp(float a, float b, float t);
vec3 Slerp(vec3 a, vec3 b, float t);  // blends direction and length, t clamped
quat Nlerp(const quat& a, const quat& b, float t);
vec3 SmoothDamp(vec3 from, vec3 to, vec3& velocity, float smoothTime, float dt);
float SmoothDamp(float from, float to, float& velocity, float smoothTime, float dt);
vec3 Bezier(vec3 a, vec3 control, vec3 b, float t);  // quadratic curve
