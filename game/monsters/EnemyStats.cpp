/*
 * Gathers what the running battle multiplies enemies by and applies it to the life and attack of
 * one table row. Now() copies the settings out of the battle's singletons into a plain
 * BattleStrength, and Scale() works on that copy, looking up only the survival table by itself.
 * The factors stack in a fixed order: play type first, then the tower's layer, then the epic
 * challenge, so an enemy can be strengthened by more than one.
 */
#include "game/monsters/EnemyStats.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/object/Numbers.h"
#include "game/battle/Mode.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/tables/HelperParseString.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/foundation/tables/ReadStrengthData.h"
#include "game/profile/PlayerDataManage.h"

using DataStruct::PlayType;

namespace {

constexpr float kEndlessHp = 1.04f, kEndlessAttack = 1.05f;  // for each level of depth

// Both products go through float, so large values keep about seven exact digits.
void Strengthen(EnemyStats& stats, float hp, float attack) {
  stats.hp = ToInt64(static_cast<float>(stats.hp) * hp);
  stats.attack = ToInt64(static_cast<float>(stats.attack) * attack);
  stats.skillAttackScale *= attack;
}

// Bosses of the last chapters would kill with every blow.
float BossAttackOn(int chapter, int stage) {
  if (chapter < 1011 || chapter > 1014) return 1;
  const bool isHardest = stage == 11311 || stage == 11312 || stage == 11313 || stage == 11331;
  return isHardest ? .6f : .7f;
}

// The higher tiers take levels off: level 75 is depth 75 at difficulty 60, 45 at 90 and 15 at 120.
int EndlessDepth(int difficulty, int level) {
  if (difficulty < 60) return 0;
  if (difficulty < 90) return level;
  return level - (difficulty < 120 ? 30 : 60);
}

}  // namespace

// A singleton that does not exist leaves its defaults, which change nothing in Scale. The type has
// to be read first, because the street and cavern branches depend on it.
BattleStrength BattleStrength::Now() {
  BattleStrength now;
  if (StageDataManage::_instance) now.type = StageDataManage::_instance->_now_play_type;
  if (MonsterManage::_instance) now.level = MonsterManage::_instance->_play_level;
  if (const PlayerDataManage* player = PlayerDataManage::_instance) {
    if (IsStreet(now.type)) {
      const auto& stage = ReadStageStaticData::_instance->GetDataByID(player->_play_stage_id);
      now.stageHp = stage.HP_Multiple;
      now.stageAttack = stage.Attack_Multiple;
      now.bossAttack = BossAttackOn(player->now_chapter_ID, player->_play_stage_id);
    }
    now.isDefense = IsTowerBattle();
  }
  if (now.isDefense) {
    now.layerGrowth =
        static_cast<float>(ReadDefenseRelateData::_instance->defenseBaseProp.RadioLayer);
    now.layer = DefenseStaticHelper::currLayer;
  }
  if (const CavernStageDataManage* cavern = CavernStageDataManage::_instance;
      cavern && now.type == PlayType::CAVERN) {
    const auto& row = cavern->GetNowCavernData();
    now.cavernHp = row.Hp_Multiple;
    now.cavernAttack = row.Attack_Multiple;
    now.isEndless = cavern->_save_data._is_open_endless;
    now.endlessDepth = EndlessDepth(cavern->_save_data._difficulty, cavern->_endless_level);
  }
  return now;
}

EnemyStats Scale(int64_t hp, int64_t attack, BattleStrength battle, EnemyScaling who) {
  // battle is a copy, so the swap stays within this call. With stageHp 3 and stageAttack 2, an
  // elite gets twice the life and three times the attack.
  if (who == EnemyScaling::Elite) {
    std::swap(battle.stageHp, battle.stageAttack);
    std::swap(battle.cavernHp, battle.cavernAttack);
  }
  EnemyStats stats{hp, attack};
  const bool isCavern = battle.type == PlayType::CAVERN;

  if (IsStreet(battle.type)) {
    stats.hp = ToInt64(static_cast<double>(hp) * battle.stageHp);
    stats.attack = ToInt64(static_cast<double>(attack) * battle.stageAttack);
    if (who == EnemyScaling::Boss && battle.bossAttack != 1)
      stats.attack = ToInt64(static_cast<float>(stats.attack) * battle.bossAttack);
    // Taken from the stage alone: the bosses' weakening lowers stats.attack but not their skills.
    stats.skillAttackScale = battle.stageAttack;
  } else if (IsSurvival(battle.type)) {
    const DataStruct::SurvivalStrength& chapter =
        DataStruct::RowByID(ReadStrengthData::_instance->survival, SurvivalChapterOf(battle.type),
                            "Json/SurvivalStrength");
    // Growth compounds by level: Strength 2 and Growth 1.1 make 2.662 at level 3, and Strength
    // alone at level 0.
    const float factor =
        chapter.Strength * std::pow(chapter.Growth, static_cast<float>(battle.level));
    Strengthen(stats, factor, factor);
  }
  if (battle.isDefense && !(isCavern && who == EnemyScaling::SpawnedZombie)) {
    const float factor = std::pow(battle.layerGrowth, static_cast<float>(battle.layer));
    Strengthen(stats, factor, factor);
  }
  if (isCavern) {
    // Without this, a multiple of 0 would leave a spawned zombie with no life or attack. Other
    // callers get the 0 as it is.
    const auto orOne = [&](float multiple) {
      return who == EnemyScaling::SpawnedZombie && multiple == 0 ? 1 : multiple;
    };
    Strengthen(stats, orOne(battle.cavernHp), orOne(battle.cavernAttack));
    const float depth = static_cast<float>(battle.endlessDepth);
    // Ten levels deep, life grows about 1.48 times and attack about 1.63 times.
    if (battle.isEndless)
      Strengthen(stats, std::pow(kEndlessHp, depth), std::pow(kEndlessAttack, depth));
  }
  return stats;
}
