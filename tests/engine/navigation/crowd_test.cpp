// Who walks where: the walkable mesh and the walkers on it, without any scene.
#include "engine/navigation/Crowd.h"

#include <gmock/gmock.h>

#include <cmath>
#include <filesystem>
#include <fstream>

#include "engine/platform/Files.h"
using glm::vec3;

namespace {

// 55 frames make one second, so Frames(55) moves a walker by its speed.
constexpr float kFrame = 1 / 55.0f;
// Takes half sizes: the ground box around y -1 with half height 1 has its top at y 0.
Volume Box(vec3 centre, vec3 half) { return {centre, glm::mat3(1), half, 0}; }

// A square of 60 with a wall across it that leaves a gap at one end.
class GrassField : public testing::Test {
 protected:
  static const std::vector<Volume>& Ground() {
    static const std::vector<Volume> v{Box({0, -1, 0}, {30, 1, 30})};
    return v;
  }
  static const std::vector<Volume>& Walls() {
    // Covers x from -30 to 20 and z from -1 to 1, so the only way across is the gap between x 20
    // and the field's edge at 30.
    static const std::vector<Volume> v{Box({-5, 2, 0}, {25, 2, 1})};
    return v;
  }
  // Each walker is allocated on its own, so the returned reference stays valid when the vector
  // grows. The fixture's destructor frees them.
  Walker& Add(vec3 position, float speed = 5) {
    walkers.push_back(new Walker);
    walkers.back()->position = position;
    walkers.back()->speed = speed;
    return *walkers.back();
  }
  void Frames(int count) {
    while (count-- > 0) crowd.Step(*mesh, walkers, kFrame);
  }
  ~GrassField() override {
    for (Walker* walker : walkers) delete walker;
  }

  std::unique_ptr<WalkableMesh> mesh = WalkableMesh::Bake(Ground(), Walls(), "");
  std::vector<Walker*> walkers;
  Crowd crowd;
};

}  // namespace

TEST_F(GrassField, WalksAtItsSpeedOnTheGroundAndStopsAtItsDistance) {
  Walker& walker = Add({0, 0, -20});
  walker.stoppingDistance = 2;
  walker.GoTo(*mesh, {10, 0, -20});
  Frames(55);
  EXPECT_NEAR(walker.position.x, 5, 0.01f);
  EXPECT_EQ(walker.position.y, 0);
  EXPECT_NEAR(glm::length(walker.velocity), 5, 0.01f);
  // Another full second would lead to x 10, but the walker halts 2 short of that goal, at 8.
  Frames(55);
  EXPECT_NEAR(walker.position.x, 8, 0.01f);
  EXPECT_EQ(walker.velocity, vec3(0));
}

TEST_F(GrassField, GoesRoundTheWallByTheShortestWay) {
  Walker& walker = Add({0, 0, -10});
  walker.GoTo(*mesh, {0, 0, 10});
  float gone = 0;
  for (int frame = 0; frame < 55 * 20 && glm::length(walker.position - vec3(0, 0, 10)) > 0.1f;
       ++frame) {
    const vec3 before = walker.position;
    Frames(1);
    gone += glm::length(walker.position - before);
    ASSERT_GT(Distance(Walls()[0], walker.position + vec3(0, 1, 0)), 0.2f);
  }
  // Round both edges, one unit off.
  const float shortest = glm::length(glm::vec2(21, 8)) * 2 + 4;
  // Passing one unit off the wall's end means a slant of 21 by 8 on each side, about 22.5 long,
  // and 4 straight past the end: about 49 in all.
  EXPECT_NEAR(gone, shortest, 1);
}

TEST_F(GrassField, EachGoesRoundTheWallAsFarFromItAsItLikesIfThereIsRoom) {
  const vec3 end(20.5f, 0, 0), goal(0, 0, 10);
  // The gap is 10 wide, so 0, 1 and 2 fit but 20 does not.
  for (const float room : {0, 1, 2, 20}) {  // the field ends after ten
    Walker& walker = Add({0, 0, -10});
    // All four start on the same spot; without a radius their bodies play no part in the
    // comparison.
    walker.radius = 0;
    walker.fromCorners = room;
    walker.GoTo(*mesh, goal);
  }
  std::vector<float> nearest(walkers.size(), 100);
  for (int frame = 0; frame < 55 * 12; ++frame) {
    Frames(1);
    for (size_t i = 0; i < walkers.size(); ++i)
      nearest[i] = std::min(nearest[i], glm::distance(walkers[i]->position, end));
  }
  for (size_t i = 0; i < walkers.size(); ++i) {
    EXPECT_LT(glm::distance(walkers[i]->position, goal), 0.1f);
    // For the first three the index equals the wished room, so walker 2 passes 2 units further out
    // than walker 0. The last one's wish cannot be met and it passes as close as walker 0.
    EXPECT_NEAR(nearest[i] - nearest[0], i < 3 ? i : 0, 0.6f);
  }
}

TEST_F(GrassField, GoalThatMovesEveryFrameIsFollowed) {
  // Starts 5 behind the goal and gains 6 - 2.75 = 3.25 units a second, so it catches up in about a
  // second and a half, provided that a new GoTo in each frame does not hold it up.
  Walker& walker = Add({-20, 0, -20}, 6);
  for (int frame = 0; frame < 55 * 6; ++frame) {
    walker.GoTo(*mesh, {-15 + frame * 0.05f, 0, -20});  // 2.75 units per second
    Frames(1);
  }
  EXPECT_NEAR(walker.position.x, -15 + 55 * 6 * 0.05f, 0.2f);
}

TEST_F(GrassField, WhoIsThrownBehindAWallComesBack) {
  Walker& inWall = Add({0, 0, -5});
  Walker& outside = Add({25, 0, 25});
  Frames(1);
  // Inside the wall, 0.6 from the face at z -1 and 1.4 from the other, so it must come out on the
  // nearer side with x unchanged.
  inWall.position = {-10, 1.5f, -0.4f};
  outside.position = {45, 3, 20};
  Frames(1);
  EXPECT_LT(inWall.position.z, -1);
  EXPECT_NEAR(inWall.position.x, -10, 0.01f);
  EXPECT_LT(outside.position.x, 30);
  EXPECT_EQ(outside.position.y, 0);
  Walker& faraway = Add({10000, 10000, 10000});
  Frames(1);
  // Too far from the mesh to be brought back: polygon 0 stands for no place on it, and the
  // position is left as it is.
  EXPECT_EQ(faraway.spot.polygon, 0u);
  EXPECT_EQ(faraway.position, vec3(10000));
}

// Whatever corner he runs into.
TEST_F(GrassField, AStepNeverLeadsAway) {
  std::vector<Volume> houses = Walls();
  for (int i = 0; i < 12; i++) {
    const float aslant = .3f * static_cast<float>(i);
    const glm::mat3 turn(vec3(std::cos(aslant), 0, -std::sin(aslant)), vec3(0, 1, 0),
                         vec3(std::sin(aslant), 0, std::cos(aslant)));
    // Two rows of six houses, 9 apart, each turned 0.3 radians further than the one before. House
    // 7, for example, stands at x -15, z 15.
    houses.push_back({{-24 + i % 6 * 9, 2, i < 6 ? -14 : 15}, turn, {3, 2, 2}, 0});
  }
  const auto town = WalkableMesh::Bake(Ground(), houses, "");
  for (const vec3 corner : town->Vertices())
    for (float way = 0; way < 6.2f; way += .2f) {
      Spot spot = town->Nearest(corner);
      for (int step = 0; step < 5; step++) {
        const vec3 from = spot.position, to = from + .6f * vec3(std::cos(way), 0, std::sin(way));
        spot = town->Walk(spot, to);
        // A step aims 0.6 away, so a walker that is blocked and stays put is still 0.6 from its
        // target. More than 0.65 means the step led away from it.
        ASSERT_LT(glm::distance(spot.position, to), .65f) << to.x << " " << to.z;
      }
    }
}

TEST_F(GrassField, CrowdSurroundsItsGoalWithoutStandingInEachOther) {
  for (int i = 0; i < 60; ++i) Add({-25 + i % 10, 0, -28 + i / 10});
  for (Walker* walker : walkers) walker->GoTo(*mesh, {10, 0, -15});
  Frames(55 * 20);
  int overlaps = 0, left = 0;
  for (Walker* a : walkers) {
    EXPECT_LT(glm::length(a->position - vec3(10, 0, -15)), 8);
    left += a->position.x < 10;
    // Comparing the addresses counts each pair once and leaves out a walker paired with itself.
    for (Walker* b : walkers) overlaps += a < b && glm::length(a->position - b->position) < 0.9f;
  }
  EXPECT_LE(overlaps, 3);
  // Of 60 walkers, between 16 and 44 must end up left of the goal, so a heap on the side they came
  // from fails.
  EXPECT_GT(left, 15);
  EXPECT_LT(left, 45);  // they came from the left and went round
}

TEST_F(GrassField, ABigOneGoesRoundThoseAboutAsBigAndStraightThroughSmallOnes) {
  for (const float inItsWay : {.9f, 1.9f}) {
    Walker& stands = Add({0, 0, -15}, 0);
    Walker& big = Add({-15, 0, -15.1f});
    stands.radius = inItsWay;
    big.radius = 2.5f;
    big.GoTo(*mesh, {15, 0, -15});
    float nearest = 100;
    for (int frame = 0; frame < 55 * 20; ++frame) {
      Frames(1);
      nearest = std::min(nearest, glm::distance(big.position, stands.position));
    }
    EXPECT_LT(glm::distance(big.position, big.goal.position), .1f) << inItsWay;
    // The small one is walked through, so the distance drops to about 0. The other is passed with
    // the bodies touching at most, 2.5 + 1.9 = 4.4 between the centres.
    EXPECT_NEAR(nearest, inItsWay < 1 ? 0 : 2.5f + inItsWay, .2f);
    // Both stay in the list until the test ends, so they are moved off the track and lose their
    // radius before the next round.
    stands.position = big.position = {0, 0, 20};
    stands.radius = big.radius = 0;
  }
}

TEST_F(GrassField, WhoeverIsStuckBehindBigOnesGoesRoundThemAll) {
  const vec3 prey{10, 0, -15};
  for (int start = 0; start < 20; ++start) {
    const size_t first = walkers.size();
    // The middle one is about 4.9 from each of the others, and two radii take 4.4 of that. The
    // remaining half unit is no way through for a body 5 wide.
    for (const vec3 place : {vec3(-5, 0, 0), {-3, 0, 4.5f}, {-3, 0, -4.5f}})
      Add(prey + place, 0).radius = 2.2f;
    Walker& big = Add({-10, 0, -15});
    big.radius = 2.5f;
    big.GoTo(*mesh, prey);
    Frames(55 * 12);
    EXPECT_LT(glm::distance(big.position, prey), 5) << start;
    // Only this round's walkers, from first on, need this: without radius and speed they no longer
    // stand in the way of later rounds.
    for (size_t i = first; i < walkers.size(); ++i) walkers[i]->radius = walkers[i]->speed = 0;
  }
}

TEST_F(GrassField, WhoeverMeetsBesideAWallGetsPast) {
  // The wall's faces are at z -1 and 1, so both lanes run 0.55 beside it. In each pair the two
  // start 8 apart on one line and want to change places.
  for (float z : {-1.55f, 1.55f})
    for (float x : {-20, -5, 10}) {
      Add({x - 4, 0, z}).GoTo(*mesh, {x + 4, 0, z});
      Add({x + 4, 0, z}).GoTo(*mesh, {x - 4, 0, z});
    }
  Frames(55 * 20);
  for (Walker* walker : walkers)
    EXPECT_LT(glm::length(walker->position - walker->goal.position), 1);
}

TEST_F(GrassField, BakedMeshIsReadBackUnlessItsFileIsBroken) {
  const auto folder = PrivateFolder() / "walkable";
  std::filesystem::create_directory(folder);
  WalkableMesh::Bake(Ground(), Walls(), folder);
  ASSERT_FALSE(std::filesystem::is_empty(folder));
  EXPECT_EQ(WalkableMesh::Bake(Ground(), Walls(), folder)->Vertices(), mesh->Vertices());
  // Opening for both reading and writing keeps the rest of the file. Six bytes are replaced at
  // offset 100, and Bake must then still deliver the right mesh.
  for (const auto& file : std::filesystem::directory_iterator(folder))
    std::fstream(file.path(), std::ios::in | std::ios::out | std::ios::binary)
        .seekp(100)
        .write("broken", 6);
  EXPECT_EQ(WalkableMesh::Bake(Ground(), Walls(), folder)->Vertices(), mesh->Vertices());
  std::filesystem::remove_all(folder);
}
