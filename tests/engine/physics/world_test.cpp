// What touches what: shapes, queries, rays, contacts and characters, without any scene.
#include <gmock/gmock.h>

#include <random>

#include "engine/physics/Contacts.h"

using glm::vec3;
using testing::ElementsAre;

namespace {

// Takes half sizes, unlike the box colliders of a scene. The matrix is given column by column and
// turns about the y axis: at 90 degrees the box's x axis points to (0, 0, -1).
Volume Box(vec3 centre, vec3 half, float degrees = 0) {
  const float a = glm::radians(degrees);
  const glm::mat3 turn(vec3(std::cos(a), 0, -std::sin(a)), vec3(0, 1, 0),
                       vec3(std::sin(a), 0, std::cos(a)));
  return {centre, turn, half, 0};
}
// A segment with a rounding radius: radius 0.5 and height 2 leave a core of half length 0.5, and
// the rounding brings each end to 1 from the centre. The height must be at least twice the radius,
// or the core turns negative.
Volume Capsule(vec3 centre, float radius, float height) {
  return {centre, glm::mat3(1), vec3(0, height / 2 - radius, 0), radius};
}

// Objects are told apart by made-up addresses; the collision world never looks into them.
class Collisions : public testing::Test {
 protected:
  // Number 1 becomes address 16, and NumberOf shifts it back. Such a pointer may be compared but
  // never followed. Number 0 would be a null owner, so the tests count from 1.
  static SceneObject* Object(uint32_t number) {
    return reinterpret_cast<SceneObject*>(static_cast<uintptr_t>(number) << 4);
  }
  static uint32_t NumberOf(SceneObject* object) { return reinterpret_cast<uintptr_t>(object) >> 4; }

  // One number may be added several times: those bodies then share an owner and count as one
  // object. The body is taken by value, so the shared samples below stay as they are.
  BodyId Add(uint32_t number, Volume volume, Body like = {}) {
    like.owner = Object(number);
    like.number = number;
    like.volume = volume;
    const BodyId id = world.Add(like);
    world.Admit(id);
    return id;
  }
  std::vector<uint32_t> Within(vec3 centre, float radius, Filter filter = {}) {
    std::vector<SceneObject*> found;
    world.Touching(Volume::Sphere(centre, radius), filter, found);
    std::vector<uint32_t> numbers;
    for (SceneObject* object : found) numbers.push_back(NumberOf(object));
    return numbers;
  }
  std::vector<std::string> Step() {
    std::vector<std::string> told;
    contacts.Step([&](Contact contact, SceneObject& a, SceneObject& b) {
      // Indexed by the value of Contact, so the order of these names has to follow that of the
      // enum.
      static const char* kNames[] = {"enter", "stay", "exit"};
      told.push_back(std::string(kNames[int(contact)]) + " " + std::to_string(NumberOf(&a)) + " " +
                     std::to_string(NumberOf(&b)));
      // Runs while the contacts are still being gone through, which lets a test remove bodies in
      // the middle of a step.
      if (onContact) onContact(NumberOf(&a), NumberOf(&b));
    });
    return told;
  }

  // Has to be declared before the contacts, since members are initialised in this order and the
  // contacts are built on the world.
  CollisionWorld world;
  Contacts contacts{world};
  std::function<void(uint32_t, uint32_t)> onContact;
  const Body listener{.listens = true}, shot{.swept = true, .listens = true}, wall{.solid = true};
};

}  // namespace

TEST(Volumes, GapsOfAllShapes) {
  // The columns send the local y axis to -x, which lays the capsule's length along x: 2 of core
  // and 0.5 of rounding to either side.
  const Volume tilted{
      {0, 0, 0}, glm::mat3(vec3(0, 1, 0), vec3(-1, 0, 0), vec3(0, 0, 1)), {0, 2, 0}, 0.5f};
  // Each gap is worked out by hand. For the two upright capsules, the cores span y = 0.5 to 1.5
  // and 2 to 3, so they are 0.5 apart in height and 3 to the side: sqrt(9.25), less two radii of
  // 0.5. A box turned by 45 degrees reaches out sqrt(2) instead of 1.
  const struct {
    Volume a, b;
    float gap;
  } cases[] = {
      {Volume::Sphere({0, 0, 0}, 1), Volume::Sphere({0, 3, 0}, 1), 1},
      {Volume::Sphere({0, 5, 0}, 1), Box({0, 0, 0}, {9, 1, 9}), 3},
      {Capsule({0, 1, 0}, 0.5f, 2), Capsule({3, 2.5f, 0}, 0.5f, 2), std::sqrt(9.25f) - 1},
      {Capsule({0, 1, 0}, 0.5f, 2), Box({4, 0, 0}, {1, 8, 1}, 45), 4 - std::sqrt(2.0f) - 0.5f},
      {Box({0, 0, 0}, {1, 1, 1}), Box({4, 0, 0}, {1, 1, 1}), 2},
      {Box({0, 0, 0}, {1, 1, 1}), Box({4, 0, 0}, {1, 1, 1}, 45), 3 - std::sqrt(2.0f)},
      {tilted, Capsule({4, 0, 0}, 0.5f, 2), 1},  // lies along x, 2.5 to either side
  };
  for (const auto& c : cases) {
    EXPECT_NEAR(Gap(c.a, c.b), c.gap, 0.001f);
    // The order of the two must not matter, though each shape may stand on either side.
    EXPECT_NEAR(Gap(c.b, c.a), c.gap, 0.001f);
  }
  // For shapes that overlap only the sign is settled, not how deep they are in each other.
  EXPECT_LE(Gap(Box({0, 0, 0}, {1, 1, 1}), Box({1, 1, 0}, {1, 1, 1}, 30)), 0);
}

// The order comes from the body's number and not from the order of adding: 3 comes before 7 here
// although it was added later. Object 7 has two bodies in reach and is still named once.
TEST_F(Collisions, AnswersOncePerObjectInTheOrderOfCreation) {
  Add(7, Volume::Sphere({1, 0, 0}, 1));
  Add(3, Volume::Sphere({-1, 0, 0}, 1));
  Add(7, Volume::Sphere({0, 0, 1}, 1));
  const BodyId far = Add(5, Volume::Sphere({50, 0, 0}, 1));
  EXPECT_THAT(Within({0, 0, 0}, 2), ElementsAre(3, 7));
  world.Move(far, Volume::Sphere({0, 0, 0}, 1));  // seen where it stands now
  EXPECT_THAT(Within({0, 0, 0}, 2), ElementsAre(3, 5, 7));
  world.Remove(far);
  EXPECT_THAT(Within({0, 0, 0}, 2), ElementsAre(3, 7));
}

TEST_F(Collisions, TowerIsFoundOnBothItsLayersOnce) {
  // The layer is an index, while also_on is a mask of further layers. Object 1 is on 13 and 14 at
  // once and must not come twice when both are asked for.
  Add(1, Volume::Sphere({0, 0, 0}, 1), {.layer = 13, .also_on = 1 << 14, .tag = 2});
  Add(2, Volume::Sphere({0, 0, 0}, 1), {.layer = 14, .tag = 1});
  EXPECT_THAT(Within({0, 0, 0}, 1, {1 << 13}), ElementsAre(1));
  EXPECT_THAT(Within({0, 0, 0}, 1, {1 << 14}), ElementsAre(1, 2));
  EXPECT_THAT(Within({0, 0, 0}, 1), ElementsAre(1, 2));
  // The second part of the filter is a mask of tags: bit 1 admits tag 1, which only object 2 has.
  EXPECT_THAT(Within({0, 0, 0}, 1, {~0u, 1 << 1}), ElementsAre(2));
}

TEST_F(Collisions, RaysStopAtWhatIsSolidButNotWhereTheyStart) {
  Add(1, Capsule({0, 1, 0}, 0.5f, 2), wall);  // the one who looks
  Add(2, Volume::Sphere({3, 1, 0}, 1));       // a zone
  Add(3, Box({10, 0, 0}, {1, 5, 5}), wall);
  Add(4, Box({6, 0, 0}, {1, 5, 5}, 45), wall);
  std::vector<RayHit> hits;
  // The direction has length 2, yet distances come out in units of the world: the near face of box
  // 3 is at 10 - 1 = 9. The ray starts inside capsule 1, which is left out, and passes the zone
  // because that is not solid.
  world.Along({0, 1, 0}, {2, 0, 0}, 20, {}, hits);
  ASSERT_EQ(hits.size(), 2u);
  EXPECT_EQ(NumberOf(hits[0].object), 4u);
  EXPECT_NEAR(hits[1].distance, 9, 0.001f);
  EXPECT_NEAR(hits[1].point.x, 9, 0.001f);
  // Ends just short of the face at 9, so only the turned box is left. The same vector is passed
  // again and must hold the new hits alone.
  world.Along({0, 1, 0}, {1, 0, 0}, 8.9f, {}, hits);
  EXPECT_EQ(hits.size(), 1u);

  Add(5, Box({0, -1, 0}, {100, 1, 100}), wall);  // grazing the ground at half a degree
  // Starting 0.5 above the ground's top and falling 0.5 in every 57.3 along z, the ray lands at
  // -20 + 57.3 = 37.3.
  world.Along({-20, 0.5f, -20}, glm::normalize(vec3(0, -0.5f, 57.3f)), 100, {}, hits);
  ASSERT_EQ(hits.size(), 1u);
  EXPECT_NEAR(hits[0].point.z, 37.3f, 0.1f);
}

// Contacts belong to pairs of objects, not of bodies. Object 1 has two zones; its touch with the
// hero lasts until the last of them lets go, and is told once a step however many bodies overlap.
TEST_F(Collisions, ContactEntersStaysAndExitsOncePerPair) {
  const BodyId zone = Add(1, Volume::Sphere({0, 0, 0}, 2), listener);
  Add(1, Volume::Sphere({0, 0, 1}, 2), listener);
  const BodyId hero = Add(2, Capsule({9, 0, 0}, 0.5f, 2));
  Add(3, Capsule({9, 0, 0}, 0.5f, 2));  // touches the hero, but neither of them listens
  EXPECT_THAT(Step(), ElementsAre());
  world.Move(hero, Capsule({1, 0, 0}, 0.5f, 2));
  EXPECT_THAT(Step(), ElementsAre("enter 1 2"));
  EXPECT_THAT(Step(), ElementsAre("stay 1 2"));
  world.Move(zone, Volume::Sphere({50, 0, 0}, 2));  // the other collider still touches
  EXPECT_THAT(Step(), ElementsAre("stay 1 2"));
  world.Move(hero, Capsule({9, 0, 0}, 0.5f, 2));
  EXPECT_THAT(Step(), ElementsAre("exit 1 2"));
  EXPECT_THAT(Step(), ElementsAre());
}

// A body that is removed leaves without an exit, and a new one of the same object in the same
// place enters afresh.
TEST_F(Collisions, WhoVanishesDoesNotPart) {
  Add(1, Volume::Sphere({0, 0, 0}, 2), listener);
  const BodyId hero = Add(2, Volume::Sphere({0, 0, 0}, 1));
  EXPECT_THAT(Step(), ElementsAre("enter 1 2"));
  world.Remove(hero);
  EXPECT_THAT(Step(), ElementsAre());
  Add(2, Volume::Sphere({0, 0, 0}, 1));  // shown again
  EXPECT_THAT(Step(), ElementsAre("enter 1 2"));
}

// Numbers 10 to 14 stand at z = 20, 17, 14, 11 and 8, so the way from 0 to 30 meets them in the
// reverse order of their making.
TEST_F(Collisions, ShotHitsTheNearestAndNobodyBehindIt) {
  for (uint32_t i = 0; i < 5; ++i)
    Add(10 + i, Capsule({0, 1, 20 - 3.0f * i}, 0.5f, 2), listener);  // the last one stands nearest
  const BodyId bullet = Add(2, Volume::Sphere({0, 1, 0}, 0.1f), shot);
  // Gives the bullet a first place from which the next step can sweep.
  EXPECT_THAT(Step(), ElementsAre());
  world.Move(bullet, Volume::Sphere({0, 1, 30}, 0.1f));
  onContact = [&](uint32_t a, uint32_t b) {
    // Number 14 is let through; the removal comes at 13, and from then on 12, 11 and 10 must hear
    // nothing although the way crosses them too.
    if (b != 14) world.Remove(bullet);
  };  // pierces the first one
  EXPECT_THAT(Step(), ElementsAre("enter 2 14", "enter 2 13"));
  onContact = {};
  EXPECT_THAT(Step(), ElementsAre());

  Add(2, Volume::Sphere({0, 1, 30}, 0.1f), shot);  // from the pool: its old way is forgotten
  EXPECT_THAT(Step(), ElementsAre());
}

// Whatever part of the way leads into a wall is lost and the rest is kept, however long the step
// is compared with the wall's thickness.
TEST_F(Collisions, CharactersSlideAlongWallsAndNeverThrough) {
  Add(1, Box({0, -1, 0}, {100, 1, 100}), wall);     // the ground
  Add(2, Box({5, 2, 0}, {0.1f, 2, 50}), wall);      // a thin wall
  Add(3, Box({0, 2, 10}, {50, 2, 0.5f}, 0), wall);  // makes a corner with it
  Add(4, Capsule({2, 1, 0}, 0.5f, 2), {.solid = true, .character = true});
  // The hero is never added to the world: Slide only takes its shape, and returns the way it may
  // go, which the caller adds.
  Body hero{.number = 9, .volume = Capsule({0, 1, 0}, 0.5f, 2), .solid = true, .character = true};
  const auto walk = [&](vec3 way) {
    hero.volume.centre += world.Slide(hero, way, {});
    return hero.volume.centre;
  };

  // The other character stands 1.41 from this diagonal, more than the two radii together, so the
  // whole way is open.
  const vec3 along = walk({3, 0, 3});  // free
  EXPECT_EQ(along, vec3(3, 1, 3));
  const vec3 slid = walk({30, 0, 2});  // however fast
  // The wall's face is at 5 - 0.1 = 4.9 and the hero's radius is 0.5. The step of 30 ends there,
  // while its 2 along z are kept.
  EXPECT_NEAR(slid.x, 4.4f, 0.001f);
  EXPECT_NEAR(slid.z, 5, 0.1f);
  const vec3 corner = walk({10, 0, 10});
  EXPECT_NEAR(corner.x, 4.4f, 0.001f);
  // The second wall's face is at 10 - 0.5 = 9.5, less the radius again. Both walls hold at once.
  EXPECT_NEAR(corner.z, 9, 0.001f);
  EXPECT_EQ(corner.y, 1);
}

// The first wall ends at x = -0.4 and the turned box begins at 1.2 - 0.71 = 0.49. The hero is 1
// wide, so no size of step may work him through.
TEST_F(Collisions, NobodySqueezesThroughWhatIsTooNarrowHoweverHeSteps) {
  Add(1, Box({-2, 1, 0}, {1.6f, 1, 20}), wall);
  Add(2, Box({1.2f, 1, 0}, {.5f, 1, .5f}, 45), wall);  // its corner is 0.9 away from the first
  Body hero{.number = 9, .volume = Capsule({0, 1, 0}, .5f, 2), .solid = true, .character = true};
  for (const float step : {.05f, .13f, .27f, 1.f}) {
    const auto walkFrom = [&](float start, vec3 way) {
      hero.volume.centre = {0, 1, start};
      for (int i = 0; i < 100; i++) hero.volume.centre += world.Slide(hero, way * step, {});
      return hero.volume.centre.z;
    };
    // Even the smallest step adds up to 5 units in 100 tries, enough to reach z = 2 if the gap let
    // him pass.
    EXPECT_LT(walkFrom(-3, {0, 0, 1}), 0) << step;
    // He starts stuck between the two and must still be able to walk off backwards.
    EXPECT_LT(walkFrom(0, {0, 0, -1}), -3) << step << ": put there, he gets out";
  }
}

// The trees against the plain way: ask everyone.
TEST_F(Collisions, CrowdInMotionIsFoundCompletely) {
  // The fixed seed brings the same crowd back on each run, so a failure can be repeated.
  std::mt19937 random(7);
  std::uniform_real_distribution<float> place(-40, 40), step(-2, 2);
  std::vector<vec3> at;
  std::vector<BodyId> ids;
  for (uint32_t i = 0; i < 300; ++i) {
    at.push_back({place(random), 0, place(random)});
    ids.push_back(Add(i + 1, Volume::Sphere(at[i], 0.5f), {.layer = uint8_t(i % 3)}));
  }
  for (int round = 0; round < 50; ++round) {
    std::vector<uint32_t> expected;
    for (uint32_t i = 0; i < 300; ++i) {
      at[i] += vec3(step(random), 0, step(random));
      world.Move(ids[i], Volume::Sphere(at[i], 0.5f));
      // A sphere of radius 0.5 touches the one of radius 15 up to a distance of 15.5. Walking i
      // upwards gives the order in which the world answers.
      if (glm::length(at[i]) <= 15.5f) expected.push_back(i + 1);
    }
    ASSERT_EQ(Within({0, 0, 0}, 15), expected);
  }
}
