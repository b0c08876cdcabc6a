// Hero 11's great shuriken: it flies out, circles him for five seconds wherever he goes, comes back
// and hurts whomever it passes, each time anew. Without him it is gone.
#pragma once
#include "engine/object/Component.h"

class RoleController;

class NinjaDFB : public Component {  // its blade
 public:
  int64_t _skill_attack = 1;
  void TriggerEnter(SceneObject& other) override;
};

class NinjaSkillWeapon : public Component {
 public:
  Ref<SceneObject> _move_obj;  // the blade; set in the template
  FIELDS(_move_obj)

  Ref<RoleController> _Ninja_Obj;
  float _move_range = 10, _move_speed = 50;  // units, units per second
  float _fly_all_time = 5;                   // seconds of circling

  void SetData();
  void Started() override;
  void Update() override;

 private:
  Routine Fly();
};
