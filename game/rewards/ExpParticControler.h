// The menu's stars of experience, which fly from the button that paid out to the counter that
// receives it. A unit is free when it is hidden; there are as many as ever flew at once.
#pragma once
#include <vector>

#include "game/rewards/AddExpPartic.h"

class ExpParticControler : public Component {
 public:
  static inline Ref<ExpParticControler> _instence;

  Ref<SceneObject> particUnit;  // the template, with an AddExpPartic
  FIELDS(particUnit)

  using Call = AddExpPartic::Call;
  void ShowExpPartic(SceneObject* start, Call then = {});  // to the player's level
  // To anywhere else. Both answer what flies; the end may swell when it arrives.
  SceneObject* ShowExpParticByPos(SceneObject* start, SceneObject* end, Call then = {});
  SceneObject* ShowExpParticByPosAndScale(SceneObject* start, SceneObject* end, Call then,
                                          bool bump);

  void Created() override;

 private:
  std::vector<Ref<AddExpPartic>> particList;
  AddExpPartic& FreeUnit();
};
