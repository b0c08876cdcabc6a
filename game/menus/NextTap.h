// Between the lessons, until the second chapter has begun: when a newcomer hesitates, the hand
// shows what he could tap next. It locks nothing and darkens nothing. Its advice, in this order: a
// full squad, rewards that wait, levels for the heroes, the next street.
#pragma once
#include "engine/object/Component.h"

class NextTap : public Component {
 public:
  // set in the scene file
  Ref<SceneObject> closeHeroPage;
  FIELDS(closeHeroPage)

  void Update() override;

 private:
  SceneObject* Advice();
  bool IsBusyElsewhere() const;

  bool hasLedToHeroes_ = false;
  Ref<SceneObject> advice_;
  double since_ = 0;  // it is the advice, in the game's seconds
};
