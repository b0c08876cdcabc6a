/*
 * Checks that pooled objects are handed out in the order they came back, that a timed hide belongs
 * to one use, that dead objects are replaced and that reward particles are used again. The
 * fixture's tests share the one VesselPool and advance frames only through Pass, which steps the
 * World. Its destructor restores the time scale and resets the World, since a test may have
 * stopped the clock.
 */
#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "game/battle/MonsterManage.h"
#include "game/foundation/effects/VesselPool.h"
#include "game/rewards/ExpParticControler.h"

namespace {

struct Pool : testing::Test {
  VesselPool& pool = VesselPool::Instance();
  SceneObject* source = World::New("FX_Hit_gun");

  ~Pool() override {
    Time::SetScale(1);
    World::Reset();
  }
  static void Pass(float seconds) {
    for (float t = 0; t < seconds - 0.001f; t += Time::kFrame) World::Step();
  }
  SceneObject* Take(float hideTime = -1) {
    return pool.Instantiate("hit", source, nullptr, true, hideTime);
  }
};

}  // namespace

TEST_F(Pool, ServesTheOldestFirstAndNobodyTwice) {
  SceneObject *a = Take(), *b = Take();
  EXPECT_NE(a, b);
  EXPECT_EQ(b->name, "hit");
  pool.Destroy(a);
  pool.Destroy(b);
  pool.Destroy(a);  // once too often
  EXPECT_FALSE(a->IsOn());
  EXPECT_EQ(Take(), a);
  EXPECT_EQ(Take(), b);
  EXPECT_NE(Take(), a);
  EXPECT_TRUE(a->IsOn());
}

TEST_F(Pool, ATimedHideCountsForOneUseAndWaitsInAPause) {
  SceneObject* alone = Take(0.5f);
  Pass(1);
  EXPECT_TRUE(alone->IsOn()) << "no battle, no timed hide";

  World::New("MonsterPoint")->Add<MonsterManage>();
  SceneObject* hit = Take(1);
  Pass(0.5f);
  pool.Destroy(hit);
  // The second use begins at 0.5 s. The first use's time would be over at 1 s, which is 0.5 s into
  // this one, so the check after 0.7 s catches a timer left over.
  ASSERT_EQ(Take(1), hit);
  Pass(0.7f);
  EXPECT_TRUE(hit->IsOn()) << "the first use's time ended, not this one's";
  Time::SetScale(0);
  Pass(2);
  EXPECT_TRUE(hit->IsOn());
  Time::SetScale(1);
  // The 2 s at scale 0 do not count: 0.7 + 0.4 makes 1.1 s, just past the 1 s asked for.
  Pass(0.4f);
  EXPECT_FALSE(hit->IsOn());
  EXPECT_EQ(Take(), hit);
}

TEST_F(Pool, WhatDiedWithItsSceneIsReplaced) {
  const vec3 place(1, 2, 3);
  SceneObject *a = Take(), *b = Take();
  pool.Destroy(a);
  pool.Destroy(b);
  World::Destroy(a);
  World::Destroy(b);
  const LogRecorder log;
  SceneObject* fresh = pool.Instantiate("hit", source, nullptr, place, vec3(1, 0, 0));
  // Both dead objects were still waiting in the pool; each is met and logged once before a new one
  // is made.
  EXPECT_EQ(log.Count("<color=red>无法使用0</color>"), 2);
  EXPECT_EQ(fresh->Position(), place);
  EXPECT_NEAR(fresh->Forward().x, 1, 1e-5f);
}

TEST_F(Pool, RewardParticlesFlyHideAndFlyAgain) {
  SceneObject* home = World::New("Particles");
  SceneObject* unit = World::New("Unit", home);
  SceneObject *button = World::New("Button"), *counter = World::New("Counter");
  button->SetPosition({0, 100, 0});
  counter->SetPosition({300, 700, 0});
  auto* one = unit->Add<AddExpPartic>();
  one->particObj = unit;
  one->expPos = counter;
  home->Show(false);
  auto* particles = home->Add<ExpParticControler>();
  particles->particUnit = unit;
  home->Show(true);

  int arrived = 0;
  SceneObject* first = particles->ShowExpParticByPosAndScale(
      button, counter, [&] { ++arrived; }, true);
  int levels = 0;
  particles->ShowExpPartic(button, [&] { ++levels; });
  // The unit itself and one more object for each of the two flights.
  EXPECT_EQ(home->ChildCount(), 3);
  Pass(0.9f);
  EXPECT_EQ(arrived, 0);
  Pass(0.2f);
  EXPECT_EQ(arrived, 1);
  EXPECT_EQ(levels, 1);
  EXPECT_FALSE(first->IsOn());
  EXPECT_EQ(first->Position(), counter->Position());
  EXPECT_GT(counter->Scale().x, 1);
  Pass(0.4f);
  EXPECT_EQ(counter->Scale(), vec3(1));
  EXPECT_EQ(particles->ShowExpParticByPos(button, counter), first);
  EXPECT_EQ(home->ChildCount(), 3);
}
