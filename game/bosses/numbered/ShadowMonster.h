// A shadow of the vampire: drains for its master, and vanishes with it.
#pragma once
#include "game/bosses/numbered/No10Skills.h"

class ShadowMonster : public BossMonster {
 public:
  // set in the template. It has many times its master's life, but is made of smoke: each hit takes
  // so many times the damage.
  int frailty = 1;
  FIELDS(frailty)

  Ref<No10Skill_3> no10_3;           // who called it
  Ref<BossMonster> MainBodymonster;  // its master

  void DetectionTarget() override;
  void UpdateHp(int64_t Value) override;
  void Started() override;
  void PhysicsStep() override;

 protected:
  float StrikesAt() const override { return baseAttribute.Attack_Range; }

 private:
  void Vanish(float seconds);
};

// What it drains flies to its master.
class ShadowSkill : public No10Skill_1 {
 public:
  Ref<SceneObject> zhutijiaxue_fly, zhutijiaxue;  // the blood on its way; what it does there
  FIELDS(zhutijiaxue_fly, zhutijiaxue)

  float TempSuckBloodNumber = 0;

 protected:
  void Drain(SceneObject& prey) override;
  void Swallow() override;
};
