// How often a running battle asks for memory, frame by frame.
#include "tests/support/Allocations.h"

#include "engine/render/Gpu.h"
#include "engine/ui/Canvas.h"
#include "game/selfplay/Newcomer.h"
#include "tests/support/Battle.h"

namespace {

class Heap : public BattleTest {
 protected:
  void Begin(int stage, const char* scene = "Scene_city_01") {
    Newcomer::Graduate();
    Enter(stage, scene);
    trial::ProtectSquad();
    drive::Seconds(10);
  }
  static double AFrame(const std::function<void()>& frame) {
    constexpr int kFrames = 200;
    for (int i = 0; i < 20; i++) frame();
    const int64_t before = Allocations();
    for (int i = 0; i < kFrames; i++) frame();
    return double(Allocations() - before) / kFrames;
  }
};

constexpr double kFew = 30;  // lists that are made anew; contacts and texts would take hundreds

TEST_F(Heap, HundredsThatTouchEachOtherInAnEscapeTakeNoMemory) {
  Begin(1105, "Scene_city_escape");
  EXPECT_LT(AFrame([] { World::Step(); }), kFew);
}

TEST_F(Heap, ADisplayThatStaysTheSameIsNotSetAnew) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  Begin(1010);
  Time::SetScale(0);
  const auto frame = [] {
    World::Step();
    ui::Draw({720, 1280});
  };
  EXPECT_LT(AFrame(frame), kFew);
}

}  // namespace
