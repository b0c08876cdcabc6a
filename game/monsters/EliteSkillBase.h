// A skill of an elite. Its numbers are the same for all.
#pragma once
#include "game/monsters/SkillPiece.h"

class EliteMonsterBase;

class EliteSkillBase : public SkillPiece {
 public:
  virtual void Init(EliteMonsterBase* eliteController);
  void PlaySkill() override;  // begins its clip: last in an override

 protected:
  Ref<EliteMonsterBase> m_EliteMonsterBase;
};
