// Spits at the heroes before it. Whoever is hit hangs on a line and bleeds for the boss, until he
// dies, gets far enough away or it has had enough. The clip runs in a loop while "IsSkill" is set.
#pragma once
#include "game/bosses/pieces/BulletBase.h"

class RoleController;

namespace BossNew {

class SuckBloodSkill : public BossSkillBase {
 public:
  Ref<SceneObject> m_BulletPrefab;     // with a SuckBloodBullet
  int m_MaxCount = 1;                  // bullets a shot
  Ref<SceneObject> m_SuckBloodEffect;  // the line, an FXLine
  float m_MaxDistance = 15;            // it tears beyond that
  float m_SuckBloodOffset = 1;         // the boss gains this part of what a tick takes
  float m_SuckBloodDeltaTime = .2f;    // seconds from tick to tick
  Ref<SceneObject> m_ShootPosition;    // where the lines begin
  Ref<SceneObject> m_Freedom;  // a ring, one unit wide, that grows to there: who leaves it is free
  Ref<SceneObject> m_TornEffect;  // ... and sees it
  FIELDS(m_BulletPrefab, m_MaxCount, m_SuckBloodEffect, m_MaxDistance, m_SuckBloodOffset,
         m_SuckBloodDeltaTime, m_ShootPosition, m_Freedom, m_TornEffect)

  void PlaySkill() override;
  void Announce() override;
  void Update() override;
  void Destroyed() override;
  void StartSuck(SceneObject& target);  // a bullet has reached him

 private:
  struct Tie {
    Ref<RoleController> hero;
    Ref<SceneObject> line;  // none while the bullet flies
    float time = 0;         // since the last tick
  };
  Box Reach() const;
  void Shoot();
  void Fire(SceneObject* target) const;
  void Suck();
  bool Holds(const Tie& tie) const;
  float Tension(const Tie& tie) const;  // 1: it tears
  void Tear(size_t i);

  std::vector<Tie> m_Ties;
  double m_DrinksUntil = 0;  // game time
};

// Follows its hero; without one it flies ten units ahead.
class SuckBloodBullet : public BulletBase {
 public:
  float m_UpOffset = 1.5f;  // above his feet
  FIELDS(m_UpOffset)

  void Init() override;
  void Update() override;

 private:
  vec3 m_TargetPoint{0};
};

}  // namespace BossNew
