// A battle in a real window is ended by whatever may end it, and the next start has to find its
// pay.
//   ENDS=100 build/tests --gtest_filter='EndedWindow.*'
#include <SDL.h>

#include <csignal>
#include <thread>

#include "engine/platform/SaveFiles.h"
#include "engine/play/Program.h"
#include "tests/support/Battle.h"
#include "tests/support/XServer.h"

using namespace std::chrono_literals;

namespace {

struct EndedWindow : BattleTest {
  struct Run {
    DataStruct::PlayType mode;
    int stage;
  };
  const std::vector<Run> runs = {{DataStruct::PlayType::CAVERN, 1106},
                                 {DataStruct::PlayType::SURVIVE_1, 10001},
                                 {DataStruct::PlayType::DEFENSE, 1401}};
  static constexpr int kLoot = 1000;

  // As main.cpp does it.
  static void Play(const Run& run, const std::function<void()>& end) {
    savesWait = false;
    Program program("", Program::Sight::Window);
    program.whenOver = [&program] {
      PublicSettlement::SettleBeforeQuitting();
      program.Hide();
      WaitUntilSaved(200ms);
      _exit(0);
    };
    program.RememberWindow();
    trial::Enter({.stage = run.stage, .mode = run.mode});
    trial::ProtectSquad();
    for (int frames = Chance::Int(1, 60); frames > 0; frames--) program.Frame();
    Stage().GetGoldCoins(kLoot);
    end();
    std::this_thread::sleep_for(400ms);  // the frame takes so long
    try {
      while (program.Frame()) {
      }
    } catch (const std::runtime_error&) {
      PublicSettlement::SettleBeforeQuitting();
      WaitUntilSaved(200ms);
      _exit(0);
    }
    program.Close();
  }
};

TEST_F(EndedWindow, HasPaidItsBattle) {
  std::optional<XServer> display;
  const struct {
    const char* name;
    std::function<void()> act;
  } ends[] = {{"closed",
               [] {
                 SDL_Event close{.type = SDL_WINDOWEVENT};
                 close.window.event = SDL_WINDOWEVENT_CLOSE;
                 SDL_PushEvent(&close);
               }},
              {"killed", [] { raise(SIGTERM); }},
              {"ended by Ctrl+C", [] { raise(SIGINT); }},
              {"its terminal is closed", [] { raise(SIGHUP); }},
              {"an error ends it",
               [] { World::AtPhase(Phase::Input, [] { throw std::runtime_error("no memory"); }); }},
              {"its window is destroyed", [&] { display->DestroyWindow(); }},
              {"its display goes first", [&] { display->End(); }},
              {"logged out", [&] { raise(SIGTERM), display->End(), raise(SIGHUP); }}};
  for (int i = 0; i < Setting("ENDS", int(std::size(ends))); i++) {
    const auto& end = ends[i % std::size(ends)];
    const Run run = Chance::Pick(runs);
    SCOPED_TRACE(fmt::format("{}: {}, stage {}", i, end.name, run.stage));
    const int64_t gold = Player().GetGoldNumber();
    display.emplace();
    EXPECT_EQ(display->Run([&] { Play(run, end.act); }), 0);
    trial::StartForBattles();
    EXPECT_GE(Player().GetGoldNumber(), gold + kLoot);
  }
}

}  // namespace
