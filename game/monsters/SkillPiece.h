// A skill of an elite or a boss: when it may begin, and what the blows of its clip do. Derive from
// EliteSkillBase or BossSkillBase.
#pragma once
#include "game/monsters/SkilledMonster.h"

struct EliteSkillData {
  int ID = 0;
  int64_t Attack = 10;    // of its blows
  float HP_Pro = 1;       // only with this part of its life left, or less
  float Attack_Dis = 20;  // only when its prey is that near; 0: anywhere
  float Attack_Range = 5, Attack_Width = 2;
  float CD_Time = 15, Duration = 5;  // seconds
  int Type = 5;
};

class SkillPiece : public Component {
 public:
  // set in the template
  int m_Id = 0;
  EliteState m_SkillState = EliteState::Skill_1;     // each skill of an owner its own
  float m_HitAngle = 60;                             // of its blows, degrees to either side
  std::vector<Ref<SkillEffectBase>> m_SkillEffects;  // played when its clip begins,
  std::vector<float> m_SkillEffectDelayTimes;        // after so many seconds
  std::vector<Ref<SceneObject>> m_ShowSkillEffects;  // shown anew
  std::vector<float> m_ShowSkillEffectDelayTimes;
  FIELDS(m_Id, m_SkillState, m_HitAngle, Optional(m_SkillEffects), m_SkillEffectDelayTimes,
         Optional(m_ShowSkillEffects), m_ShowSkillEffectDelayTimes)

  // Its owner faces the prey and the cool-down runs. Prepare what the clip needs, then begin it.
  virtual void PlaySkill() = 0;
  // Its clip has begun. The blows of that are announced; show here where anything else will land.
  virtual void Announce() {}
  void Update() override { CoolDown(); }

  EliteSkillData data;
  bool m_SkillEnable = true;
  float m_NeedTime = 0;  // seconds, until it may be used again

 protected:
  void CoolDown();
};
