// Neither how often a machine draws nor the speed button may decide a battle.
#include <fmt/format.h>

#include "engine/play/Between.h"
#include "engine/play/Pace.h"
#include "engine/time/Chance.h"
#include "game/battle/StageDataManage.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/CommonMonsterBase.h"
#include "tests/support/Battle.h"

namespace {

struct FrameRate : BattleTest {
  // Who stands where after half a minute, with how much life.
  static std::string Fight(int stage, double rate, float speed = 1) {
    trial::StartForBattles();  // the same beginning every time
    Chance::Seed(11);
    ::Player().SetGlobleTimeScale(speed);
    ::Player().SetNavalGuideChallenge(true);  // every escape begins with the same words
    trial::Enter({.stage = stage});
    Pace pace;
    pace.Follow(rate, false);
    int steps = 0;
    for (double now = 5; steps < 30 * 55; now += 1 / rate) {
      for (pace.Next(now); steps < 30 * 55 && pace.TakeStep(Time::Speed()); steps++) {
        drive::Stick(steps / 100 % 2 ? .7f : -.7f, steps / 170 % 2 ? .7f : -.7f);
        if (steps % 55 == 0 && drive::IsShown("SpeechMask")) drive::Tap("SpeechMask");
        Between::BeforeStep();
        World::Step();
      }
      const Between between(pace.Between());
      for (const SceneObject* root : World::Roots()) root->Matrix();  // a picture looks at places
    }
    std::string outcome = fmt::format("{} killed", StageDataManage::_instance->GetAllKillNumber());
    const auto add = [&](const Component& who, int64_t life) {
      const vec3 at = who.object->Position();
      outcome += fmt::format("\n{} {} {} {}", who.object->name, at.x, at.z, life);
    };
    for (const RoleController* hero : SoldierMgr::Squad()) add(*hero, hero->_role_hp);
    for (const CommonMonsterBase* zombie : World::All<CommonMonsterBase>())
      add(*zombie, zombie->_hp);
    return outcome;
  }
};

TEST_F(FrameRate, ABattleEndsTheSameAtEveryRateAndSpeed) {
  const std::string usual = Fight(1004, 55);
  EXPECT_GT(std::ranges::count(usual, '\n'), 5);
  for (const double rate : {55., 24., 60., 144.}) EXPECT_EQ(Fight(1004, rate), usual) << rate;
  for (const float speed : {1.5f, 2.f, 2.5f, 3.f})
    EXPECT_EQ(Fight(1004, 60, speed), usual) << speed;
  EXPECT_EQ(Fight(1205, 60, 3), Fight(1205, 60)) << "an escape, which begins with a countdown";
}

}  // namespace
