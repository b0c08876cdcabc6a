// A hero's place in the squad: its number, and the slot beside the captain that it walks to.
#pragma once
#include <functional>
#include <optional>

#include "engine/animation/Gait.h"
#include "engine/navigation/Agent.h"
#include "game/heroes/Formation.h"

class SoldierMove : public PathFollower {};  // walks the unit to its slot

class Soldier : public Component {
 public:
  // Who asks the squad; set when the unit is made
  std::function<int()> _getSoldierCount;
  std::function<vec3()> _getCaptainTarget, _getCaptainPosition, _getCaptainDir;
  std::function<std::vector<Standing>(int)> _getStandingBefore;    // those with a lower index
  std::function<std::vector<Passing>(const Soldier&)> _getOthers;  // of the squad

  FormationType _formationType = FormationType::Will;
  int _index = 0;  // 0 is the captain; heroes that wait on the map count among themselves
  bool _isCaptain = false;
  Ref<SoldierMove> _move;
  vec3 _targetPosition{0};  // its slot in the world; the nearest free place when that is taken
  vec3 _offset{0};          // in steps, see Formation
  float _space = 2;         // units a step
  FIELDS(_space)

  void Init(int index);  // gives the unit a container of its own, which is what one destroys
  SceneObject* Container() const { return object->Parent(); }

  void HandleOnFormationChange(FormationType type);
  void HandleOnTargetPositionChange() { UpdatePosition(); }
  void UpdatePosition();
  void StayHere();  // until the captain walks on
  quat GetAngleAxis() const;
  Standing Stands() const;  // or will, when it has reached its slot
  Passing Passes() const;

  void Update() override;

 private:
  vec3 NextStep();

  std::optional<vec3> captainStands_;  // as long as he stays
  Course course_;
  vec3 aimed_{0};    // his slot a frame ago
  float tried_ = 0;  // seconds that he has gone round others since then
};
