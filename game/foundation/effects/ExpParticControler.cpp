#include "game/foundation/effects/ExpParticControler.h"

#include "engine/object/World.h"
#include "engine/time/Tween.h"

REGISTER(ExpParticControler, Component)

namespace {
constexpr float kFlight = 1;    // seconds
constexpr float kBigScale = 5;  // over popups
}  // namespace

void ExpParticControler::Created() {
  _instence = this;
  particUnit->Show(false);
}

AddExpPartic* ExpParticControler::TakeUnit(float scale) {
  AddExpPartic* unit = nullptr;
  for (AddExpPartic* known : particList)
    if (!unit && !known->object->IsOn()) unit = known;
  if (!unit) {
    SceneObject* made = World::Instantiate(particUnit, object);
    made->SetLocalPosition(vec3(0));
    unit = made->Get<AddExpPartic>();
    particList.push_back(unit);
  }
  unit->object->SetScale(scale);
  unit->object->Show(true);
  return unit;
}

void ExpParticControler::ShowExpPartic(SceneObject* start) { TakeUnit(1)->ShowThisLayer(start); }

SceneObject* ExpParticControler::Fly(SceneObject* start, SceneObject* end, float scale,
                                     Call arrived) {
  SceneObject* unit = TakeUnit(scale)->object;
  unit->SetPosition(start->Position());
  MoveWorldTo(unit, end->Position(), kFlight).Then(unit, [unit, arrived] {
    unit->Show(false);
    arrived();
  });
  return unit;
}

SceneObject* ExpParticControler::ShowExpParticByPos(SceneObject* start, SceneObject* end,
                                                    Call then) {
  return Fly(start, end, 1, [then] {
    if (then) then();
  });
}

SceneObject* ExpParticControler::ShowExpParticByPosAndScale(SceneObject* start, SceneObject* end,
                                                            Call then, bool bump) {
  return Fly(start, end, kBigScale, [end = Ref(end), then, bump] {
    if (bump && end) ScaleTo(end, 1.2f, 0.2f).Then(end, [end] { ScaleTo(end, 1, 0.1f); });
    if (then) then();
  });
}
