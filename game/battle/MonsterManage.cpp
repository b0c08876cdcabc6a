#include "game/battle/MonsterManage.h"

REGISTER(MonsterManage, Component)
