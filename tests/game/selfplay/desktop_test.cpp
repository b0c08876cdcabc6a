// The game among other programs: in a real window, on a display of the test's own.
#include <SDL.h>
#include <sys/wait.h>

#include <chrono>
#include <thread>

#include "engine/platform/DesktopWindow.h"
#include "engine/platform/Files.h"
#include "engine/play/Program.h"
#include "engine/render/WorldPicture.h"
#include "engine/ui/Canvas.h"
#include "game/menus/Activity.h"
#include "tests/support/Battle.h"
#include "tests/support/Menu.h"
#include "tests/support/XServer.h"

namespace {

struct DesktopTest : BattleTest {
  const XServer display;
  static constexpr double kIdleAfter = 10;

  // In a window of its own. What is expected there fails the test here.
  void InWindow(const std::function<void(Program&)>& play) {
    EXPECT_EQ(display.Run([&] {
      Program program("", Program::Sight::Window);
      program.activity = ActivityOfGame;
      play(program);
      _exit(HasFailure() ? 1 : 0);
    }),
              0);
  }
  // How many pictures the player saw until then.
  static int Play(Program& program, double seconds, const std::function<bool()>& isOver = {}) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double>(seconds);
    int pictures = 0;
    for (; Clock::now() < end && !(isOver && isOver()); pictures++) program.Frame();
    return pictures;
  }
  static void WaitForMenu(Program& program) {
    Play(program, 60, [] {
      return World::SceneName() == "MainUIScene" && ActivityOfGame() == Program::Activity::Waiting;
    });
  }
};

TEST_F(DesktopTest, WhoLocksTheScreenFindsHisBattlePaused) {
  InWindow([&](Program& program) {
    trial::Enter({.stage = 1004});
    trial::ProtectSquad();
    Play(program, 10, [] { return Time::now > 4; });
    std::shared_ptr<void> holder = display.TakeKeyboard();
    Play(program, .1);
    holder.reset();  // it was a shortcut of the desktop
    Play(program, 1);
    EXPECT_GT(Time::scale, 0);

    const double before = Time::now;
    holder = display.TakeKeyboard();
    Play(program, 4);
    EXPECT_LT(Time::now - before, 2);
    holder.reset();
    EXPECT_GT(Play(program, 10, [] { return Display().stop_plane->IsOn(); }), 0);
    EXPECT_EQ(Time::scale, 0);
  });
}

// Without a touch only a battle takes all its pictures, and keeps the machine awake.
TEST_F(DesktopTest, RestsUnlessABattleRuns) {
  InWindow([&](Program& program) {
    trial::Enter({.stage = 1004});
    trial::ProtectSquad();
    Play(program, 60, [] { return ActivityOfGame() == Program::Activity::Battle; });
    Play(program, 1);
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
    const std::pair<const char*, std::function<void()>> rests[] = {
        {"paused", [] { Display().OpenStopPlane(); }},
        {"defeat",
         [] {
           Display().CloseStopPlane();
           Result().SetData(GameSettlementState::Defeated, 1);
         }},
        {"menu", [&] { Display().GameOver(), WaitForMenu(program); }}};
    for (const auto& [name, begin] : rests) {
      begin();
      Play(program, kIdleAfter);
      EXPECT_LE(Play(program, 2), 14) << name;  // each costs up to twice a battle's
      EXPECT_TRUE(SDL_IsScreenSaverEnabled()) << name;
    }
  });
}

TEST_F(DesktopTest, FollowsWhoResizesItAtRest) {
  InWindow([&](Program& program) {
    EnterMenu();
    Play(program, kIdleAfter);
    SDL_Window* window = SDL_GetWindowFromID(1);
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    SDL_SetWindowSize(window, width * 3 / 4, height * 3 / 4);
    EXPECT_GT(Play(program, 2), 20);
  });
}

// However much held it up before: it has the time.
TEST_F(DesktopTest, RestsInFullQuality) {
  InWindow([&](Program& program) {
    EnterMenu();
    const auto holdUp = [] { std::this_thread::sleep_for(std::chrono::milliseconds(25)); };
    Play(program, 60, [&] {
      holdUp();
      SDL_Event touch{.motion = {.type = SDL_MOUSEMOTION, .x = 5, .y = 5}};
      SDL_PushEvent(&touch);
      return pictureQuality.strain > 0;
    });
    EXPECT_GT(pictureQuality.strain, 0);
    Play(program, kIdleAfter, [&] { return holdUp(), false; });
    EXPECT_EQ(pictureQuality.strain, 0);
  });
}

TEST_F(DesktopTest, LoadsBehindAnotherWindowAndRestsThen) {
  InWindow([&](Program& program) {
    trial::Enter({.stage = 1004});
    Play(program, 10, [] { return Time::now > 2; });
    Display().GameOver();
    display.Focus(false);
    WaitForMenu(program);
    EXPECT_EQ(World::SceneName(), "MainUIScene");
    const int frame = Time::frame;
    Play(program, .6);
    EXPECT_LE(Time::frame - frame, 1);
  });
}

TEST_F(DesktopTest, TheSecondStartShowsTheFirst) {
  setenv("XDG_DATA_HOME", PrivateFolder().c_str(), 1);
  InWindow([&](Program& program) {
    EXPECT_TRUE(UsePlayersFolder(RaiseWindowOf));
    Play(program, .2);
    display.Focus(false);
    const pid_t second = fork();
    if (second == 0) _exit(UsePlayersFolder(RaiseWindowOf) ? 1 : 0);
    int status = -1;
    waitpid(second, &status, 0);
    EXPECT_EQ(status, 0);
    Play(program, 5, [] { return SDL_GetKeyboardFocus() != nullptr; });
    EXPECT_TRUE(SDL_GetKeyboardFocus());
  });
  unsetenv("XDG_DATA_HOME");
}

TEST_F(DesktopTest, AWindowThatIsMadeTallInTheMenuGetsATallMenu) {
  Newcomer::Graduate();
  InWindow([&](Program& program) {
    EnterMenu();
    Play(program, 2);
    for (const int width : {500, 720}) {
      SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), width, 1100);
      const bool isTall = width == 500;
      Play(program, 20, [&] {
        return ui::IsTall() == isTall && ActivityOfGame() == Program::Activity::Waiting;
      });
      EXPECT_EQ(ui::IsTall(), isTall);
      EXPECT_EQ(World::SceneName(), "MainUIScene");
    }
  });
}

// As F11 leaves it when the monitor that it filled was unplugged.
TEST_F(DesktopTest, AWindowBeyondAllMonitorsComesBack) {
  InWindow([&](Program& program) {
    Play(program, .2);
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    SDL_SetWindowPosition(window, 3000, 100);
    Play(program, .2);
    int left = 0;
    SDL_GetWindowPosition(window, &left, nullptr);
    EXPECT_LT(left, 720);
  });
}

}  // namespace
