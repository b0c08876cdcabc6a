/*
 * Loads templates and scenes from the fixture content and compares the objects, field values,
 * links and error messages with what is expected. Gun carries fields of many kinds for the content
 * to fill, and its Fire operation makes the calls bound in a scene countable. The fixture switches
 * the content folder before a test, then resets the world and puts the real folder back. In the
 * scene tests LoadScene is followed by a Step before results are looked at.
 */
#include "engine/content/Blueprint.h"

#include <gtest/gtest.h>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Project.h"

namespace {

struct Reward {
  int id = 0, count = 1;
  FIELDS(id, count)
};

struct Gun : Component {
  float speed = 1;
  vec3 muzzle{0};
  std::vector<Reward> loot;
  std::vector<int> levels;
  Color color;
  Ref<SceneObject> bullet, owner;
  Ref<Gun> twin;
  Calls fired;
  int shots = 0;
  // shots is not listed, so it is no field for content to set: what it holds after loading comes
  // from Fire alone.
  FIELDS(speed, muzzle, loot, levels, color, bullet, owner, twin, fired)
  OPERATIONS(Fire)
  void Fire(int count) { shots += count; }
};
REGISTER(Gun, Component)

struct Blueprints : testing::Test {
  // Read while the fixture is constructed, before SetUp switches the folder, so it holds the one
  // TearDown must restore.
  const std::string real = ContentFolder();
  void SetUp() override { UseContentFolder(FixtureContent()); }
  void TearDown() override {
    World::Reset();
    UseContentFolder(real);
  }
};

TEST_F(Blueprints, ATemplateInheritsTakesParametersAndChangesWhatItHas) {
  const SceneObject* soldier = LoadTemplate("Prefab/Soldier_7");
  ASSERT_NE(soldier, nullptr);
  EXPECT_EQ(soldier->name, "Soldier_7");
  EXPECT_EQ(soldier->tag(), "Player");
  auto gun = soldier->Get<Gun>();
  EXPECT_EQ(gun->speed, 14);  // twice the level that its path gives
  EXPECT_EQ(gun->muzzle, vec3(0, 1, 2));
  ASSERT_EQ(gun->loot.size(), 2u);
  EXPECT_EQ(gun->loot[1].count, 5);
  EXPECT_EQ(gun->levels, (std::vector<int>{1, 2, 3}));
  // A link inside a template leads to the template's own child, not to something of the same name
  // elsewhere.
  EXPECT_EQ(gun->owner, soldier->Child("hand"));
  EXPECT_EQ(gun->bullet->name, "Bullet");  // another template
  EXPECT_EQ(soldier->Child("hand")->LocalPosition(), vec3(3, 0, 0));
  EXPECT_EQ(soldier->Child("hat"), nullptr);  // taken away by the heir
  EXPECT_EQ(soldier->FindDeep("pocket2")->Get<Gun>()->speed, 2);
  // LoadOwn gives an object apart from the one LoadTemplate shares: after 1 is written to its
  // speed, the shared gun still reads 14.
  SceneObject* own = LoadOwn("Prefab/Soldier_7");
  own->Get<Gun>()->speed = 1;
  EXPECT_EQ(gun->speed, 14);
  for (const char* path : {"Prefab/Soldier_3", "Prefab/Soldier_10"}) EXPECT_TRUE(HasTemplate(path));
  for (const char* path : {"Prefab/Soldier_4", "Prefab/Soldier_11", "Prefab/Soldier_x"})
    EXPECT_FALSE(HasTemplate(path)) << path;  // the pattern's levels are 3 and 7 to 10
}

TEST_F(Blueprints, WhatUsersAddGoesWhereTheTemplateWantsIt) {
  // Joins the children in their order and puts a space after each, so the expected texts end in a
  // space and a changed order fails.
  const auto names = [](const SceneObject* parent) {
    std::string all;
    for (const SceneObject* child : parent->Children()) all += child->name + " ";
    return all;
  };
  const SceneObject* cargo = LoadTemplate("Prefab/Cargo");
  EXPECT_EQ(names(cargo), "walls label ");
  EXPECT_EQ(names(cargo->Child("walls")), "tea small lock ");
  // The same template sits inside itself as content here, so the names walls, label and lock occur
  // at two depths and must not be mixed up.
  EXPECT_EQ(names(cargo->Child("walls/small/walls")), "sugar lock ");
  EXPECT_EQ(names(cargo->Child("walls/small/label")), "sweet ");
}

TEST_F(Blueprints, ASceneBindsCallsAndLinksAndStartsInDocumentOrder) {
  World::LoadScene("Yard");
  World::Step();
  ASSERT_EQ(World::SceneName(), "Yard");
  SceneObject* button = World::Find("Panel/Button");
  ASSERT_NE(button, nullptr);
  Invoke(button->Get<Gun>()->fired);
  // One Invoke reaches two guns with different arguments; shots starts at 0, so 3 and 2 are the
  // counts passed to Fire.
  EXPECT_EQ(World::Find("Panel")->Get<Gun>()->shots, 3);
  EXPECT_EQ(World::Find("Soldier")->Get<Gun>()->shots, 2);
  // A field of a component of the template.
  EXPECT_EQ(World::Find("Soldier")->Get<Gun>()->speed, 9);
  EXPECT_EQ(button->Get<Gun>()->twin, World::Find("Soldier")->Get<Gun>());
  // Of several by one name, the nearest.
  EXPECT_EQ(World::Find("Houses/House2")->Get<Gun>()->owner,
            World::Find("Houses/House2/Door/Bell"));
}

TEST_F(Blueprints, MistakesNameFileLineAndWhatWasExpected) {
  LogRecorder log;
  World::LoadScene("Wrong");
  World::Step();
  for (const char* expected :
       {"<Gnu> is no component", "Gun has no field 'sped'", "expected 1 numbers",
        "nobody has the operation 'Fly'", "there is no object 'Nobody'",
        "there is no template 'Prefab/None'", "the template 'Prefab/Doll' contains itself"})
    ExpectError(expected, 1);
  EXPECT_EQ(log.Lines()[0].text, "loads the scene Wrong");
  EXPECT_EQ(log.Lines()[1].source, "content/Scene/Wrong.xml:3");
  ExpectError("'fast' is not a number", 1);
  World::LoadScene("Nowhere");
  World::Step();
  ExpectError("there is no such scene", 1);
}

}  // namespace
