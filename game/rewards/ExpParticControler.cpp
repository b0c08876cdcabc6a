#include "game/rewards/ExpParticControler.h"

#include "engine/object/World.h"
#include "engine/ui/Motion.h"

REGISTER(ExpParticControler, Component)

void ExpParticControler::Created() {
  _instence = this;
  particUnit->Show(false);
}

AddExpPartic& ExpParticControler::FreeUnit() {
  for (AddExpPartic* unit : particList)
    if (!unit->object->IsOn()) return *unit;
  return *particList.emplace_back(World::Instantiate(particUnit, object)->Get<AddExpPartic>());
}

void ExpParticControler::ShowExpPartic(SceneObject* start, Call then) {
  FreeUnit().ShowThisLayer(start, std::move(then));
}

SceneObject* ExpParticControler::ShowExpParticByPos(SceneObject* start, SceneObject* end,
                                                    Call then) {
  AddExpPartic& unit = FreeUnit();
  unit.Fly(start, end, std::move(then));
  return unit.object;
}

SceneObject* ExpParticControler::ShowExpParticByPosAndScale(SceneObject* start, SceneObject* end,
                                                            Call then, bool bump) {
  return ShowExpParticByPos(start, end, [end = Ref(end), then, bump] {
    if (bump && end) Pulse(end, 1.2f, 0.2f, 0.1f);
    if (then) then();
  });
}
