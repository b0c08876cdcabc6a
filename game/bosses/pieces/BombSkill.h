// Throws a bomb to where its prey stands.
#pragma once
#include <string>

#include "game/bosses/pieces/BossSkillBase.h"
#include "game/bosses/pieces/Lob.h"

namespace BossNew {

class BombSkill : public BossSkillBase {
 public:
  Ref<SceneObject> m_BombPrefab;  // with a BombBase
  Ref<SceneObject> m_Hand;
  FIELDS(m_BombPrefab, m_Hand)

  void PlaySkill() override;
  void Update() override;

 private:
  void Throw() const;
};

class BombBase : public Component {
 public:
  std::vector<Ref<SceneObject>> m_HideEffects, m_ShowEffects;  // while it flies; where it landed
  std::string m_Sound;                                         // of its bang
  float m_Speed = 20, m_Height = 15;                           // of its arc
  float m_HideTime = 3;                                        // seconds, then it is gone
  FIELDS(m_HideEffects, m_ShowEffects, m_Sound, m_Speed, m_Height, m_HideTime)

  void Init(int64_t damage, float damageRange, vec3 targetPoint);
  void Enabled() override { ShowLanded(false); }
  void Update() override;

 private:
  void ShowLanded(bool on) const;
  void Land();

  Lob m_Lob;
  int64_t m_Damage = 0;
  float m_DamageRange = 0;
  bool m_IsEnd = false;
};

}  // namespace BossNew
