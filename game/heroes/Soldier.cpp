#include "game/heroes/Soldier.h"

#include "engine/object/World.h"
#include "game/heroes/Walls.h"

REGISTER(SoldierMove, PathFollower)
REGISTER(Soldier, Component)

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

void Soldier::Update() {
  if (_isCaptain || !_getCaptainPosition) return;
  const vec3 captain = _getCaptainPosition();
  // Who walked towards a slot in a wall would end up standing in his captain.
  _targetPosition = captain + ClearOfWalls(captain, GetAngleAxis() * _offset * _space);
  _move->target->SetPosition(_targetPosition);
}
