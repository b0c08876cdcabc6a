// Shoots at its prey. What the shot does is the business of its bullet.
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

class ShootSkill : public BossSkillBase {
 public:
  enum class ControlType { 无, 子弹宽度, 子弹爆炸范围 };  // nothing, width, reach of its blast

  Ref<SceneObject> m_BulletPrefab;
  ControlType m_ControlWidthAtTable{};  // what Attack_Width of its row is
  bool m_IsTrailDamage = false;         // its row also tells the ground that burns below the bullet
  FIELDS(m_BulletPrefab, m_ControlWidthAtTable, m_IsTrailDamage)

  void PlaySkill() override;
  void Update() override;

 private:
  void Shoot() const;
};

}  // namespace BossNew
