#include "tests/support/ShootingRange.h"

#include "engine/render/Material.h"

REGISTER(TinDummy, CommonMonsterBase)
REGISTER(BossDummy, MonsterBase)
