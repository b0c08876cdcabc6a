#include "game/heroes/Soldier.h"

#include "engine/object/World.h"
#include "game/heroes/Walls.h"

REGISTER(SoldierMove, PathFollower)
REGISTER(Soldier, Component)

namespace {

// The way from the captain to a slot, turned as little as it takes to be free. Who walked towards a
// slot in a wall would end up standing in his captain.
vec3 ClearOfWalls(vec3 captain, vec3 way) {
  for (const float degrees : {0.f, 35.f, -35.f, 70.f, -70.f, 105.f, -105.f, 140.f, -140.f}) {
    const vec3 turned = AngleAxis(degrees, kUp) * way;
    if (!WayToWall(captain, turned, glm::length(way))) return turned;
  }
  return way;
}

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

void Soldier::Update() {
  if (_isCaptain || !_getCaptainPosition) return;
  const vec3 captain = _getCaptainPosition();
  _targetPosition = captain + ClearOfWalls(captain, GetAngleAxis() * _offset * _space);
  _move->target->SetPosition(_targetPosition);
}
