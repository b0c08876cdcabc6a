/*
 * Moves objects for trials in three ways. BezierTool leads a hopper along a curve in a routine,
 * Basier does so in Update from a path stored beforehand, and testParticle steps after a target.
 * The first two set local positions, the last sets world positions and feeds its real pace to the
 * Animator.
 */
#include "game/debug/Movers.h"

#include "engine/animation/Animator.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"

REGISTER(BezierTool, Component)
REGISTER(Basier, Component)
REGISTER(testParticle, Component)

namespace {
constexpr float kBehind = 3, kStep = .25f;  // units; a frame
}  // namespace

vec3 BezierTool::CalculateCubicBezierPoint(float t, vec3 start, vec3 control, vec3 end) {
  return Bezier(start, control, end, t);
}

std::vector<vec3> BezierTool::GetBeizerList(int segments, vec3 start, vec3 control, vec3 end) {
  std::vector<vec3> points;
  // From 1, so the start is left out and the last point, at t = 1, is the end; 0 segments give no
  // points.
  for (int i = 1; i <= segments; i++) {
    const float t = static_cast<float>(i) / static_cast<float>(segments);
    const vec3 at = points.emplace_back(CalculateCubicBezierPoint(t, start, control, end));
    Debug("BezierTool", "({}, {}, {})", at.x, at.y, at.z);
  }
  return points;
}

void BezierTool::OpenBeiserMove(bool boss, SceneObject* hopper) {
  StartRoutine(&BezierTool::MoveByBeizer, boss, Ref<SceneObject>(hopper));
}

Routine BezierTool::MoveByBeizer(bool boss, Ref<SceneObject> hopper) {
  const int quadrant = Chance::Int(0, 4);
  const float x = boss ? Chance::Float(.1f, 3) : 0, z = boss ? Chance::Float(.1f, 3) : 0;
  // Odd values mirror x, values from 2 on mirror z: 3 gives (-x, -z). Without boss both are 0, a
  // hop on the spot.
  const vec3 way(quadrant % 2 ? -x : x, 0, quadrant / 2 ? -z : z);
  const vec3 start = hopper->LocalPosition(), top = start + way / 2.f + kUp * (boss ? 5.f : 3.f);
  const std::vector<vec3> path = GetBeizerList(boss ? 20 : 30, start, top, start + way);
  for (const vec3 point : path) {
    // Asked after each wait, as the hopper can be destroyed in between.
    if (!hopper) co_return;
    hopper->SetLocalPosition(point);
    co_await Seconds(.016f);
  }
}

void Basier::SetTargetAndMove(vec3 target) {
  constexpr int kPoints = 40;
  const vec3 start = object->LocalPosition();
  const auto raised = static_cast<float>(Chance::Int(3, 8));
  const vec3 control = (start + target) / 2.f + vec3(raised, raised, 0);
  path_.clear();
  for (int k = 0; k < kPoints; k++)
    path_.push_back(Bezier(start, control, target, static_cast<float>(k) / kPoints));
  next_ = 0;
  waited_ = 0;
  IsStartMove = true;
}

void Basier::Update() {
  if (!IsStartMove) return;
  waited_ += Time::delta;
  // The sum is not set back on the way, so Time1 delays just the start; then one point goes per
  // frame, 40 in all.
  if (waited_ <= Time1) return;
  if (next_ < path_.size()) return object->SetLocalPosition(path_[next_++]);
  path_.clear();
  IsStartMove = false;
}

void testParticle::Update() {
  const vec3 from = object->Position(), goal = target->Position() - target->Forward() * kBehind;
  const vec3 to = MoveTowards(from, goal, kStep);
  object->SetPosition(to);
  // A full step of .25 in a frame of .02 s gives 12.5; at a resting goal it drops to 0.
  Get<Animator>()->SetFloat("Speed", glm::distance(from, to) / Time::delta);
  Debug("testParticle", "({}, {}, {}) to ({}, {}, {})", to.x, to.y, to.z, goal.x, goal.y, goal.z);
}
