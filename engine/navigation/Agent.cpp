/*
 * Lets components walk on the shared mesh. In each step Navigation asks OnMesh, then Prepare,
 * moves the Walker inside and calls Apply, which writes place and turn back to the object. The
 * place last seen or written is remembered, so a move by anybody else is noticed and the walker is
 * seated anew. Agent walks to a point it was given; PathFollower asks for its target's place in
 * each Prepare.
 */
#include "engine/navigation/Agent.h"

#include "engine/navigation/Navigation.h"

REGISTER(MeshWalker, Component)
REGISTER(Agent, MeshWalker)
REGISTER(PathFollower, MeshWalker)

void MeshWalker::Enabled() { Navigation::Walkers().push_back(this); }

void MeshWalker::Disabled() {
  std::erase(Navigation::Walkers(), this);
  walker_ = {};
}

bool MeshWalker::OnMesh() const {
  if (IsGone() || !IsRunning()) return false;
  const WalkableMesh* mesh = Navigation::Mesh();
  const vec3 position = object->Position();
  if (position != written_ || !walker_.spot.polygon) walker_.position = written_ = position;
  return mesh && walker_.Seat(*mesh);
}

void MeshWalker::Apply() {
  if (walker_.heading != vec3(0)) {
    const vec3 forward = object->Forward(), to = walker_.heading;
    // The signed angle from forward to the heading, seen on the ground: forward (0,0,1) and
    // heading (1,0,0) give atan2(1, 0), which is +90 degrees.
    const float turn = glm::degrees(
        std::atan2(forward.z * to.x - forward.x * to.z, forward.x * to.x + forward.z * to.z));
    const float most = angularSpeed * Time::delta;
    if (std::abs(turn) > 0.1f || forward.y != 0)
      object->SetRotation(AngleAxis(
          glm::degrees(std::atan2(forward.x, forward.z)) + glm::clamp(turn, -most, most), kUp));
  }
  object->SetPosition(walker_.position);
  // Read back from the object, because OnMesh compares exactly with what Position returns.
  written_ = object->Position();
}

bool Agent::Prepare() {
  walker_.speed = isStopped ? 0 : speed;
  walker_.stoppingDistance = stoppingDistance;
  walker_.fromCorners = fromCorners;
  walker_.radius = radius * object->Scale().x;
  return true;
}

void Agent::SetDestination(vec3 point) {
  if (OnMesh()) walker_.GoTo(*Navigation::Mesh(), point);
}

vec3 Agent::Destination() const {
  return walker_.goal.polygon ? walker_.asked : object->Position();
}

bool Agent::CanReach(vec3 point) const {
  return OnMesh() && Navigation::Mesh()->HasWay(walker_.spot, Navigation::Mesh()->Nearest(point));
}

float Agent::RemainingDistance() const {
  if (!OnMesh() || !walker_.goal.polygon) return 0;
  std::vector<vec3> corners;
  Navigation::Mesh()->Corners(walker_.spot, walker_.goal, 64, corners);
  float distance = 0;
  vec3 from = walker_.spot.position;
  for (vec3 corner : corners) {
    distance += glm::length(corner - from);
    from = corner;
  }
  return distance;
}

bool PathFollower::Prepare() {
  constexpr float kInertia = .07f;
  if (!canMove || !target) return false;
  walker_.inertia = kInertia;
  walker_.speed = speed;
  walker_.radius = 0;
  // Step calls Prepare only after OnMesh, so there is a mesh. While the target stands still, GoTo
  // returns at once.
  walker_.GoTo(*Navigation::Mesh(), target->Position());
  return true;
}
