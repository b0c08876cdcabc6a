/*
 * Carries a boss along a curve: Leap begins the flight, Update moves it on, and Land hurts those
 * around it when the flight ends.
 */
#include "game/bosses/numbered/LeapSkill.h"

REGISTER(LeapSkill, SkillBase)

float LeapSkill::Leap(vec3 to, int high, int points) {
  jump_.Begin(object->Position(), to, kUp * static_cast<float>(high), points, points - 1);
  return jump_.Seconds();
}

void LeapSkill::Update() {
  if (jump_.Fly(*object)) Land();
}

void LeapSkill::Land() { HitAll(Around(skillData.Attack_Range), skillData.Attack); }

void LeapSkill::BreakOff() {
  jump_.Drop(*object);
  SkillBase::BreakOff();
}
