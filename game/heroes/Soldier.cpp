#include "game/heroes/Soldier.h"

#include "engine/object/World.h"

REGISTER(SoldierMove, PathFollower)
REGISTER(Soldier, Component)

namespace {
constexpr float kRoom = 1.5f;    // a hero's, from the middle: seen from above, nobody hides another
constexpr float kPasses = .75f;  // of both one's room, from where the captain is about to be
constexpr float kAhead = 1;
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

// Only how far the captain looks away from +x counts, not to which side.
quat Soldier::GetAngleAxis() const { return AngleAxis(-Angle(_getCaptainDir(), kRight), kUp); }

Standing Soldier::Stands() const {
  return {_isCaptain ? object->Position() : _targetPosition, kRoom * object->Scale().x};
}

void Soldier::Update() {
  if (_isCaptain || !_getCaptainPosition) return;
  const float room = Stands().room;
  _targetPosition = FreePlace(_getCaptainPosition(), GetAngleAxis() * _offset * _space, room,
                              _getStandingBefore(_index));
  const Standing captain{_getCaptainPosition() + _getCaptainDir() * kAhead,
                         kPasses * (kRoom + room)};
  _move->target->SetPosition(NextStep(WayRound(captain, object->Position(), _targetPosition)));
}

// Between walls there may be no way round: then he gives it up and goes straight on.
vec3 Soldier::NextStep(vec3 round) {
  constexpr float kTries = .7f, kGoesOn = 1.5f;  // seconds
  const bool isThere = glm::distance(object->Position(), _targetPosition) < 1;
  if (isThere || triedRound_ > kTries + kGoesOn) triedRound_ = 0;
  if (round != _targetPosition || triedRound_ > kTries) triedRound_ += Time::delta;
  return triedRound_ > kTries ? _targetPosition : round;
}
