#include "game/heroes/Soldier.h"

#include "engine/object/World.h"

REGISTER(SoldierMove, PathFollower)
REGISTER(Soldier, Component)

namespace {
constexpr float kRoom = 1.5f;   // a hero's, from the middle: seen from above, nobody hides another
constexpr float kPasses = 1;    // the same on his way: there he may come nearer
constexpr float kLeads = 2.6f;  // ... round a captain who runs: he gives way to nobody
}  // namespace

void Soldier::Init(int index) {
  _index = index;
  _move = Get<SoldierMove>();
  SceneObject* container = World::New("player" + std::to_string(index), object->Parent());
  object->SetParent(container);
  _move->target = World::New("MosterMove_" + std::to_string(index), container);
}

void Soldier::HandleOnFormationChange(FormationType type) {
  if (_isCaptain) return;
  _formationType = type;
  _offset = Formation::Compute(_index, _getSoldierCount(), type);
  UpdatePosition();
}

void Soldier::UpdatePosition() { _move->target->SetPosition(_getCaptainTarget() + _offset); }

void Soldier::StayHere() {
  captainStands_ = _getCaptainPosition();
  _targetPosition = object->Position();
  _move->target->SetPosition(_targetPosition);
}

// Only how far the captain looks away from +x counts, not to which side.
quat Soldier::GetAngleAxis() const { return AngleAxis(-Angle(_getCaptainDir(), kRight), kUp); }

Standing Soldier::Stands() const {
  return {_isCaptain ? object->Position() : _targetPosition, kRoom * object->Scale().x};
}

Passing Soldier::Passes() const {
  const bool leads = _isCaptain && course_.Now() != vec3(0);
  return {object->Position(), course_.Now(), (leads ? kLeads : kPasses) * object->Scale().x};
}

void Soldier::Update() {
  course_.Follow(object->Position());
  if (_isCaptain || !_getCaptainPosition || captainStands_ == _getCaptainPosition()) return;
  _targetPosition = FreePlace(_getCaptainPosition(), GetAngleAxis() * _offset * _space,
                              Stands().room, _getStandingBefore(_index));
  _move->target->SetPosition(NextStep());
}

// Between walls there may be no way round: then he gives it up and goes straight on.
vec3 Soldier::NextStep() {
  constexpr float kTries = .8f;  // seconds
  const vec3 here = object->Position(), goal = _targetPosition;
  if (std::exchange(aimed_, goal) != goal)
    tried_ = 0;  // the captain runs or turns
  else if (tried_ > kTries || glm::distance(here, goal) < 1)
    return goal;
  std::vector<Passing> others = _getOthers(*this);
  for (Passing& other : others) other.room += Passes().room;
  const vec3 step = WayAmong(others, here, goal, _move->speed, Normalized(course_.Now()));
  if (step != goal) tried_ += Time::delta;
  return step;
}
