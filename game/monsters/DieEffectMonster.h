// Carries china on its back. When it bursts, the shards fly.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/monsters/CommonMonsterBase.h"

class DieEffectMonster : public CommonMonsterBase {
 public:
  Ref<SceneObject> m_DieEffectPrefab;  // with a DieEffect; set in the template
  FIELDS(m_DieEffectPrefab)

  bool MonsterDie(RoleType _type, bool _no_boom) override;
};
