// The moment in which a boss comes into the picture.
#include <algorithm>

#include "engine/navigation/Agent.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcess.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "game/heroes/Soldier.h"
#include "game/monsters/MonsterBase.h"
#include "tests/support/Battle.h"

namespace {

// Sends a boss towards the captain and follows the spotlight and the camera from rest to fully lit
// and back. The tests wait for these two states, as the light can be in neither while it changes.
// Most then disturb the moment: by distance, by game speed, or by a death on either side.
constexpr float kLasts = 2.5f;  // seconds

class BossEntrances : public BattleTest {
 protected:
  void SetUp() override {
    BattleTest::SetUp();
    EnterQuietly();
  }
  // Also called in the middle of a test to begin on a fresh stage. The routines are stopped after
  // Enter, so that any it started stop too.
  void EnterQuietly() {
    Enter(1001);
    MonsterManage::_instance->StopAllRoutines();
    drive::Frames(2);
    trial::HoldFire();
  }
  static SceneObject& Captain() { return *SoldierMgr::_instance->_captain->object; }
  static const PostProcess& Picture() { return *World::First<PostProcess>(); }
  static const CameraRig& Rig() { return *World::First<CameraRig>(); }
  static bool IsLit() { return Picture().spotlight == 1; }
  static bool IsAsBefore() {
    return Picture().spotlight == 0 && Rig().lean == vec3(0) && Rig().back == 0;
  }
  // The cross product with kUp lies flat, so up the screen means along the ground: {0, 19} is 19
  // units further back, not in the air.
  static vec3 OnTheScreen(vec2 way) {  // to the right, up
    const vec3 right = Rig().object->Right();
    return right * way.x + glm::cross(right, kUp) * way.y;
  }
  static MonsterBase& SendBoss(vec2 way) {
    return *MonsterManage::_instance
                ->Send(LoadTemplate("Prefab/Monster/Boss/Boss_1"),
                       Captain().Position() + OnTheScreen(way), 21001)
                ->Get<MonsterBase>();
  }
};

}  // namespace

TEST_F(BossEntrances, LightAndCameraTurnToHimOnce) {
  const MonsterBase& boss = SendBoss({11, 0});
  ASSERT_TRUE(drive::Until(IsLit, 8));
  EXPECT_GT(glm::dot(Rig().lean, boss.object->Position() - Captain().Position()), 0);
  ASSERT_TRUE(drive::Until(IsAsBefore, 4));
  drive::Seconds(3);
  EXPECT_TRUE(IsAsBefore()) << "once is enough";

  MonsterBase& next = SendBoss({11, 0});
  ASSERT_TRUE(drive::Until(IsLit, 8));
  // Takes all his life while the light is on; the picture must be back two frames later, not after
  // the rest of kLasts.
  next.UpdateHp(-next.TotleHp);
  drive::Frames(2);
  EXPECT_TRUE(IsAsBefore()) << "he fell on the way";
}

// Wherever he comes from, and when both run away from each other.
TEST_F(BossEntrances, HeIsSeenBesideTheDisplayAndTheSquadToo) {
  constexpr float kHalfOfHim = .05f, kRim = .1f;  // of the picture's width
  SceneObject& loot = *drive::At("Pickups");
  // The display's right edge as a share of the screen: middle 150, width 200 and scale 1 on a
  // screen 1000 wide give .25.
  const float free = (RectOf(loot).Middle().x + RectOf(loot).size.x * loot.WorldScale().x / 2) /
                     ui::ScreenSize().x;
  ASSERT_GT(free, .1f);
  struct Case {
    vec2 comes, then;
  };
  for (const auto& [comes, then] :
       {Case{{-14, 14}, {-14, 14}}, Case{{-12, 0}, {-12, 0}}, Case{{0, 19}, {0, 19}},
        Case{{-12, 0}, {-19, 0}}, Case{{12, 0}, {19, 0}}, Case{{-11, -8}, {-16, -8}}}) {
    EnterQuietly();
    const MonsterBase& boss = SendBoss(comes);
    boss.Get<Agent>()->Enable(false);  // no house moves him
    const auto stay = [&](vec2 way) {
      boss.object->SetPosition(Captain().Position() + OnTheScreen(way));
    };
    ASSERT_TRUE(drive::Until([&, comes = comes] { return stay(comes), IsLit(); }, 8)) << comes.x;
    // The condition is never true, so he is held in place for the whole second, which ends well
    // within kLasts.
    drive::Until([&, then = then] { return stay(then), false; }, 1);
    const Camera& camera = *Camera::Main();
    const vec3 him = camera.WorldToViewport(boss.object->Position() + kUp * 3.f);
    const vec3 captain = camera.WorldToViewport(Captain().Position());
    // A boss who keeps his distance must stand clear of the display; one who runs off only has to
    // stay inside the rim.
    EXPECT_GT(him.x, comes == then ? free + kHalfOfHim : kRim) << comes.x << " " << comes.y;
    EXPECT_LT(him.x, 1 - kRim) << comes.x << " " << comes.y;
    EXPECT_LT(him.y, .72f) << comes.x << " " << comes.y;
    EXPECT_GT(std::min(captain.x, 1 - captain.x), .2f) << comes.x << " " << comes.y;
  }
}

TEST_F(BossEntrances, LastAsLongAtEverySpeedAndChangeNoFight) {
  struct Meeting {
    float lit = 0;  // seconds of the player
    vec3 boss{0}, captain{0};
    int64_t life = 0;
  };
  const auto meet = [&](float speed) {
    trial::StartForBattles();
    Chance::Seed(7);
    EnterQuietly();
    const Ref<MonsterBase> boss = &SendBoss({11, 0});
    Time::SetScale(speed);
    Meeting meeting;
    // Both runs get the same seed, 770 frames and stick, which turns every 100 frames, so places
    // and life can be compared exactly.
    for (int step = 0; step < 14 * 55; step++) {
      drive::Stick(step / 100 % 2 ? 1 : -1, 0);
      drive::Frames(1);
      // Counted in the player's time: 2.5 seconds of game time would be only about .83 here at
      // speed 3.
      if (!IsAsBefore()) meeting.lit += Time::unscaledDelta;
    }
    const RoleController& hero = *Captain().Get<RoleController>();
    meeting.boss = boss->object->Position();
    meeting.captain = Captain().Position();
    meeting.life = hero._role_hp;
    return meeting;
  };
  const Meeting usual = meet(1), fast = meet(3);
  EXPECT_NEAR(usual.lit, kLasts, .1f);
  EXPECT_NEAR(fast.lit, kLasts, .1f);
  EXPECT_EQ(fast.boss, usual.boss);
  EXPECT_EQ(fast.captain, usual.captain);
  EXPECT_EQ(fast.life, usual.life);
}

TEST_F(BossEntrances, WaitInAPauseAndGoOnInSlowMotion) {
  SendBoss({11, 0});
  ASSERT_TRUE(drive::Until(IsLit, 8));
  Time::SetScale(0);
  drive::Seconds(2 * kLasts);
  EXPECT_TRUE(IsLit());
  Time::SetScale(.2f);
  drive::Seconds(1);
  EXPECT_TRUE(IsLit());
  // Slow motion must not stretch it: 2.5 seconds of game time at .2 would take the player 12.5,
  // but at most 3.5 are allowed after the pause.
  EXPECT_TRUE(drive::Until(IsAsBefore, kLasts));
}

TEST_F(BossEntrances, TheCameraStaysWithHimWhenTheLastHeroFalls) {
  Captain().SetPosition({0, 0, -25});
  drive::Seconds(1);
  SendBoss({11, 0});
  ASSERT_TRUE(drive::Until(IsLit, 8));
  drive::Seconds(.3f);
  const vec3 before = Rig().lean;
  for (RoleController* hero : SoldierMgr::Squad()) hero->HitPlayer(1'000'000'000);
  ASSERT_FALSE(SoldierMgr::_instance->_captain);
  drive::Seconds(.5f);
  ASSERT_TRUE(IsLit());
  // With no captain left the lean has to hold: half a second may change it by less than 2 units.
  EXPECT_LT(glm::distance(Rig().lean, before), 2);
}
