/*
 * Checks models from their recipe to the finished mesh: the parameters a recipe is written with,
 * the parts, points and clips of the model built from it, the poses its clips give, and the mesh
 * kept on disk. Model::Get supplies the model by name, parameters and worn pieces, and most tests
 * read the result directly. No graphics context is opened.
 */
#include "engine/render/Model.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/platform/Log.h"
#include "engine/render/Mesh.h"
#include "tests/support/ExpectError.h"

TEST(Recipes, HeroesAndZombiesHaveTheClipsThatTheRulesPlay) {
  const Model &gunner = Model::Get("gunner"), &zombie = Model::Get("zombie");
  for (const char* clip : {"idle", "walk", "run", "hold", "shoot", "throw", "hit", "die1", "die2",
                           "die3", "fall", "cheer", "levelup", "change", "skill", "parachute"})
    EXPECT_TRUE(gunner.FindClip(clip) && zombie.FindClip(clip)) << clip;
  for (const char* clip : {"attack", "gnaw", "climb", "drop", "cast", "slam", "roar", "charge",
                           "spin", "cleave", "leap", "burrow", "surface", "stab"})
    EXPECT_TRUE(zombie.FindClip(clip)) << clip;
}

TEST(Recipes, WordsAndNumbersReadTheirParameters) {
  const recipe::Parameters p = {
      {"level", "7"}, {"w", "2"}, {"half", "$w/2"}, {"coat", "tier$level"}};
  // Parameters are resolved inside one another: coat becomes tier$level and then tier7. In the sum
  // below, half is 2/2 = 1, so 1 + .5 * -(1 - 2) = 1.5.
  EXPECT_EQ(p.Word("a-$coat"), "a-tier7");
  EXPECT_FLOAT_EQ(p.Number("$half+.5*-(1-$w)"), 1.5f);
  EXPECT_TRUE(p.Holds("level>6"));
  EXPECT_FALSE(p.Holds("level<$w"));

  // Each names the other, so resolving must give up with one error per call instead of running
  // forever.
  const recipe::Parameters circle = {{"a", "$b"}, {"b", "$a"}};
  circle.Word("$a");
  circle.Number("$a");
  ExpectError("no parameter", 2);
}

TEST(Models, AMirroredPointKeepsItsHandedness) {  // else everything fired from it is inside out
  for (const auto& [name, point] : Model::Get("gunner", {{"two", "1"}}).points)
    EXPECT_GT(glm::determinant(glm::mat3(point.place)), 0) << name;
}

TEST(Models, WornPiecesReplaceTheSlotTheyName) {
  const size_t bare = Model::Get("gunner").parts.size();
  EXPECT_GT(Model::Get("gunner", {}, "gear1101").parts.size(), bare);
  // The same request gives the same object, and other worn pieces give another one, so what is
  // worn must be part of the key.
  EXPECT_NE(&Model::Get("gunner", {}, "gear1101"), &Model::Get("gunner"));
  EXPECT_EQ(&Model::Get("gunner", {}, "gear1101"), &Model::Get("gunner", {}, "gear1101"));
}

TEST(Models, BothHalvesOfAToolStayInItsHand) {
  const Model& gamer = Model::Get("gamer");
  const auto partsOf = [&](const char* bone) {
    const int number = gamer.skeleton.Find(BoneNumber(bone));
    return std::count_if(gamer.parts.begin(), gamer.parts.end(),
                         [&](const ModelPart& part) { return part.bone == number; });
  };
  EXPECT_EQ(partsOf("fore.L"), 2);  // sleeve and hand
  EXPECT_GT(partsOf("fore.R"), 6);
}

// The way from the key at 70 to the one at 20 leads over 100 and is 50 long. At 0, which is 100,
// 30 of it are done: 10 - 10 * 30 / 50 = 4. Without a loop the value stays at the nearest key's
// outside 20 to 70.
TEST(Clips, ALoopLeadsFromItsLastKeyToItsFirst) {
  const std::vector<ClipKey> keys = {{20, glm::vec3(0), Linear}, {70, glm::vec3(10), Linear}};
  for (const auto& [percent, loop, once] :
       {std::tuple{0.f, 4.f, 0.f}, {45.f, 5.f, 5.f}, {95.f, 5.f, 10.f}, {145.f, 5.f, 10.f}}) {
    EXPECT_FLOAT_EQ(ValueAt(keys, percent, true).x, loop) << percent;
    EXPECT_FLOAT_EQ(ValueAt(keys, percent, false).x, once) << percent;
  }
}

TEST(Clips, ALaterLayerReplacesOnlyItsOwnTracks) {
  const Model& gunner = Model::Get("gunner");
  const Skeleton& body = gunner.skeleton;
  Pose run, both;
  run.Rest(body);
  run.Lay(body, *gunner.FindClip("run"), 25);
  both = run;
  both.Lay(body, *gunner.FindClip("hold"), 0);
  const int leg = body.Find(BoneNumber("leg.L")), arm = body.Find(BoneNumber("arm.R"));
  // The leg must be exactly as running left it: a layer may not set bones that its clip has no
  // track for back to rest.
  EXPECT_EQ(both.Bones()[leg].turn, run.Bones()[leg].turn);
  EXPECT_NE(both.Bones()[arm].turn, run.Bones()[arm].turn);
}

TEST(Meshes, TheCacheGivesBackWhatWasMade) {
  const Model& model = Model::Get("zombie");
  const Mesh made = Mesh::Make(model, Detail::Battle);
  for (int pass = 0; pass < 2; pass++) {  // the second one comes from the disk for certain
    const Mesh loaded = Mesh::Load(model, Detail::Battle);
    EXPECT_EQ(loaded.indices, made.indices);
    EXPECT_EQ(loaded.vertices.size(), made.vertices.size());
    EXPECT_EQ(loaded.height, made.height);
    EXPECT_EQ(loaded.pieces.size(), made.pieces.size());
  }
  EXPECT_NEAR(made.height, 2.4f, 0.6f);
}
