// Somebody plays on in one window: the menu in every language, battles in turn, all of it drawn.
// What outlives a scene (sheets of letters, portraits, meshes, floors) must not wear off: whoever
// begins anew sees the pictures of the first minute, and the memory stays. HOURS=1 plays so long;
// ALBUM=folder keeps the pictures, and those that differ beside them.
#include <fmt/format.h>
#include <malloc.h>

#include <cmath>
#include <map>

#include "engine/render/Gpu.h"
#include "tests/support/Board.h"

namespace {

using DataStruct::PlayType;

constexpr Language kLanguages[] = {Chinese, French,  ChineseTraditional, German, Italian, Japanese,
                                   Korean,  Russian, Portuguese,         English};
// Streets of every land by day, dusk and night, an escape, the tower, the epic challenge.
constexpr int kStages[] = {1003, 1008, 1101, 1109, 1201, 1206, 1105, 1011, 1313, 1601};

class OneWindow : public BoardTest {
 protected:
  using Album = std::map<std::string, Pixels>;
  static constexpr double kDay = 86400;

  // A new player's first minute: with the same luck it looks the same, whatever ran before.
  Album BeginAnew(double hasRun = 0) {
    ChangeMachine();
    Chance::Seed(7);
    StartGame();
    Newcomer::Graduate();
    Time::now += hasRun, Time::unscaledNow += hasRun;
    Album album;
    for (int tab = kInformation; tab <= kShop; tab++) {
      Chance::Seed(tab);
      OpenMenu(static_cast<Tab>(tab));
      drive::Seconds(2);
      album[fmt::format("tab{}", tab)] = Picture();
    }
    for (int stage : {1002, 1104, 1206}) {  // dry ones, before anybody moves
      Chance::Seed(stage);
      trial::Enter({.stage = stage});
      drive::Seconds(.5f);
      album[fmt::format("stage{}", stage)] = Picture();
    }
    return album;
  }
  static Pixels Picture() { return drive::Screenshot({360, 640}); }

  // Parts of a picture that are plainly others than before.
  static double Difference(const Pixels& before, const Pixels& after) {
    int changed = 0;
    for (size_t i = 0; i < before.rgba.size(); i += 4) {
      int away = 0;
      for (size_t c = 0; c < 3; c++) away += std::abs(before.rgba[i + c] - after.rgba[i + c]);
      changed += away > 48;
    }
    return 4. * changed / static_cast<double>(before.rgba.size());
  }
  static void Compare(const Album& first, const Album& later, const std::string& when) {
    const char* folder = std::getenv("ALBUM");
    for (const auto& [name, picture] : first) {
      const double difference = Difference(picture, later.at(name));
      if (folder) {
        picture.Save(fmt::format("{}/{}-first.png", folder, name));
        later.at(name).Save(fmt::format("{}/{}-{}.png", folder, name, when));
      }
      EXPECT_LT(difference, .002) << name << ", " << when;
    }
  }

  static void Watch(float seconds) {  // drawn five times a second
    for (float passed = 0; passed < seconds; passed += .2f) drive::Seconds(.2f), Picture();
  }
  void Play(int round) {
    ChangeMachine();
    Chance::Seed(round);
    StartGame();
    Newcomer::Graduate();
    Player().SetSysTemLanguageChange(kLanguages[round % std::size(kLanguages)]);
    for (int tab = kInformation; tab <= kShop; tab++) OpenMenu(static_cast<Tab>(tab)), Watch(2);
    trial::Enter({.stage = kStages[round % std::size(kStages)]});
    drive::Seconds(1);
    trial::ProtectSquad();
    Watch(20);
  }
  static double Megabytes() {
    World::Reset();
    malloc_trim(0);
    return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6;
  }

  const std::unique_ptr<gpu::Context> context_ = gpu::Context::Offscreen();
};

TEST_F(OneWindow, LooksAfterHoursAsInItsFirstMinute) {
  const int rounds = Setting("HOURS", 0) * 120 + 2;  // of half a minute each
  ASSERT_TRUE(context_);
  const Album first = BeginAnew();
  Compare(first, BeginAnew(), "again");
  for (int round = 0; round < rounds; round++) {
    Play(round);
    if (round % 10 == 9 || round + 1 == rounds)
      fmt::print("round {}: {:.1f} MB\n", round + 1, Megabytes());
  }
  Compare(first, BeginAnew(), "later");
  Compare(first, BeginAnew(30 * kDay), "after a month");
}

}  // namespace
