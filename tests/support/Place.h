// A battle's place alone: whoever would fight there has left before the first frame.
#pragma once
#include "engine/content/Blueprint.h"
#include "engine/navigation/Agent.h"
#include "engine/play/Driver.h"
#include "tests/support/Profile.h"

class PlaceTest : public ProfileTest {
 protected:
  void SetUp() override {}  // each place starts the game anew

  static void OpenPlace(const std::string& scene) {
    trial::StartForBattles();
    trial::Choose({});
    ASSERT_TRUE(BuildScene(scene));
    for (const char* rules : {"Squad", "Stage"}) World::Destroy(World::Find(rules));
    for (const Agent* hero : World::All<Agent>(true)) World::Destroy(hero->object);
    drive::Frames(2);
  }
};
