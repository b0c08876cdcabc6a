// A skill of an elite: when it may begin, and what its clip's blows do.
#pragma once
#include "game/monsters/EliteMonsterBase.h"

struct EliteSkillData {
  int Attack = 10;        // of its blows
  float HP_Pro = 1;       // only with this part of its life left, or less
  float Attack_Dis = 20;  // only when its prey is that near; 0: anywhere
  float Attack_Range = 5, Attack_Width = 2;
  float CD_Time = 15;  // seconds
};

class EliteSkillBase : public Component {
 public:
  // set in the template
  int m_Id = 0;
  EliteState m_SkillState = EliteState::Skill_1;  // each skill of an elite its own
  float m_HitAngle = 60;                          // degrees to either side, for blows that push
  std::vector<Ref<SceneObject>> m_ShowSkillEffects;
  std::vector<float> m_ShowSkillEffectDelayTimes;
  FIELDS(m_Id, m_SkillState, m_HitAngle, m_ShowSkillEffects, m_ShowSkillEffectDelayTimes)

  virtual void Init(EliteMonsterBase* eliteController);
  virtual void PlaySkill();
  void Update() override;
  bool MayBegin() const;

  EliteSkillData data;
  bool m_SkillEnable = true;

 protected:
  Ref<EliteMonsterBase> m_EliteMonsterBase;
  float m_NeedTime = 0;  // seconds, until it may be used again
};
