#include "game/battle/tower/DefenseTowerManager.h"

#include <algorithm>

#include "engine/object/Numbers.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/sound/EffectSoundManager.h"

REGISTER(DefenseTowerManager, Component)

namespace {
constexpr float kShare = .02f;  // of what is left, that a negative hit takes
constexpr double kMostLife = 9.223372036854776e18;
}  // namespace

void DefenseTowerManager::HitPlayer(int64_t hp, bool is_play_sound) {
  if (isDeath || (StageDataManage::_instance && StageDataManage::_instance->_is_game_over)) return;
  currHpMax = std::min(currHpMax, kMostLife);
  currHp = std::min(currHp, kMostLife);
  const int64_t most = ToInt64(currHpMax * DefenseStaticHelper::TowerHurtThreshold);
  currHp -= static_cast<double>(hp >= 0 ? std::min(hp, most) : ToInt64(currHp * kShare));
  if (is_play_sound) EffectSoundManager::PlaySingleMusic(EffectSoundType::玩家受击);
}
