// The menu's reward particles: icons that fly from the button that paid out to the counter that
// receives it. A unit is free when it is hidden; there are as many as ever flew at once.
#pragma once
#include <functional>
#include <vector>

#include "game/rewards/AddExpPartic.h"

class ExpParticControler : public Component {
 public:
  static inline Ref<ExpParticControler> _instence;

  Ref<SceneObject> particUnit;  // the template, with an AddExpPartic and a child 0
  FIELDS(particUnit)

  using Call = std::function<void()>;
  void ShowExpPartic(SceneObject* start);  // to the unit's own target
  // Both answer the unit at once and call back when it has arrived.
  SceneObject* ShowExpParticByPos(SceneObject* start, SceneObject* end, Call then = {});
  SceneObject* ShowExpParticByPosAndScale(SceneObject* start, SceneObject* end, Call then,
                                          bool bump);

  void Created() override;

 private:
  std::vector<Ref<AddExpPartic>> particList;
  AddExpPartic* TakeUnit(float scale);
  SceneObject* Fly(SceneObject* start, SceneObject* end, float scale, Call arrived);
};
