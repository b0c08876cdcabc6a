// How tables are read, looked up and refused.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/content/Blueprint.h"
#include "engine/object/World.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "game/foundation/tables/HelperParseString.h"
#include "game/foundation/tables/ReadAirdropData.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/selfplay/ScopedTables.h"
#include "tests/support/ExpectError.h"

using namespace DataStruct;

namespace {

// Gives each test an empty content folder of its own, which holds just the tables the test writes.
// The destructor resets the World first, so the loaders are gone before the usual folder is set
// again and this one is deleted.
class Tables : public testing::Test {
 protected:
  Tables() : usual_(ContentFolder()), folder_(PrivateFolder() / "tables") {
    std::filesystem::create_directories(folder_ / "Json");
    std::filesystem::create_directories(folder_ / "Xml");
    UseContentFolder(folder_);
  }
  ~Tables() override {
    World::Reset();
    UseContentFolder(usual_);
    std::filesystem::remove_all(folder_);
  }
  void Write(const std::string& file, const std::string& text) { WriteFile(folder_ / file, text); }

  // Writes the rows as the one array of a table file, under the table's own name, adds the loader
  // to a new object and lets a frame pass. The loader belongs to the World, so the reference holds
  // until the reset in the destructor.
  template <class Loader>
  Loader& Read(const std::string& table, const std::string& rows) {
    Write("Json/" + table + ".json", "{\"" + table + "\": [" + rows + "]}");
    auto& loader = *World::New("LoadJsonData")->Add<Loader>();
    World::Step();
    return loader;
  }

 private:
  std::string usual_;
  std::filesystem::path folder_;
};

// Turns a list into one text such as "(1,100)(2,5)", so a single comparison checks the number of
// items, their order and both values.
template <class Item>
std::string TextOfItems(const List<Item>& items, int Item::*one, int Item::*two) {
  std::string text;
  for (const Item& item : items)
    text += "(" + std::to_string(item.*one) + "," + std::to_string(item.*two) + ")";
  return text;
}

}  // namespace

TEST(Cells, ItemsOfAnotherSizeAreSkippedZeroedOrRefused) {
  const auto read = [](const char* cell, Misfit misfit) {
    return TextOfItems(Items<TwoIntValueClass, 2>(std::string(cell), misfit),
                       &TwoIntValueClass::oneValue, &TwoIntValueClass::twoValue);
  };
  // "7" has one part where two are needed. Skip drops the item and Zero puts (0,0) in its place.
  // Longer forgives parts too many, so "1|2|3" gives (1,2), but throws when one is missing. A part
  // that is no number throws even with Skip.
  EXPECT_EQ(read("1|100;2|5;7", Misfit::Skip), "(1,100)(2,5)");
  EXPECT_EQ(read("1|100; +2 | -5 ;7|8|9", Misfit::Zero), "(1,100)(2,-5)(0,0)");
  EXPECT_EQ(read("1|2|3", Misfit::Longer), "(1,2)");
  EXPECT_EQ(read("", Misfit::Skip), "");
  EXPECT_EQ(read("", Misfit::Zero), "(0,0)");
  EXPECT_THROW(read("1", Misfit::Longer), CellError);
  EXPECT_THROW(read("1|x", Misfit::Skip), CellError);
  EXPECT_EQ(NumbersButZero(std::string("3|0|5")).Items(), (std::vector<int>{3, 5}));
  // Refused are an empty cell, an empty part, a fraction, a number beyond int and a double sign.
  for (const char* bad : {"", "1|", "1.5", "99999999999", "+-1"})
    EXPECT_THROW(Numbers(std::string(bad), '|'), CellError) << bad;
}

TEST_F(Tables, ABadRowEndsItsTableAndNamesItsPlace) {
  // Each case reads this good row, then its bad row, then another good one. A count of 1 shows
  // that the rows before the bad one are kept and those after it are not read.
  const std::string good = R"({"ID": 1, "Type": 1, "Open_Type": 1, "Number": "5|9", "Weight": 3},)";
  const struct {
    const char* row;
    const char* line;
  } cases[] = {
      {R"({"ID": 2, "Number": "5|x"})", "row 2, Number: \"x\" in \"5|x\" is no whole number"},
      {R"({"ID": 2, "Weight": 1})", "row 2, Number: is missing"},
      {R"({"ID": 1, "Number": "1"})", "row 2, ID: 1 occurs twice"},
      {R"({"ID": 2, "Number": "1", "Weight": null})", "row 2, Weight: expected a number"},
      {R"({"ID": 2, "Number": "1", "Weight": "many"})", "row 2, Weight: expected a whole number"}};
  for (const auto& c : cases) {
    LogRecorder log;
    const auto& table =
        Read<ReadAirdropData>("AirdropData", good + c.row + R"(,{"ID": 3, "Number": "1"})");
    EXPECT_EQ(table.AirdropDataList.Count(), 1) << c.row;
    ExpectError(c.line, 1);
    EXPECT_EQ(log.Count("", LogLevel::Error), 1);
  }
}

TEST_F(Tables, AMissingRowReadsAsZerosAndIsLogged) {
  auto& monsters = Read<ReadMonsterTable>(
      "monster", R"({"ID": 1001, "HP": 60, "Reward": "", "Skill_Type": "0", "Skill_ID": "3|0|5"})");
  // The unknown 57 is logged and gets the row of monster 1001, whose HP is 60; it does not read as
  // zeros here.
  EXPECT_EQ(monsters.GetDataByID(57).HP, 60);
  ExpectError("怪物ID错误57", 1);
  // The 0 in "3|0|5" is left out, so two skills remain.
  EXPECT_EQ(monsters.GetDataByID(1001).AllowLoadSkillID.Count(), 2);

  auto& heroes = Read<ReadRolesData>("role", R"(
      {"ID": 1, "Type": 3, "Rank": 0, "Level": 1, "PieceNumber": 5, "Common_Eq": "3001"},
      {"ID": 2, "Type": 3, "Rank": 0, "Level": 2, "PieceNumber": 10, "Common_Eq": "3001"},
      {"ID": 3, "Type": 3, "Rank": 1, "Level": 1, "PieceNumber": 40, "Common_Eq": "3001", "Unlook_Level": null})");
  EXPECT_EQ(heroes.GetRoleDataByLevel(RoleType::Role_Sniper, 0, 0).ID, 1);
  // Unlike a monster, a hero that is not in the table has no substitute: all that comes back is a
  // row with ID 0.
  EXPECT_EQ(heroes.GetRoleDataByLevel(RoleType::Role_Sniper, 5, 2).ID, 0);
  ExpectError("错误角色数据:Role_Sniper-5-2", 1);
  // Adds the pieces of the row asked for and of those after it: 10 + 40 is 50, without the 5 of
  // the first row. For the last row only its own 40 remains.
  EXPECT_EQ(heroes.GetNeedFragmentByMax(RoleType::Role_Sniper, 2, 0), 50);
  EXPECT_EQ(heroes.GetNeedFragmentByMax(RoleType::Role_Sniper, 1, 1), 40);
}

TEST_F(Tables, WithoutThePlainZombieEveryStrangerIsZerosAndItIsToldOnce) {
  ExpectError("怪物ID错误", 2);
  const auto& monsters = Read<ReadMonsterTable>("monster", "");
  // Here row 1001, the substitute for unknown monsters, is missing too, so zeros are all that is
  // left. Both lookups log their own ID, but the missing 1001 is reported once.
  for (int id : {57, 58}) EXPECT_EQ(monsters.GetDataByID(id).HP, 0);
  ExpectError("1001", 1);

  const ChapterStruct& chapter = Read<ReadChapterData>("ChapterData", "").GetDataByID(1044);
  EXPECT_TRUE(chapter.ID == 0 && chapter._stage_list.empty());
  ExpectError("1044", 1);
}

TEST_F(Tables, AnEmptyTableOfTheTowerDoesNotKeepTheNextFromLoading) {
  // The loader reads these three tables besides NumberOfDrop. They exist but have no rows, and
  // that must not end the loading.
  for (const std::string table : {"DefenseBaseProp", "DefenseStrengthData", "MilitaryRankData"})
    Write("Json/" + table + ".json", "{\"" + table + "\": []}");
  const auto& tower = Read<ReadDefenseRelateData>(
      "NumberOfDrop",
      R"({"DropType": 4, "Roleid": "1;5", "DropGrade": "1|2", "IncreaseTime": "3|4"})");
  EXPECT_EQ(tower.numberOfDropClass.NumberOfDrop.at(0).listTotalScoreAndTimes[0].twoValue, 4);
}

TEST_F(Tables, SurvivalLevelsFindTheRangeThatHoldsThem) {
  const std::string rest =
      R"("Time": "5|1", "Monster_Type": "1|1", "Elite_Type": "", "BOSS_Type": ""})";
  const auto& table = Read<ReadSurviveStageData>(
      "SurviveStageData", R"({"ID": 1, "Chapter": 1, "Level": "1|10", )" + rest +
                              R"(,{"ID": 2, "Chapter": 1, "Level": "11|20", )" + rest);
  // Both ends belong to a range: 10 is still in the first and 11 opens the second. No range holds
  // 21, so the answer is a row with ID 0.
  const int ids[] = {table.GetDataByLevel(1, 10).ID, table.GetDataByLevel(1, 11).ID,
                     table.GetDataByLevel(1, 21).ID};
  EXPECT_THAT(ids, testing::ElementsAre(1, 2, 0));
}

TEST_F(Tables, CardsStrengthenTheTowersMachinesForOneRunOnly) {
  auto& table = Read<ReadAirdropData>(
      "AirdropData", R"({"ID": 7, "Type": 1, "Open_Type": 8, "Number": "100|10|20", "Weight": 5})");
  DefenseStrengthData card;
  card.ValueAttack = .1;
  card.TimeContinue = 1.5;
  // The attack grows by a tenth of its present value, 100 to 110 to 121. The time gets 1.5 and is
  // rounded after each card, 10 to 12 to 14; adding both cards at once would give 13. The
  // Fire_Bomb card must not touch this row.
  table.StregthAirDrop(AirdropType::Battery, card);
  table.StregthAirDrop(AirdropType::Battery, card);
  table.StregthAirDrop(AirdropType::Fire_Bomb, card);
  EXPECT_EQ(table.GetDataAfterStrengthById(7)._number_list.Items(),
            (std::vector<int>{121, 14, 20}));  // 11.5 is 12, 13.5 is 14
  // Cards change a separate copy, so the table's own row still has its first numbers, and
  // RestoreDefense can go back to them.
  EXPECT_EQ(table.GetDataByID(7)._number_list.Items(), (std::vector<int>{100, 10, 20}));
  table.RestoreDefense();
  EXPECT_EQ(table.GetDataAfterStrengthById(7)._number_list[0], 100);
}

TEST_F(Tables, CratesComeByWeight) {
  const auto& table = Read<ReadAirdropData>("AirdropData", R"(
      {"ID": 1, "Type": 2, "Open_Type": 1, "Number": "1", "Weight": 10},
      {"ID": 2, "Type": 2, "Open_Type": 2, "Number": "1", "Weight": 30},
      {"ID": 3, "Type": 2, "Open_Type": 2, "Number": "1", "Weight": 0})");
  Chance::Seed(3);
  int count[4] = {};
  for (int i = 0; i < 4000; i++) count[table.GetAirDropIDByType(AirdropScenes::Survival)]++;
  // The weights add up to 40 and the first crate wins 11 of 40 numbers instead of 10: 4000 * 11 /
  // 40 is 1100.
  EXPECT_NEAR(count[1], 1100, 100);  // the first also wins the number that equals its weight
  EXPECT_EQ(count[3], 0);
  // No row belongs to this scene, so the fixed ID 1001 comes back.
  EXPECT_EQ(table.GetAirDropIDByType(AirdropScenes::Cavern), 1001);
}

TEST_F(Tables, AGiftThatListsAKindTwiceEndsTheContents) {
  const auto& table = Read<ReadGiftPackage>("GiftData", R"(
      {"ID": 1, "Reward": "0|500|0;3|2|4003", "Type": 2}, {"ID": 2, "Reward": "0|1|0;0|2|0"}, {"ID": 3, "Reward": "1|1|0"})");
  ASSERT_NE(table.GetStructByID(1), nullptr);
  EXPECT_EQ(table.GetStructByID(1)->GiftList.At(GiftType::EquipBox).Id, 4003);
  EXPECT_EQ(table.GetStructByID(2), nullptr);
  // The third gift is correct, but it stands after the bad one and is lost with it.
  EXPECT_EQ(table.GetStructByID(3), nullptr);
  EXPECT_EQ(table.shovolGiftList.size(), 1u);
  ExpectError("occurs twice", 1);
}

TEST_F(Tables, AchievementLinesStartOnceForEachTarget) {
  const auto row = [](int id, int type, int level, int target) {
    // Doubled braces give single ones in the formatted row.
    return fmt::format(
        R"({{"ID": {}, "Type": {}, "Level": {}, "Target": {}, "RewardContent": ""}})", id, type,
        level, target);
  };
  const auto& table =
      Read<ReadAchievementData>("AchievementData", row(1, 3, 1, 7) + "," + row(2, 3, 2, 7) + "," +
                                                       row(3, 3, 1, 9) + "," + row(4, 10, 1, 7));
  std::vector<int> ids;
  for (const auto& start : table.GetInitAchievement()) ids.push_back(start.ID);
  // A line is a type together with a target, and it starts at level 1. Rows 1 and 2 are one line,
  // so only row 1 is a start; row 3 has another target and row 4 another type.
  EXPECT_EQ(ids, (std::vector<int>{1, 3, 4}));
  EXPECT_EQ(table.GetDataByLevel(AchievementType::Kill_Boss_Monster, 2, 7).ID, 2);
  // In this table a row that is not found has ID -1, not 0.
  EXPECT_EQ(table.GetDataByLevel(AchievementType::Kill_Boss_Monster, 3, 7).ID, -1);
}

TEST_F(Tables, TextsFollowTheLanguageAndMissingOnesShowTheirKey) {
  ExpectError("Xml/文本表", 1);
  Write("Json/Languages.json", *ReadFile("content/Json/Languages.json"));
  Write("Xml/文本表.xml", R"(<root><a Type="UI" KEY="GO" Eng="Go" Chiese="去" Che="走" Ger=""/>
      <b Type="UI" KEY="GO" Eng="Later"/><c Type="UI" KEY="go" Eng="small"/></root>)");
  auto& texts = *World::New("texts")->Add<ReadTextConfig>();
  World::Step();
  const struct {
    int place;
    // Places 7, 8 and 10 end at the Eng text as well, the only column that holds "Go". The first
    // row with a key wins, so "Later" never shows, and "go" is a key of its own.
    const char* text;
  } menu[] = {{0, "走"}, {1, "Go"}, {4, "去"}, {11, "去"}, {10, "Go"}, {8, "Go"}, {7, "Go"}};
  for (const auto& c : menu) {
    texts.ChangeLanguage(c.place);
    EXPECT_EQ(texts.GetText("UI", "GO"), c.text) << c.place;
  }
  EXPECT_EQ(texts.GetText("UI", "开始"), "错误文本:UI:开始");

  LogRecorder log;
  Write("Xml/文本表.xml", "<root><a");
  // Changing the language reads the file again. Since it is now broken, the texts known before are
  // gone as well, and the key is shown instead; the failure is logged once.
  texts.ChangeLanguage(1);
  EXPECT_EQ(texts.GetText("UI", "GO"), "错误文本:UI:GO");
  EXPECT_EQ(log.Count("", LogLevel::Error), 1);
}
