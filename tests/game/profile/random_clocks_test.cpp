// Somebody travels and sets his clock forward and back, while chests and offers run. Each seed is
// another year; an error names the seed that repeats it.
//   SEEDS=1000 build/tests --gtest_filter='*RandomClocks.*'
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/LoopRoolGiftManager.h"
#include "game/store/ShopDataManage.h"
#include "game/store/ShovolGiftManager.h"
#include "tests/support/Profile.h"

using namespace std::chrono_literals;

namespace {
using Span = std::chrono::duration<double>;

struct Wait {
  const char* name;
  std::function<void()> begin;
  std::function<Span()> left;
  Span longest{0};
};

class RandomClocks : public ProfileTest, public testing::WithParamInterface<int> {
 protected:
  void SetUp() override {
    ProfileTest::SetUp();
    Chance::Seed(GetParam());
  }
  void TearDown() override {
    unsetenv("TZ"), tzset();
    ProfileTest::TearDown();
  }
  static void Travel() {
    setenv("TZ",
           Chance::Pick(std::vector{"CET-1CEST,M3.5.0,M10.5.0/3", "EST5EDT,M3.2.0,M11.1.0",
                                    "NZST-12NZDT,M9.5.0,M4.1.0/3", "HST10", "IST-5:30", "UTC0"}),
           1);
    tzset();
  }

  int64_t chest_ = 0;
  std::vector<Wait> waits_ = {
      {"chest", [this] { chest_ = ChestDataManage::_instance->AddChestByID(3001); },
       [this]() -> Span {
         ChestSaveData* chest = ChestDataManage::_instance->GetChestByData(chest_);
         if (!chest) return 0s;
         chest->UpdateChestTime();  // as its place in the menu does
         return chest->RemainingTime();
       }},
      {"gift of the shop",
       [] {
         ShopDataManage::_instance->UpdateByDay();
         ShopDataManage::_instance->ReceiveReward();
       },
       [] { return Span(ShopDataManage::_instance->GetReceiveBySurplus()); }},
      {"hero who comes back", [] { LoopRoolGiftManager::_instence->RefreshTime(); },
       [] {
         LoopRoolGiftManager::_instence->isShowGift();  // as the menu does it
         return Span(LoopRoolGiftManager::_instence->ShowTime());
       }},
      {"dug gift", [] { ShovolGiftManager::_instence->AddShovolGift(); },
       []() -> Span {
         ShovolGiftData* gift = ShovolGiftManager::_instence->GetShovolGift();
         return gift ? gift->GetTime() : 0ms;
       }},
      {"pack", [] { GiftPackageDataManager::_instence->Init(); },
       []() -> Span {
         GiftSaveData* pack = GiftPackageDataManager::_instence->GetShowGift();
         return pack && pack->id == 1 ? pack->GetTime() : 0ms;
       }},
      {"goods of the epic mode", [] { CavernStageDataManage::_instance->OpenCavernStage(); },
       [] { return Span(CavernStageDataManage::_instance->GetUpdateTime()); }},
      {"play of the epic mode",
       [] { CavernStageDataManage::_instance->_save_data._update_play_time = DateText(UtcNow()); },
       [] { return Span(CavernStageDataManage::_instance->GetUpdatePlayTime()); }},
  };
};

TEST_P(RandomClocks, NeverMakeAWaitLonger) {
  for (int step = 0; step < 15; step++) {
    UtcTime now = UtcNow();
    if (Chance::Int(0, 3) == 0) Travel();
    if (Chance::Int(0, 2) == 0) now += std::chrono::minutes(Chance::Int(0, 24 * 60));
    if (Chance::Int(0, 5) == 0)
      now += std::chrono::hours(24 * Chance::Int(-31, 32));  // he sets his clock
    StopClock(now);
    if (step == 0 || Chance::Int(0, 2) == 0) StartGame();  // else it went on meanwhile
    for (Wait& wait : waits_) {
      SCOPED_TRACE(fmt::format("step {}, {}, {}", step, wait.name, DateText(LocalNow())));
      if (step == 0 || (Chance::Int(0, 3) == 0))
        wait.begin(), wait.longest = std::max(wait.longest, wait.left());
      ASSERT_LE(wait.left(), wait.longest);
    }
  }
}

INSTANTIATE_TEST_SUITE_P(, RandomClocks, testing::Range(1, 1 + Setting("SEEDS", 3)),
                         testing::PrintToStringParamName());
}  // namespace
