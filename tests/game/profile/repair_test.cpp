// Records that parse and still cannot be true: edited ones, and honest ones after a change of the
// tables. What comes from the disk or the cloud is put right once, and no rule meets the rest.
//   PROFILES=200 SEED=1 build/tests --gtest_filter='SpoiltProfiles.*'
#include <limits>
#include <random>

#include "game/battle/epic/CavernStageDataManage.h"
#include "game/battle/survival/SurviveStageDataManage.h"
#include "game/battle/tower/DefenseStageDataManage.h"
#include "game/foundation/saves/WriteReadDJsonData.h"
#include "game/heroes/SoldierMgr.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerConfig.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/SevenDaySignManager.h"
#include "game/progression/TaskDataManage.h"
#include "game/progression/TaskLibraryManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/ItemLibraryManage.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/LoopRoolGiftManager.h"
#include "game/store/ScoreManager.h"
#include "game/store/ShopDataManage.h"
#include "game/store/ShovolGiftManager.h"
#include "tests/support/Menu.h"
#include "tests/support/Profile.h"
#include "tests/support/RandomPlayer.h"

namespace {

constexpr const char* kRepaired = "numbers are back in their range";

template <class Manager>
std::string Held() {
  return ToJson(World::All<Manager>().at(0)->_save_data);
}

struct SpoiltRecord {
  const char* manager;
  std::string (*held)();
  const char *file, *text;
  std::vector<const char*> afterwards;  // parts of its record
};

const SpoiltRecord kSpoiltRecords[] = {
    {"RolesDataManage",
     Held<RolesDataManage>,
     "RolesDataManage.json",
     R"([{"_role_type":77,"_role_level":3},
         {"_role_type":1,"_role_rank":0,"_role_level":21},
         {"_role_type":2,"_role_rank":9,"_role_level":3},
         {"_role_type":5,"_role_rank":1,"_role_level":30,"_role_fragment":-4,"_role_eq":[5001,5001,1001,99],"_role_eq_level":{"5001":99,"99":1}},
         {"_role_type":5,"_role_level":1}])",
     {R"([{"_role_type":1,"_role_rank":0,"_role_level":20,)",
      R"({"_role_type":2,"_role_rank":4,"_role_level":3,)",
      R"({"_role_type":5,"_role_rank":1,"_role_level":30,"_role_fragment":0,"_role_eq":[5001],"_role_eq_level":{"5001":20,)"}},
    {"RolesDataManage",
     Held<RolesDataManage>,
     "RolesDataManage.json",
     "[]",
     {R"({"_role_type":1,"_role_rank":0,"_role_level":1,)"}},
    {"PlayerDataManage",
     Held<PlayerDataManage>,
     "PlayerDataManage.json",
     R"({"_user_level":2147483647,"_user_exp":9223372036854775807,"_reward_level":-1,"_reward_pro":[10,50],"_gold":-9,"_diamond":-5,
         "_past_stage_list":[1002,7,1001],"_no_see_eq":[1001,5],"_select_role_list":[77,2,2,1],"GlobleTimeScale":1e39,"_eq_chest_open_number":2147483647,
         "_tasks_paid":[{"kind":77},{"kind":7,"id":5},{"kind":8,"id":99},{"kind":1,"amount":-4},{"kind":7,"id":3001}]})",
     {R"("_user_level":300,"_user_exp":51100,"_reward_level":1,"_reward_pro":[50])",
      R"("_gold":0,"_diamond":0)", R"("_past_stage_list":[1002,1001])", R"("_no_see_eq":[1001])",
      R"("_select_role_list":[2,1])", R"("GlobleTimeScale":3.0)",
      R"("_eq_chest_open_number":1890000000)",
      R"("_tasks_paid":[{"kind":7,"id":3001,"amount":1}])"}},
    {"ChestDataManage",
     Held<ChestDataManage>,
     "ChestDataManage.json",
     R"([{"once_id":1,"_chest_id":5},{"once_id":2,"_chest_id":3001}])",
     {R"([{"once_id":2,"_chest_id":3001,)"}},
    {"TaskDataManage",
     Held<TaskDataManage>,
     "TaskDataManage.json",
     R"([{"_task_id":1001,"_type":99,"_target_number":0,"_target_id":12,"_number":3,"_task_icon":9},{"_task_id":5}])",
     {R"([{"_task_id":1001,"_type":1,)", R"("_target_id":0,"_number":3,)", R"("_task_icon":5}])"}},
    {"TaskLibraryManage",
     Held<TaskLibraryManage>,
     "TaskLibraryManage.json",
     R"({"_task_library":{"1":2147483647,"999":1}})",
     {R"({"_task_library":{"1":10000}})"}},
    {"ItemLibraryManage",
     Held<ItemLibraryManage>,
     "ItemLibraryManage.json",
     R"({"_shovel_library":{"1":1,"5001":2147483647}})",
     {R"({"_shovel_library":{"5001":10000})"}},
    {"ShopDataManage",
     Held<ShopDataManage>,
     "ShopDataManage.json",
     R"({"_reward_list":[{"_type":4,"_number":5},{"_type":1,"_number":800},{"_type":99,"_number":1}]})",
     {R"("_reward_list":[{"_type":1,"_number":800}])"}},
    {"SurviveStageDataManage",
     Held<SurviveStageDataManage>,
     "SurviveStageDataManage.json",
     R"({"_data":{"1":{"_save_level":2147483647,"_max_level":2147483647,"_diamond_time":2147483647,"_level_reward":[{"_type":4,"_number":5}],"_play_time":9},"99":{}}})",
     {R"({"_data":{"1":{"_save_level":30,"_max_level":30,"_diamond_time":40,"_level_reward":[],"_play_time":1}})"}},
    {"CavernStageDataManage",
     Held<CavernStageDataManage>,
     "CavernStageDataManage.json",
     R"({"_play_number":99,"_difficulty":61,"_level":0,"_reward_state":{"1":true,"7":false},"_tacticalGuide_state":{"2":false},
         "_reward_role_state":[{"_index":0,"_type":77},{"_index":1,"_type":2,"_number":2147483647}],"_update_time":"2026-03-01 13:00:00","_endless_level_new":2147483647})",
     {R"({"_play_number":3,"_difficulty":60,"_level":1,)", R"("_reward_state":{"1":true})",
      R"("_reward_role_state":[{"_index":0,"_type":2,"_is_receive":false,"_number":28}],"_tacticalGuide_state":{})",
      R"("_endless_level_new":3000)"}},
    {"DefenseStageDataManage",
     Held<DefenseStageDataManage>,
     "DefenseStageDataManage.json",
     R"({"advanceLayer":2147483647,"rewardedMilitaryId":3,"currMilitaryId":2147483647,"Season":2})",
     {R"({"advanceLayer":200,"rewardedMilitaryId":1001,"currMilitaryId":1028,)"}},
    {"ChapterDataManager",
     Held<ChapterDataManager>,
     "ChapterDataManager.json",
     R"({"_chapter_data":{"5":[1],"1001":[1,1,4,0,2]},"_stage_mode_list":{"5":[]}})",
     {R"({"_chapter_data":{"1001":[1,2])"}},
    {"AchievementManager",
     Held<AchievementManager>,
     "AchievementManager.json",
     R"([{"_type":99,"_level":1},{"_type":1,"_level":2147483647,"_complete_number":2147483647}])",
     {R"([{"_type":1,"_level":)", R"("_complete_number":1890000000,)"}},
    {"AchievementManager",  // when a quarter of an hour was half an hour
     Held<AchievementManager>,
     "AchievementManager.json",
     R"([{"_type":12,"_level":1,"_need_number":1800,"_complete_number":1000}])",
     {R"([{"_type":12,"_level":1,"_target_id":0,"_need_number":900,"_complete_number":1000,"_is_Receive":false,"_is_complete":true})"}},
    {"ShovolGiftManager",
     Held<ShovolGiftManager>,
     "ShovolGiftDataManager.json",
     R"([{"id":5,"is_show":true},{"id":1001}])",
     {R"([{"id":1001,)"}},
    {"LoopRoolGiftManager",
     Held<LoopRoolGiftManager>,
     "LoopRoolGiftManager.json",
     R"({"needGift":[2,2,9],"localGift":9})",
     {R"("needGift":[2],"localGift":2,)"}},
    {"SevenDaySignManager",
     Held<SevenDaySignManager>,
     "SevenDaySignManager.json",
     R"({"signDic":{"1":true,"8":true},"signTime":2147483647})",
     {R"("signDic":{"1":true},"signTime":7})"}},
    {"ScoreManager",
     Held<ScoreManager>,
     "ScoreManager.json",
     R"({"_max_score":2147483647,"_new_score":-1})",
     {R"("_max_score":1000000,"_new_score":0,)"}},
    {"PlayerConfig",
     Held<PlayerConfig>,
     "PlayerConfig.json",
     R"({"airdrop_normal_play":2147483647,"airdrop_normal_max":99,"_vip_gold":9223372036854775807,"_vip_exp":9223372036854775807})",
     {R"("airdrop_normal_play":1000,)", R"("airdrop_normal_max":2,)",
      R"("_vip_gold":900000000000000,)"}},
    {"OnlineDataManage",
     Held<OnlineDataManage>,
     "OnlineDataManage.json",
     R"({"_play_time":9223372036854775807,"curDayLastTime":1e39})",
     {R"("_play_time":900000000000000,)", R"("curDayLastTime":900000000.0,)"}}};

class RepairedRecord : public ProfileTest {
 protected:
  static void ExpectParts(const SpoiltRecord& c) {
    for (const char* part : c.afterwards)
      EXPECT_NE(c.held().find(part), std::string::npos) << part << "\n" << c.held();
  }
};

TEST_F(RepairedRecord, HoldsOnlyWhatTheTablesKnowFromTheDiskAsFromTheCloud) {
  for (const SpoiltRecord& c : kSpoiltRecords) {
    SCOPED_TRACE(c.manager);
    const auto start = [&] {
      LogRecorder log;
      StartGame();
      DefenseStageDataManage::_instance->LoadinInitData();
      return log.Count(kRepaired);
    };
    Player().InitSignDay();
    Player().UpdatePlayer();  // or the next start would do it
    WriteReadDJsonData::_instance->ForceSaveJson(c.text, c.file);
    start();
    ExpectParts(c);
    EXPECT_EQ(start(), 0) << "told once";

    if (c.manager == std::string("OnlineDataManage")) continue;  // the cloud's stays behind
    OnlineDataManage::StartOver();
    ASSERT_TRUE(OnlineDataManage::_instance->LoadOnlineData(
        c.manager + ("&" + std::string(c.text)) + R"(*OnlineDataManage&{"_device_id":"there"}*)",
        true));
    ExpectParts(c);
  }
}

// ------------------------------------------------------------------------------ whole profiles
class Spoiler {
 public:
  explicit Spoiler(int seed) : dice_(seed), rarity_(std::array{1, 3, 20}[seed % 3]) {}

  template <class Manager>
  void Spoil(const Ref<Manager>& manager, const char* file) {
    Spoil(&manager->_save_data, TypeOf<decltype(manager->_save_data)>());
    SaveRecord(file, manager->_save_data);
  }

 private:
  static constexpr int kNobodysId = 4242;

  template <class T>
  void Replace(void* number) {
    if (dice_() % rarity_ != 0) return;
    using Limits = std::numeric_limits<T>;
    const T extremes[] = {0, 1, -1, 7, kNobodysId, Limits::max(), Limits::lowest()};
    *static_cast<T*>(number) = extremes[dice_() % std::size(extremes)];
  }

  void Spoil(void* value, const TypeInfo& type) {
    switch (type.kind) {
      case Kind::Int32:
        return Replace<int32_t>(value);
      case Kind::Int64:
        return Replace<int64_t>(value);
      case Kind::Float:
        return Replace<float>(value);
      case Kind::Record:
        for (const Field& field : *type.fields())
          Spoil(static_cast<char*>(value) + field.offset, *field.type);
        return;
      case Kind::Map:
        if (type.key->kind == Kind::Int32 && dice_() % rarity_ == 0)
          type.insert(value, &kNobodysId);
        [[fallthrough]];
      case Kind::List:
        for (size_t i = 0; i < type.count(value); i++) Spoil(type.at(value, i), *type.element);
        return;
      default:
        return;
    }
  }

  std::mt19937 dice_;
  unsigned rarity_;
};

class SpoiltProfiles : public MenuTest, public testing::WithParamInterface<int> {
 protected:
  // Somebody who has been everywhere.
  static void BecomeAVeteran() {
    for (int stage = 1001; stage <= 1011; stage++) Player().AddPastStage(stage);
    for (const auto hero : ReadRolesData::_instance->GetAllTypeRole()) {
      Heroes().UnlockRoleByType(hero);
      Heroes().UnlockEqByID(static_cast<int>(hero) * 1000 + 1);
    }
    for (const int chest : {1001, 2001, 3001, 4001})
      ChestDataManage::_instance->AddChestByID(chest);
    CavernStageDataManage::_instance->OpenCavernStage();
    SurviveStageDataManage::_instance->SaveLevel(1, 21);
    ShovolGiftManager::_instence->AddShovolGift();
    LoopRoolGiftManager::_instence->AddShowGift(LoopRoolGiftManager::kNinja);
    ChapterDataManager::_instance->ReceiveChapterReward(1001, 1);
    Player()._save_data._tasks_paid = {{RewardKind::Hero, 2}, {RewardKind::Chest, 3001}};
    OnlineDataManage::_instance->SaveData(false);
  }

  // The art of a map's tile is no table's: the board draws what it lacks anew, and says so.
  static void SpoilAll(Spoiler spoiler) {
    spoiler.Spoil(ChestDataManage::_instance, "ChestDataManage.json");
    spoiler.Spoil(ItemLibraryManage::_instance, "ItemLibraryManage.json");
    spoiler.Spoil(RolesDataManage::_instance, "RolesDataManage.json");
    spoiler.Spoil(ShopDataManage::_instance, "ShopDataManage.json");
    spoiler.Spoil(TaskDataManage::_instance, "TaskDataManage.json");
    spoiler.Spoil(TaskLibraryManage::_instance, "TaskLibraryManage.json");
    spoiler.Spoil(PlayerDataManage::_instance, "PlayerDataManage.json");
    spoiler.Spoil(OnlineDataManage::_instance, "OnlineDataManage.json");
    spoiler.Spoil(SurviveStageDataManage::_instance, "SurviveStageDataManage.json");
    spoiler.Spoil(CavernStageDataManage::_instance, "CavernStageDataManage.json");
    spoiler.Spoil(DefenseStageDataManage::_instance, "DefenseStageDataManage.json");
    ChapterDataManager::_instance->_save_data._stage_mode_list.clear();
    spoiler.Spoil(ChapterDataManager::_instance, "ChapterDataManager.json");
    spoiler.Spoil(AchievementManager::_instance, "AchievementManager.json");
    spoiler.Spoil(GiftPackageDataManager::_instence, "GiftPacageDataManager.json");
    spoiler.Spoil(ShovolGiftManager::_instence, "ShovolGiftDataManager.json");
    spoiler.Spoil(ScoreManager::_instance, "ScoreManager.json");
    spoiler.Spoil(PlayerConfig::_instance, "PlayerConfig.json");
    spoiler.Spoil(AdGiftDataManager::_instence, "AdGiftDataManager.json");
    spoiler.Spoil(LoopRoolGiftManager::_instence, "LoopRoolGiftManager.json");
    spoiler.Spoil(SevenDaySignManager::_instence, "SevenDaySignManager.json");
  }

  // Anything that can be pressed, for so many taps.
  static void Wander(int taps) {
    for (int i = 0; i < taps && IsInMenu(); i++) {
      std::vector<Button*> buttons = World::All<Button>();
      std::erase_if(buttons,
                    [](Button* button) { return !ui::WhyNotTappable(*button->object).empty(); });
      if (!buttons.empty()) ui::Tap(*Chance::Pick(buttons)->object);
      drive::Seconds(0.5f);
    }
  }

  static void Fight(const trial::Battle& battle, int frames) {
    trial::Enter(battle);
    EXPECT_TRUE(
        drive::Until([] { return SoldierMgr::_instance && !SoldierMgr::Squad().empty(); }, 5))
        << "nobody fights";
    Player().ChangeUserExp(1000, false);
    for (int i = 0; i < frames && MonsterManage::_instance; i++)
      RandomPlayer::Play({.givesUp = false});
  }
};

TEST_P(SpoiltProfiles, PlayTheMenuAndABattle) {
  Chance::Seed(GetParam());
  BecomeAVeteran();
  SpoilAll(Spoiler(GetParam()));
  LogRecorder log;
  StartGame();
  EXPECT_GE(log.Count(kRepaired), 5);
  Newcomer::Graduate();
  EXPECT_TRUE(Heroes().IsRoleUnLock(DataStruct::RoleType::Role_MachineGun));
  OpenMenu();
  for (const char* tab : {"Tab0", "Tab1", "Tab3", "Tab4", "Tab2"}) {
    drive::Tap(tab);
    drive::Seconds(1);
  }
  Wander(40);
  if (drive::IsShown("CloudRestart")) StartGame();  // he took his copy from the cloud
  using enum DataStruct::PlayType;
  const trial::Battle battles[] = {
      {.stage = 1010}, {.stage = 1107, .mode = CAVERN}, {.stage = 10001}};
  Fight(battles[GetParam() % std::size(battles)], 55 * 30);
}

INSTANTIATE_TEST_SUITE_P(, SpoiltProfiles,
                         testing::Range(Setting("SEED", 1),
                                        Setting("SEED", 1) + Setting("PROFILES", 9)),
                         testing::PrintToStringParamName());

}  // namespace
