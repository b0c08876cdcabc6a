// The tables the game is delivered with: every row keeps the rules that the game relies on.
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "engine/content/Load.h"
#include "game/foundation/tables/HelperParseString.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/monsters/CommonMonsterBase.h"
#include "tests/support/ContentTables.h"

using namespace DataStruct;
using testing::Contains;
using testing::ElementsAre;

namespace {

constexpr int kChapters = 28, kEasyChapters = 14;

const MosterBaseAttribute* Monster(int id) {
  return ReadMonsterTable::_Instance->AllMonsterDataDic.Find(id);
}

// What the texts of the card end with that introduces it.
std::string CardOf(const MosterBaseAttribute& monster) {
  const auto zombie = LoadTemplate(monster.Template())->Get<CommonMonsterBase>();
  return zombie ? zombie->_card : "";
}

using Tile = std::pair<int, int>;
Tile TileOf(int stage) {
  const List<int>& position = ReadStageStaticData::_instance->GetDataByID(stage)._position;
  return {position[0], position[1]};
}

// The six tiles around one; odd rows stand half a tile aside.
std::set<Tile> Neighbours(Tile tile) {
  const auto [x, y] = tile;
  const int side = y % 2 ? -1 : 1;
  return {{x, y + 1}, {x, y - 1}, {x, y + 2}, {x, y - 2}, {x + side, y + 1}, {x + side, y - 1}};
}

// The tiles that a player gets to who never plays one of the stages.
std::set<Tile> Reached(const ChapterStruct& chapter, int never = 0) {
  std::set<Tile> tiles, open_neighbours, reached;
  for (int stage : chapter._stage_list) {
    const StageStaticStruct& row = ReadStageStaticData::_instance->GetDataByID(stage);
    tiles.insert(TileOf(stage));
    if (stage != never && row.Play_Type < PlayType::SURVIVE_1 && row.Next == 0)
      open_neighbours.insert(TileOf(stage));
  }
  std::vector<Tile> edge = {TileOf(chapter._stage_list[0])};
  while (!edge.empty()) {
    const Tile tile = edge.back();
    edge.pop_back();
    if (!tiles.count(tile) || !reached.insert(tile).second || !open_neighbours.count(tile))
      continue;
    for (Tile next : Neighbours(tile)) edge.push_back(next);
  }
  return reached;
}

// Everybody a battle lists is of the right kind, and no two rows share a model: the game keeps one
// template for each model and writes the row's number on it.
void ExpectCrowd(const std::vector<int>& ids, MonsterType type) {
  std::map<int, int> row_of_model;
  for (int id : ids) {
    if (id == 0) continue;
    const auto* monster = Monster(id);
    ASSERT_TRUE(monster) << id;
    EXPECT_EQ(monster->Type, type) << id;
    const int first = row_of_model.emplace(monster->Key, id).first->second;
    EXPECT_EQ(first, id) << "share model " << monster->Key;
  }
}

template <class Weighted>
std::vector<int> IdsOf(const List<Weighted>& crowd) {
  std::vector<int> ids;
  for (const auto& monster : crowd) {
    EXPECT_GT(monster._weight, 0);
    ids.push_back(monster._monster_id);
  }
  return ids;
}

}  // namespace

TEST_F(ContentTables, EveryHeroClimbsStepByStepToTheEndOfHisTrack) {
  // Saved heroes are cut to these last ranks when their row is missing.
  const std::map<int, int> last_ranks = {{1, 4},  {2, 4},  {5, 4}, {3, 3}, {6, 3},  {7, 3}, {8, 3},
                                         {12, 3}, {13, 3}, {4, 2}, {9, 2}, {11, 2}, {10, 1}};
  const auto& rows = ReadRolesData::_instance->RolesDataList;
  EXPECT_EQ(ReadRolesData::_instance->GetAllTypeRole().size(), size_t{kHeroNumber});
  EXPECT_THAT(ReadRolesData::_instance->GetUserUpRoleByLevel(0),
              ElementsAre(RoleType::Role_MachineGun));
  for (size_t i = 0; i < rows.size(); i++) {
    const RolesStruct& row = rows[i];
    SCOPED_TRACE(row.ID);
    const RolesStruct* next =
        i + 1 < rows.size() && rows[i + 1].Type == row.Type ? &rows[i + 1] : nullptr;
    if (!next) {
      EXPECT_EQ(row.LevelState, Role_UP_Type::MAX_Level);
      const auto last = last_ranks.find(static_cast<int>(row.Type));
      if (last != last_ranks.end()) {
        EXPECT_EQ(row.Rank, last->second);
      }
    } else if (next->Rank == row.Rank) {
      EXPECT_EQ(next->Level, row.Level + 1);
      EXPECT_EQ(row.LevelState, Role_UP_Type::UP_Level);
    } else {
      EXPECT_EQ(std::pair(next->Rank, next->Level), std::pair(row.Rank + 1, 1));
      EXPECT_EQ(row.LevelState, Role_UP_Type::UP_Quality);
    }
    if (next) {
      EXPECT_GT(next->HP, row.HP);
      EXPECT_GT(next->Attack, row.Attack);
    }
    EXPECT_EQ(row.Level == row.Max_Level, row.LevelState != Role_UP_Type::UP_Level);
    EXPECT_LE(row.Max_Level, 50);
    EXPECT_EQ((row.GoldNumber > 0) + (row.DiamondNumber > 0) + (row.TacticalGuide > 0),
              next ? 1 : 0)
        << "the button shows one price";
    const HeroPower* power = ReadStrengthData::_instance->heroes.Find(static_cast<int>(row.Type));
    ASSERT_TRUE(power) << "Json/HeroPower lacks him";
    EXPECT_GE(row.Boom, power->No_Boom);  // below it has no combat power
    EXPECT_GT(row.Attack_Rate, 0);
    EXPECT_LE(row.Weapon_Level, row.Type == RoleType::Role_Magicboy ? 9 : 10);
    std::vector<int> worn = row._common_eq_list.Items();
    worn.push_back(row.Skill_Eq);
    const int first = static_cast<int>(row.Type) * 1000;
    EXPECT_THAT(worn, ElementsAre(first + 1, first + 101, first + 201));
    for (int id : worn) EXPECT_EQ(ReadRoleEqData::_instance->GetDataByID(id).Role_Type, row.Type);
  }
}

TEST_F(ContentTables, EverySkillLevelGainsWhatTheHeroCanUse) {
  for (int type = 1; type <= kHeroNumber; type++) {
    const HeroKind& kind = KindOf(static_cast<RoleType>(type));
    for (int level = 1; level <= 20; level++) {
      SCOPED_TRACE(fmt::format("{}, level {}", kind.name, level));
      const auto row = [&](int level) -> const RoleSkillStruct& {
        return ReadRoleSkillData::_instance->GetDataByType(static_cast<RoleType>(type), level);
      };
      EXPECT_TRUE(std::ranges::any_of(kind.skill, [&](const SkillNumber& number) {
        return row(level).Gained(number) > row(level - 1).Gained(number);
      }));
      for (int column = 0; column <= static_cast<int>(EqSkill_Type::Number); column++) {
        const auto is = static_cast<EqSkill_Type>(column);
        if (is == EqSkill_Type::Shield || kind.FindSkill(is)) continue;
        if (is == EqSkill_Type::Defense && kind.FindSkill(EqSkill_Type::Shield)) continue;
        EXPECT_EQ(row(level).Gained({is}), 0)
            << "his line does not say what column " << column << " counts";
      }
      for (const SkillNumber& number : kind.skill)
        if (number.unit == SkillUnit::Countdown) EXPECT_GT(row(level).Value(number), 1);
    }
  }
  EXPECT_LT(ReadRoleSkillData::_instance->GetDataByType(RoleType::Role_MachineGun, 20).Defense, 50)
      << "nothing could hurt him";
}

TEST_F(ContentTables, TheDeadHaveTheirSkillsLootAndReach) {
  for (int id : {1001, 1022, 1023, 1024, 10001})
    EXPECT_TRUE(Monster(id)) << id << " is asked for by number";
  for (const auto& [id, row] : ReadMonsterTable::_Instance->AllMonsterDataDic) {
    SCOPED_TRACE(id);
    EXPECT_GT(row.HP, 0);
    EXPECT_GT(row.Size, 0);
    EXPECT_GT(row.Attack_Rate, 0);
    for (const MonsterDrop& drop : row._reward_list)
      EXPECT_EQ(ReadItemLibraryData::_instance->GetDataByID(drop._drop_id).Type,
                ItemLibraryType::MonsterDrop);
    if (row.Type != MonsterType::Normal) {
      EXPECT_GE(row.Hit_Range, row.Attack_Range) << "would stop and start for ever";
    }
    if (row.Type == MonsterType::Elite) {
      for (int summoned : row.AllowLoadSkillID) EXPECT_TRUE(Monster(summoned)) << summoned;
    }
    if (row.Type != MonsterType::Boss) continue;
    std::vector<int> kinds;
    bool ready_at_once = false;
    for (int skill : row.AllowLoadSkillID) {
      const auto* found = ReadBossSkillTable::_Instance->AllBossSkillDataDic.Find(skill);
      ASSERT_TRUE(found) << skill;
      kinds.push_back(found->Type);
      ready_at_once |= found->HP_Pro == 1;
    }
    EXPECT_EQ(row._skill_type_list.Items(), kinds) << "both lists are read by one index";
    EXPECT_TRUE(ready_at_once);
  }
}

TEST_F(ContentTables, StagesListWhomTheirWavesCount) {
  for (int id : {1001, 1002, 1003, 1106, 1201, 11311, 11312, 11313, 11314, 11331, 20094})
    EXPECT_TRUE(ReadStageStaticData::_instance->IsHaveByID(id)) << id << " is asked for by number";
  for (const auto& [id, row] : ReadStageStaticData::_instance->StageDataList) {
    SCOPED_TRACE(id);
    EXPECT_GT(row.HP_Multiple, 0);
    EXPECT_GT(row.Attack_Multiple, 0);
    EXPECT_GT(row.Difficulty_Number, 0);
    EXPECT_THAT((std::set{0, 90, 180, 270}), Contains(row.Degrees));
    EXPECT_TRUE(row.Brightness / 10 >= 1 && row.Brightness / 10 <= 3 && row.Brightness % 10 <= 3)
        << row.Brightness << " is no time of day with a weather";
    if (row.BOSS_Point > 0) {
      EXPECT_GT(row._boss_list[0][0], 0) << "no boss stands on the board";
    }

    std::vector<StageTime> waves = row._time_list.Items();
    if (row.Play_Type == PlayType::ESCAPE) {
      EXPECT_EQ(row._normal_point_list.size(), row._time_list.size());
      EXPECT_EQ(row._move_point_list.size(), row._move_time_list.size());
      EXPECT_EQ(row._jump_point_list.size(), row._jump_time_list.size());
      EXPECT_EQ(row._reward_point_list.size(), row._reward_list.size());
      for (const auto* zones : {&row._move_time_list, &row._jump_time_list})
        waves.insert(waves.end(), zones->begin(), zones->end());
    }
    const std::pair<const std::vector<List<int>>*, int StageTime::*> kinds[] = {
        {&row._monster_list, &StageTime::_normal_number},
        {&row._elite_list, &StageTime::_elite_number},
        {&row._boss_list, &StageTime::_boss_number}};
    for (int kind = 0; kind < 3; kind++) {
      const auto& [lists, number] = kinds[kind];
      std::vector<int> everybody;
      for (const List<int>& list : *lists)
        everybody.insert(everybody.end(), list.begin(), list.end());
      ExpectCrowd(everybody, static_cast<MonsterType>(kind + 1));
      for (size_t wave = 0; wave < waves.size(); wave++)
        if (waves[wave].*number > 0) {
          EXPECT_GT((*lists)[std::min(wave, lists->size() - 1)][0], 0) << "wave " << wave + 1;
        }
    }
  }
  // Who is introduced by a card: the door zombie alone on its first stage.
  std::set<int> cards;
  for (const List<int>& list : ReadStageStaticData::_instance->GetDataByID(1201)._monster_list)
    for (int id : list)
      if (const auto& zombie = *Monster(id); zombie.Key == 1024 || !CardOf(zombie).empty())
        cards.insert(zombie.Key);
  EXPECT_THAT(cards, ElementsAre(1024));
}

// By then all kinds have been met; only who comes with whom can be new.
TEST_F(ContentTables, EveryLateChapterHasAStreetLikeNoEarlierOne) {
  std::set<std::pair<PlayType, std::set<int>>> met;
  for (const auto& [chapter, board] : ReadChapterData::_instance->ChapterDataList) {
    int special = 0;
    for (int stage : board._stage_list) {
      const StageStaticStruct& row = ReadStageStaticData::_instance->GetDataByID(stage);
      std::set<int> models;
      for (const auto* lists : {&row._monster_list, &row._elite_list, &row._boss_list})
        for (const List<int>& wave : *lists)
          for (int id : wave)
            if (id > 0) models.insert(Monster(id)->Key);
      const bool isNew = met.emplace(row.Play_Type, models).second;
      if (row.Name.empty()) continue;
      special++;
      EXPECT_TRUE(isNew) << stage << ", " << row.Name;
      EXPECT_FALSE(GetText("StageName", row.Name).starts_with("错误文本")) << row.Name;
    }
    EXPECT_EQ(special, chapter > 1011) << chapter;
  }
}

TEST_F(ContentTables, EveryTileOfEveryBoardCanBeReached) {
  const auto& stages = *ReadStageStaticData::_instance;
  std::set<int> on_a_board;
  int number = 0;
  for (const auto& [id, chapter] : ReadChapterData::_instance->ChapterDataList) {
    SCOPED_TRACE(id);
    EXPECT_EQ(id, 1000 + ++number);
    EXPECT_EQ(chapter.type, number > kEasyChapters);
    EXPECT_EQ(chapter._reward_list.size(), 3u);
    for (const RewardData& reward : chapter._reward_list)
      EXPECT_EQ(reward._type, 1) << "only experience is paid";
    EXPECT_THAT(chapter._stage_list.Items(), Contains(chapter.Pass_Stage));

    std::map<Tile, std::vector<int>> tiles;
    std::vector<PlayType> survival;
    for (int stage : chapter._stage_list) {
      EXPECT_TRUE(on_a_board.insert(stage).second) << stage << " is on two boards";
      const StageStaticStruct& row = stages.GetDataByID(stage);
      tiles[TileOf(stage)].push_back(stage);
      if (row.Play_Type >= PlayType::SURVIVE_1) survival.push_back(row.Play_Type);
    }
    EXPECT_THAT(survival, ElementsAre(static_cast<PlayType>(100 + number)));
    for (const auto& [tile, line] : tiles)  // stages that share a tile follow each other
      for (size_t i = 0; i < line.size(); i++)
        EXPECT_EQ(stages.GetDataByID(line[i]).Next, i + 1 < line.size() ? line[i + 1] : 0)
            << line[i];

    const std::set<Tile> reached = Reached(chapter);
    for (const auto& [tile, line] : tiles)
      EXPECT_TRUE(reached.count(tile)) << "nothing leads to stage " << line[0];
  }
  EXPECT_EQ(number, kChapters);
  EXPECT_EQ(on_a_board.size(), stages.StageDataList.size());
  EXPECT_TRUE(Neighbours(TileOf(1001)).count(TileOf(1002)))
      << "the tutorial goes from one to the other";
}

// 1002 is a lesson, 1003 lets in news and offers, 1106 explains airdrops.
TEST_F(ContentTables, NobodyWalksPastAStageThatOpensSomething) {
  for (const auto& [stage, id] : {std::pair(1002, 1001), {1003, 1001}, {1106, 1002}}) {
    const ChapterStruct& chapter = ReadChapterData::_instance->GetDataByID(id);
    EXPECT_FALSE(Reached(chapter, stage).count(TileOf(chapter.Pass_Stage))) << stage;
  }
}

TEST_F(ContentTables, TheRoadFromTheFirstStreetToTheLastHasNoGap) {
  const auto& stages = *ReadStageStaticData::_instance;
  const auto& chapters = *ReadChapterData::_instance;
  for (int lesson : {1001, 1002}) EXPECT_EQ(stages.GetDataByID(lesson).Choice_Number, 0);
  const auto& firstVictory =
      ReadAchievementData::_instance->GetDataByLevel(AchievementType::Game_Success, 1, 0);
  EXPECT_EQ(firstVictory.Number, 1);
  EXPECT_THAT(firstVictory._reward_list, Contains(testing::Field(&RewardData::_type, 6)))
      << "the second street asks for a second hero";

  std::vector<int> ends;
  StageStaticStruct before;
  for (const auto& [id, chapter] : chapters.ChapterDataList) {
    ends.push_back(chapter.Pass_Stage);
    const StageStaticStruct& last = stages.GetDataByID(chapter.Pass_Stage);
    EXPECT_GT(last.Difficulty_Number, before.Difficulty_Number) << id;
    EXPECT_GE(last.Task_Level, before.Task_Level) << id;
    before = last;
  }
  EXPECT_THAT(ends, ElementsAre(1011, 1112, 1213, 1314, 1415, 1515, 1615, 1715, 1815, 1915, 11015,
                                11115, 11215, 11331, 20006, 20012, 20018, 20024, 20031, 20038,
                                20045, 20052, 20059, 20066, 20073, 20080, 20087, 20094))
      << "whoever has passed the former end would find the next chapter locked";
}

// What screens look up by the numbers of a row.
TEST_F(ContentTables, EveryRowHasItsWords) {
  const auto expect = [](const std::string& group, const std::string& key) {
    EXPECT_FALSE(GetText(group, key).starts_with("错误文本")) << group << " " << key;
  };
  for (const RolesStruct& row : ReadRolesData::_instance->RolesDataList) {
    const int hero = static_cast<int>(row.Type);
    expect("角色名", fmt::format("角色{}名称", hero));
    expect("职业", fmt::format("角色{}职业", hero));
    expect("RoleDescription", fmt::format("RoleDescription{}", hero));
    expect("武器名", fmt::format("{}{}名称", KindOf(row.Type).weapon, row.Weapon_Level));
  }
  for (const auto& [id, row] : ReadRoleEqData::_instance->RoleEqDataList) {
    expect("装备名", fmt::format("装备{}名称", id));
    expect("装备描述", fmt::format("装备{}描述", id));
    expect("技能描述", fmt::format("技能{}描述", id));
  }
  for (const auto& [id, row] : ReadChapterData::_instance->ChapterDataList)
    expect("章节名", fmt::format("章节{}名称", id));
  for (const auto& [id, row] : ReadMonsterTable::_Instance->AllMonsterDataDic) {
    if (row.Type == MonsterType::Boss)
      expect("BossDescription", fmt::format("BossDescription{}", row.Key));
    if (row.Type != MonsterType::Normal) continue;
    for (const char* text : {"ShieldPopTitle", "ShieldPopDes"}) expect("UI", text + CardOf(row));
  }
}

TEST_F(ContentTables, TheOtherModesHaveACrowdForEveryLevel) {
  const auto& epic = *ReadCavernStageData::_instance;
  const auto check =
      [&](const CavernStageStruct& row,
          const CavernStageStruct& first) {  // the first level's crowd serves all five
        SCOPED_TRACE(row.ID);
        EXPECT_GT(row.ID, 0);
        EXPECT_GT(row.Hp_Multiple, 0);
        EXPECT_GT(row.Attack_Multiple, 0);
        EXPECT_FALSE(first._monster_list.empty() || first._elite_list.empty() ||
                     first._boss_list.empty());
        ExpectCrowd(IdsOf(first._monster_list), MonsterType::Normal);
        ExpectCrowd(IdsOf(first._elite_list), MonsterType::Elite);
        ExpectCrowd(IdsOf(first._boss_list), MonsterType::Boss);
      };
  for (int difficulty = 1; difficulty <= 60; difficulty++)
    for (int level = 1; level <= 5; level++)
      check(epic.GetDataByLevel(difficulty, level), epic.GetDataByLevel(difficulty, 1));
  for (const auto& row :
       {epic.GetDataByLevel(2020, 666),
        epic.GetDataByLevelId(ReadDefenseRelateData::_instance->defenseBaseProp.InitDifficulty)})
    check(row, row);

  for (int chapter = 1; chapter <= kChapters; chapter++)
    for (int level = 1; level <= 30; level++) {
      const SurviveStageStruct& row =
          ReadSurviveStageData::_instance->GetDataByLevel(chapter, level);
      SCOPED_TRACE(testing::Message() << "survival " << chapter << ", level " << level);
      EXPECT_FALSE(row._survive_time.empty() || row._monster_list.empty() ||
                   row._elite_list.empty() || row._boss_list.empty());
      if (level != row._min_level) continue;
      ExpectCrowd(IdsOf(row._monster_list), MonsterType::Normal);
      ExpectCrowd(IdsOf(row._elite_list), MonsterType::Elite);
      ExpectCrowd(IdsOf(row._boss_list), MonsterType::Boss);
    }
}

TEST_F(ContentTables, TheLevelTrackNeverBlocks) {
  const auto& table = *ReadUserData::_instance;
  const int last = table.GetDataByLevel(1).MaxLevel;
  EXPECT_EQ(table.UserDataList.size(), static_cast<size_t>(last));
  for (int level = 1; level <= last; level++) {
    SCOPED_TRACE(level);
    const UserStruct& row = table.GetDataByLevel(level);
    EXPECT_GT(row.Exp, 0);
    std::vector<int> thresholds;
    for (const UserRewardData& reward : row._reward_list) {
      thresholds.push_back(reward._exp_pro);
      const auto [type, number] = reward._data;
      EXPECT_TRUE(type >= 1 && type <= 7) << type;
      if (type == 4) {
        EXPECT_TRUE(IsChest(number)) << number;
      }
      if (type == 6) {
        EXPECT_TRUE(IsEquipment(number)) << number;
      }
      if (type == 5) {
        EXPECT_EQ(ReadRolesData::_instance->GetRoleDataByLevel(static_cast<RoleType>(number), 1, 0)
                      .Unlook_Level,
                  level)
            << "the hero tab promises another level";
      }
    }
    ASSERT_FALSE(thresholds.empty());
    EXPECT_EQ(thresholds.back(), 100);
    EXPECT_TRUE(std::adjacent_find(thresholds.begin(), thresholds.end(), std::greater_equal<>()) ==
                thresholds.end());
  }
}

TEST_F(ContentTables, WordsHaveTheFormThatTheirLanguageWantsForANumber) {
  constexpr int kPolish = 27;  // as docs/adding.md adds it
  ReadTextConfig::languages.push_back({"Polski", kPolish, "Pol", {"^1$", "^(.*[^1])?[2-4]$"}});
  const int numbers[] = {0, 1, 2, 4, 5, 11, 12, 14, 21, 22, 25, 101, 111, 112, 122};
  const std::pair<int, std::string> expected[] = {{Language::Russian, "cabbccccabcaccb"},
                                                  {kPolish, "cabbcccccbccccb"},
                                                  {Language::French, "aabbbbbbbbbbbbb"},
                                                  {Language::English, "babbbbbbbbbbbbb"}};
  for (const auto& [language, forms] : expected) {
    ReadTextConfig::_instance->UseLanguage(language);
    std::string chosen;
    for (const int number : numbers)
      chosen += WithPlural(forms.find('c') == forms.npos ? "[a/b]" : "[a/b/c]", number);
    EXPECT_EQ(chosen, forms) << language;
  }
  ReadTextConfig::languages.pop_back();
}
