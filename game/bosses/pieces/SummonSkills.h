// Skills that bring others into the fight.
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

// Ten zombies of this battle, out of the ground around the boss. Not into a full street.
class SpawnZombieSkill : public BossSkillBase {
 public:
  Ref<SceneObject> m_SpawnZombieEffectPrefab;  // on each of them
  FIELDS(m_SpawnZombieEffectPrefab)

  void PlaySkill() override;

 private:
  void Spawn() const;
};

// A pack that guards the boss, once in its life.
class SummonWolfSkill : public BossSkillBase {
 public:
  enum class SummonPositionType { Self, FollowTarget };

  SummonPositionType m_SummonPositionType{};  // where they appear
  int m_SummonCount = 2;
  int m_SummonId = 1022;          // their row of the monster table
  Ref<SceneObject> m_WolfPrefab;  // with a WolfMonsterController
  FIELDS(m_SummonPositionType, m_SummonCount, m_SummonId, m_WolfPrefab)

  void PlaySkill() override;
  void Update() override;

 private:
  void Summon();

  bool m_IsUsed = false;
};

// Small ones that run at the heroes and burst.
class SummonScorpionSkill : public BossSkillBase {
 public:
  int m_Count = 9;                    // three times as many as come
  Ref<SceneObject> m_ScorpionPrefab;  // with a ScorpionMonsterController
  FIELDS(m_Count, m_ScorpionPrefab)

  void PlaySkill() override;

 private:
  void Summon() const;
};

}  // namespace BossNew
