// A stage's two digits: the tens name the hour, the units the weather.
#include "engine/content/Load.h"
#include "engine/play/Driver.h"
#include "engine/render/Light.h"
#include "engine/render/Particles.h"
#include "game/battle/StageDataManage.h"
#include "tests/support/Battle.h"

struct SceneWeather : BattleTest {};

TEST_F(SceneWeather, StagesNameHourAndWeather) {
  const struct {
    int code;
    const char* light;
    const char* falls;
    bool snows;
  } kCases[] = {{10, "forest", "", false},          {21, "forest.dusk", "rain", false},
                {32, "forest.night", "snow", true}, {13, "forest", "sand", false},
                {3, "forest", "rain", false},  // one digit: rain at noon
                {19, "forest", "", false}};    // no such weather
  // One scene and one camera serve each case in turn, so a case that ended with snow must leave
  // nothing behind: 13 comes right after 32 and expects sand and no snow.
  for (const auto& one : kCases) {
    Enter(1001, "Scene_forest_01");
    StageDataManage::_instance->InitStageWeather(one.code);
    EXPECT_EQ(World::First<Light>()->set, one.light) << one.code;
    // With no particles below the camera the name counts as empty, which is what the dry cases 10
    // and 19 expect.
    const auto falling = World::FirstWithTag("MainCamera")->Below<Particles>();
    EXPECT_EQ(falling ? falling->effect : "", one.falls) << one.code;
    EXPECT_EQ(Load<Material>("scene/forest")->Float("_Snow") > 0, one.snows) << one.code;
  }
}

TEST_F(SceneWeather, AnHourThatDoesNotExistKeepsTheCurrentOne) {
  Enter(1001, "Scene_forest_01");
  // Three different hours come before the 40, so an unknown hour that fell back to one fixed light
  // would fail in at least two rounds.
  for (const int hour : {2, 3, 1}) {
    Stage().InitStageWeather(hour * 10);
    const std::string light = World::First<Light>()->set;
    Stage().InitStageWeather(40);
    EXPECT_EQ(World::First<Light>()->set, light) << hour;
  }
}
