// A boss jumps to a place and comes down on whoever is still there.
#pragma once
#include "game/bosses/numbered/SkillBase.h"
#include "game/bosses/numbered/Spots.h"

class LeapSkill : public SkillBase {
 public:
  using SkillBase::SkillBase;
  void BreakOff() override;
  void Update() override;

 protected:
  float Leap(vec3 to, int high, int points);  // seconds; high: the curve's control point
  virtual void Land();                        // hurts all around it
  Circle Landing(vec3 place) const { return {place, skillData.Attack_Range}; }

 private:
  ArcFlight jump_;
};
