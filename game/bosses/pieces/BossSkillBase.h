// One skill of a boss, a component beside its BossController. Its numbers are the row of the boss
// skill table whose Type is its m_Id; its blows and moves are in the clip of its m_SkillState.
//
//   void PlaySkill() override {          it was chosen and faces its prey
//     Clip().m_MoveSpeed = m_JumpSpeed;  what the clip's events will read
//     BossSkillBase::PlaySkill();        begins the clip: last
//   }
#pragma once
#include "game/bosses/pieces/BossController.h"
#include "game/monsters/SkillPiece.h"

namespace BossNew {

using BossSkillData = EliteSkillData;

class BossSkillBase : public SkillPiece {
 public:
  virtual void Init(BossController* bossController, int id);
  void PlaySkill() override;

 protected:
  bool IsActive() const;  // its clip runs
  bool IsBossDead() const;
  SkillAnimator& Clip() const;
  SceneObject* Target() const;  // whom the boss hunts, perhaps nobody
  void LookAtTarget() const;
  void HurtAround(vec3 place, float radius) const;

  Ref<BossController> m_BossController;  // none before Init
};

}  // namespace BossNew
