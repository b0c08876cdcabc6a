// Whom the blows of enemies reach.
#include "game/monsters/Prey.h"

#include <gtest/gtest.h>

#include "game/battle/tower/DefenseTowerManager.h"
#include "tests/support/Street.h"

namespace {

struct Preys : Street {
  void SetUp() override {
    Street::SetUp();
    tower = World::Instantiate(LoadTemplate("Prefab/Tower/DefenseTower"),
                               CaptainPlace() + vec3(0, 0, 12));
    auto& rules = *DefenseTowerManager::_instance;
    rules.currHp = rules.currHpMax = 10000;
  }
  // "hero", "tower", both or nothing
  static std::string Names(const std::vector<SceneObject*>& found) {
    std::string names;
    for (const SceneObject* one : found) {
      if (one == Captain().object) names += "hero";
      if (one == Tower()) names += "tower";
    }
    return names;
  }
  Ref<SceneObject> tower;
};

}  // namespace

TEST_F(Preys, AreFoundByShapeAndKind) {
  const vec3 between = CaptainPlace() + vec3(0, 0, 4), toHero{0, 0, -1}, aside{1, 0, 0};
  const Circle round{between, 5};
  const Box narrow{between, {1, 3, 5}, kNoTurn}, across{between, {5, 3, 1}, kNoTurn};
  using enum Whom;
  EXPECT_EQ(Names(PreyIn(round)), "hero");
  EXPECT_EQ(Names(PreyIn(round, HeroesAndTower)), "herotower");
  EXPECT_EQ(Names(PreyIn(round, TowerElseHeroes)), "tower");
  EXPECT_EQ(Names(PreyIn(Cone{between, toHero, 5, 60}, HeroesAndTower)), "hero");
  EXPECT_EQ(Names(PreyIn(Cone{between, toHero, 5, 60}, TowerElseHeroes)), "");
  EXPECT_EQ(Names(PreyIn(Cone{between, aside, 5, 60}, HeroesAndTower)), "");
  EXPECT_EQ(Names(PreyIn(narrow, HeroesAndTower)), "herotower");
  EXPECT_EQ(Names(PreyIn(across, HeroesAndTower)), "");
  World::Destroy(tower);
  EXPECT_EQ(Names(PreyIn(round, TowerElseHeroes)), "hero");
}

TEST_F(Preys, AreHurtAndPushedWhateverTheyAre) {
  const int64_t life = Captain()._role_hp;
  EXPECT_TRUE(Hurt(*Captain().object, 1));
  EXPECT_LT(Captain()._role_hp, life);
  EXPECT_TRUE(Hurt(*tower, 300));
  EXPECT_EQ(DefenseTowerManager::_instance->currHp, 9700);
  EXPECT_FALSE(Hurt(*World::New("Stone"), 300));

  const vec3 hero = CaptainPlace(), stands = tower->Position();
  const vec3 ring = Captain()._arrow_obj->Position();
  Captain().Protect(World::New("Bubble"), 5);
  const SceneObject& bubble = *Captain().object->Children().back();
  PushBack(*Captain().object, *tower);
  PushBack(*tower, *Captain().object);
  EXPECT_NEAR(glm::distance(CaptainPlace(), hero - vec3(0, 0, 3)), 0, .1f);
  EXPECT_EQ(tower->Position(), stands);
  EXPECT_NEAR(glm::distance(Captain()._arrow_obj->Position(), ring), 0, .1f) << "seen on his way";
  EXPECT_NEAR(bubble.Position().z, ring.z, .1f);
  drive::Seconds(.5f);
  EXPECT_NEAR(glm::distance(Captain()._arrow_obj->Position(), CaptainPlace()), 0, .1f);
}
