// What bosses fire. Whoever fires it fills its fields, then calls Init; how it flies and whom it
// hits is the business of those who derive.
#pragma once
#include <optional>
#include <string>

#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

class BulletBase : public Component {
 public:
  // set in the template
  float m_BulletWidth = 1, m_Speed = 0;  // units, units a second
  Ref<SceneObject> m_HitEffect;
  FIELDS(m_BulletWidth, m_Speed, m_HitEffect)
  OPERATIONS(PlayAudio)

  // One of the pool, at the hand of the boss. Fill it, then Init.
  static BulletBase& Take(const SceneObject& source, BossController& boss);
  virtual void Init();  // looks where it will fly, level
  void PlayAudio(std::string est);
  void Enabled() override { m_Distance = 0; }

  std::optional<BossSkillData> m_SkillData;  // none: a plain attack
  Ref<SceneObject> m_Target;
  vec3 m_Forward{0};  // without a target
  int64_t m_Damage = 0;
  float m_MaxDistance = 0;
  Ref<BossController> m_BossController;

 protected:
  float m_Distance = 0;  // flown so far
};

}  // namespace BossNew
