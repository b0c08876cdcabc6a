#include "game/battle/airdrops/Beside.h"

#include <limits>

#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "game/heroes/SoldierMgr.h"

REGISTER(Beside, Component)

namespace {
constexpr float kAway = 2.6f, kRoom = .8f;  // units
}

// Behind him as the player sees it, or as near to there as the squad leaves room.
void Beside::Created() {
  const SoldierMgr* squad = SoldierMgr::_instance;
  if (!squad) return;
  const Camera* camera = Camera::Main();
  const vec3 flat(1, 0, 1), foot = object->Parent()->Position() * flat;
  const vec3 behind = Normalized((camera ? camera->object->Forward() : kForward) * flat);
  way_ = (FreePlace(foot, behind * kAway, kRoom,
                    squad->StandingBefore(std::numeric_limits<int>::max())) -
          foot) *
         flat;
}

void Beside::LateUpdate() { object->SetPosition(object->Parent()->Position() + way_); }

void Beside::SameFor(SceneObject* next, const SceneObject& before) {
  const Beside* was = before.Below<Beside>(true);
  Beside* is = next ? next->Below<Beside>(true) : nullptr;
  if (!was || !is) return;
  is->way_ = was->way_;
  is->LateUpdate();
}
