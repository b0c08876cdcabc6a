#include "game/battle/StageDataManage.h"

REGISTER(StageDataManage, Component)
