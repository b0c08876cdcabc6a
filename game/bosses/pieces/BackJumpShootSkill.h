// Jumps back from whoever came too near, and shoots at him.
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

class BackJumpShootSkill : public BossSkillBase {
 public:
  Ref<SceneObject> m_JumpEffect;  // where it stood
  float m_JumpSpeed = 10;
  Ref<SceneObject> m_BulletPrefab;  // with a BulletBase that needs no skill data
  FIELDS(m_JumpEffect, m_JumpSpeed, m_BulletPrefab)

  void PlaySkill() override;
  void Announce() override;
  void Update() override;

 private:
  void Shoot() const;
};

}  // namespace BossNew
