// Calls small ones to its side: out of its own body in an arc, from a far corner, or from the
// ground beside it. At most six of them live at a time.
#pragma once
#include "game/monsters/EliteSkillBase.h"

class EliteMonsterSub;

class SpawnSkill : public EliteSkillBase {
 public:
  enum class SpawnFunction { BerSpawn, FarSpawn, NearSpawn };

  // set in the template
  std::vector<Ref<SceneObject>> m_SpawnPrefabs;  // with an EliteMonsterSub; one by chance
  Ref<SceneObject> m_BerTrailPrefab;             // behind whoever flies
  SpawnFunction m_SpawnFunction = SpawnFunction::FarSpawn;
  FIELDS(m_SpawnPrefabs, m_BerTrailPrefab, m_SpawnFunction)

  void Init(EliteMonsterBase* eliteController) override;
  void PlaySkill() override;
  void Update() override;
  void Destroyed() override;

  std::vector<Ref<EliteMonsterSub>> m_SubElite;  // that stand on the ground
  std::vector<Ref<EliteMonsterSub>> m_BerElite;  // that fly

 private:
  bool IsFull() const;
  void Spawn();
  EliteMonsterSub* Summon(vec3 place);
  vec3 PlaceBeside() const;
  bool FindPoint(const std::vector<vec3>& points, float nearest, float farthest);
  Routine Fly(Ref<EliteMonsterSub> summon, vec3 from, vec3 to);
  void Land(EliteMonsterSub& summon);

  int _create_monster_id = 10001;
  int m_LastBirthIndex = 0;  // of the point that was used last
};
