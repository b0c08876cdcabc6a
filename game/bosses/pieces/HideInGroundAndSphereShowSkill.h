// Dives into the ground, follows its prey there, circles closer and closer and breaks out below
// it. Nobody can aim at it meanwhile. Its clip is Skill_3: the dive, then "Skill_3_A" in a loop
// until the trigger "LeaveGround".
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

class HideInGroundAndSphereShowSkill : public BossSkillBase {
 public:
  Ref<SceneObject> m_InGroundEffect, m_OutGroundEffect;  // while it is below; where it comes out
  float m_MoveSpeed = 10;
  float m_RadiusSpeed = 1, m_MaxRadius = 3;  // of its circles
  FIELDS(m_InGroundEffect, m_OutGroundEffect, m_MoveSpeed, m_RadiusSpeed, m_MaxRadius)

  void PlaySkill() override;
  void Update() override;

 private:
  void Follow();
  Routine Surface(vec3 centre);
  void ShowBody(bool on) const;

  bool m_IsMove = false;  // it has not begun to come out
};

}  // namespace BossNew
