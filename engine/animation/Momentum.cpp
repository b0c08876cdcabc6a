#include "engine/animation/Momentum.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/time/Time.h"

namespace {

constexpr float kTurns = .06f, kLeans = .07f;  // seconds until it has followed by half
constexpr float kGrows = .1f;                  // ... and has grown or shrunk
constexpr float kForgets = .16f;               // ... its last pace
constexpr float kDegrees = 1.7f;               // for each unit a second that it gains
constexpr float kMostDegrees = 15;
constexpr float kWalks = 1.5f, kSteps = .08f;      // units a second; seconds
constexpr float kTwisted = 30, kFootUp = .13f;     // degrees; seconds
constexpr float kReels = 900;                      // degrees a second; it gets 12 degrees far
constexpr float kRecovers = .35f;                  // seconds until it reels again
constexpr float kOutOfSight = .2f, kPutThere = 3;  // seconds, units: begins anew

}  // namespace

void Momentum::Turn(float yaw, float weight, float dt) {
  const float before = yaw_, way = std::remainder(yaw - yaw_, 360.f);
  yaw_ = SmoothDamp(yaw - way, yaw, turning_, kTurns * weight, dt);
  legs_ -= std::remainder(yaw_ - before, 360.f);  // the feet stay where they stand
}

void Momentum::Lean(vec3 pace, float size, float dt) {
  carried_ += (pace - carried_) * (1 - std::exp(-dt / kForgets));
  vec3 wanted = (pace - carried_) * (kDegrees / size);
  const float most = kMostDegrees / size, degrees = glm::length(wanted);
  if (degrees > most) wanted *= most / degrees;
  // A spring that does not swing.
  const float stiff = 2 / kLeans, rest = std::exp(-stiff * dt);
  const vec3 off = lean_ - wanted, pull = (leaning_ + stiff * off) * dt;
  lean_ = wanted + (off + pull) * rest;
  leaning_ = (leaning_ - stiff * pull) * rest;
}

void Momentum::Stride(vec3 pace, float weight, float dt) {
  float wanted = 0;
  const bool walks = glm::length(pace) > kWalks;
  if (walks) {
    wanted = std::remainder(glm::degrees(std::atan2(pace.x, pace.z)) - yaw_, 360.f);
    backwards_ = std::abs(wanted) > (backwards_ ? 70 : 110);
    if (backwards_) wanted = std::remainder(wanted - 180, 360.f);
    step_ = 0;
  }
  legs_ = std::remainder(legs_, 360.f);
  if (!walks && !TakesStep(weight, dt)) return;
  legs_ += (wanted - legs_) * (1 - std::exp(-dt / (kSteps * weight)));
}

// Whoever turns on the spot lifts one foot after the other, as soon as his legs are twisted.
bool Momentum::TakesStep(float weight, float dt) {
  if (step_ == 0 && std::abs(legs_) < kTwisted) return false;
  const float next = step_ + dt / (kFootUp * weight);
  const bool isDown = std::floor(next) > std::floor(step_);
  step_ = isDown && std::abs(legs_) < kTwisted / 3 ? 0 : next;
  return true;
}

float Momentum::Lifts() const { return std::sin(step_ * glm::pi<float>()); }

void Momentum::Push(vec3 way) {
  if (Time::now - pushed_ < kRecovers) return;  // however many hit it, it does not lie down
  pushed_ = Time::now;
  way.y = 0;
  leaning_ = Normalized(way) * kReels;
}

mat4 Momentum::Carry(const SceneObject& body, float weight) {
  const vec3 place = body.Position(), forward = body.Forward();
  const vec3 scale = body.WorldScale();
  const float size = std::cbrt(scale.x * scale.y * scale.z);  // a squash is seen at once
  const float yaw = glm::degrees(std::atan2(forward.x, forward.z));
  const auto dt = static_cast<float>(Time::now - then_);
  const bool isNew = then_ < 0 || dt < 0 || dt > kOutOfSight || size <= 0 ||
                     glm::distance(place, place_) > kPutThere;
  if (isNew) {
    *this = {};
    yaw_ = yaw;
    size_ = size;
  } else if (dt > 0) {
    Turn(yaw, weight, dt);
    size_ = SmoothDamp(size_, size, growing_, kGrows, dt);
    const vec3 step = place - place_;
    Lean(vec3(step.x, 0, step.z) / dt, size, dt);
    Stride(vec3(step.x, 0, step.z) / dt, weight, dt);
  }
  if (isNew || dt > 0) then_ = Time::now, place_ = place;

  const float degrees = glm::length(lean_);
  mat4 drawn = glm::translate(mat4(1), place);
  if (degrees > .01f)
    drawn *= glm::mat4_cast(AngleAxis(degrees, glm::normalize(glm::cross(kUp, lean_))));
  drawn *= glm::mat4_cast(AngleAxis(yaw_ - yaw, kUp));
  if (size > 0) drawn = glm::scale(drawn, vec3(size_ / size));
  return glm::translate(drawn, -place) * body.Matrix();
}
