// Colliders and walkers in a running scene: what the game's rules count on.
#include <gmock/gmock.h>

#include "engine/navigation/Agent.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Log that all witnesses share, in the order things happened. It is a global, so it outlives each
// test and has to be emptied by SetUp and by Frames.
std::vector<std::string> told;

// Writes one line for its start and one for each touch that begins or ends. A contact that merely
// goes on leaves no line, so a quiet frame yields an empty log.
struct TouchWitness : Component {
  void (*onEnter)(TouchWitness& self, SceneObject& other) = nullptr;
  void Started() override { told.push_back(object->name + " started"); }
  void TriggerEnter(SceneObject& other) override {
    told.push_back(object->name + " enter " + other.name);
    // Called after the line is written, so a callback that destroys this very object still leaves
    // its own touch in the log.
    if (onEnter) onEnter(*this, other);
  }
  void TriggerExit(SceneObject& other) override {
    told.push_back(object->name + " exit " + other.name);
  }
};
REGISTER(TouchWitness, Component)

struct TouchShot : TouchWitness {  // flies 100 units per second
  void Update() override { object->Move({0, 0, 100 * Time::delta}); }
};
REGISTER(TouchShot, TouchWitness)

struct Scene : testing::Test {
  void SetUp() override { told.clear(); }
  void TearDown() override { World::Reset(); }

  template <class C>
  static SceneObject* New(const char* name, vec3 at, const char* tag = "Untagged",
                          int layer = Layer::Default) {
    // The component goes on last, when place, tag and layer are already set. What a test writes to
    // the object afterwards therefore counts as a later change.
    SceneObject* object = World::New(name);
    object->SetPosition(at);
    object->SetTag(tag);
    object->SetLayer(layer);
    object->Add<C>();
    return object;
  }
  // The ground is 1 thick and centred at -0.5, so its top lies at y = 0. The house fills -4 to 4
  // in x and z and 0 to 4 in y, right across the straight way along z = 0.
  static void Ground() {
    New<BoxCollider>("ground", {0, -0.5f, 0}, "Untagged", Layer::Grounds)
        ->Get<BoxCollider>()
        ->size = {60, 1, 60};
    SceneObject* house = New<BoxCollider>("house", {0, 2, 0}, "Untagged", Layer::TransparentObj);
    house->Get<BoxCollider>()->size = {8, 4, 8};
  }
  static std::vector<std::string> Within(vec3 centre, float radius, Who who) {
    std::vector<SceneObject*> found;
    Physics::Sphere(centre, radius, who, found);
    std::vector<std::string> names;
    for (SceneObject* object : found) names.push_back(object->name);
    return names;
  }
  // The log is emptied first, so the answer covers these frames alone. It is a copy, and the
  // global keeps the same lines until the next call.
  static std::vector<std::string> Frames(int count) {
    told.clear();
    while (count-- > 0) World::Step();
    return told;
  }
};

}  // namespace

// After the one step at the start no frame passes any more: each query has to see the moves, tags,
// layers, switches and removals written just before it.
TEST_F(Scene, QueriesSeeEverythingAsItIsNow) {
  SceneObject* hero = New<CapsuleCollider>("hero", {5, 0, 0}, "Player", Layer::Player);
  // A second collider on the same object. The hero must still be named once per query.
  hero->Add<SphereCollider>();
  SceneObject* tower = New<SphereCollider>("tower", {5, 0, 0}, "DefenseTower", Layer::DefenseTower);
  // The tower's own layer is DefenseTower; through this field a query for the Player layer finds
  // it too.
  tower->Get<Collider>()->also_on = Layer::Player;
  SceneObject* arm = World::New("arm", tower);
  // Three units from its parent, so the arm is at (5, 0, 3) and out of reach of the queries with
  // radius 1 around the tower.
  arm->SetLocalPosition({0, 0, 3});
  arm->Add<SphereCollider>();
  World::Step();
  EXPECT_THAT(Within({5, 0, 0}, 1, kAllLayers), ElementsAre("hero", "tower"));
  EXPECT_THAT(Within({5, 0, 0}, 1, MaskOf(Layer::Player)), ElementsAre("hero", "tower"));
  EXPECT_THAT(Within({5, 0, 0}, 1, {"Player", "Monster"}), ElementsAre("hero"));

  tower->SetPosition({20, 0, 0});  // all in one frame; the arm moves along
  hero->SetTag("Untagged");
  hero->SetLayer(Layer::Grounds);
  EXPECT_THAT(Within({5, 0, 0}, 1, "Player"), IsEmpty());
  EXPECT_THAT(Within({5, 0, 0}, 1, MaskOf(Layer::Grounds)), ElementsAre("hero"));
  // Nobody moved the arm itself: the parent went to x = 20 and the child's collider is found at 20
  // + 0, 0 + 3.
  EXPECT_THAT(Within({20, 0, 3}, 0.1f, kAllLayers), ElementsAre("arm"));

  tower->Show(false);
  // Hiding the parent takes the child's collider out as well, though the arm was never switched
  // off.
  EXPECT_THAT(Within({20, 0, 3}, 5, kAllLayers), IsEmpty());
  tower->Show(true);
  // Only this one collider goes; its object stays on, and so does the tower's collider.
  arm->Get<Collider>()->Enable(false);
  EXPECT_THAT(Within({20, 0, 3}, 5, kAllLayers), ElementsAre("tower"));
  World::Destroy(tower);
  EXPECT_THAT(Within({20, 0, 3}, 5, kAllLayers), IsEmpty());
}

// An object made during the physics steps lies on the mine from its first moment, yet no touch may
// reach either side before its Started has run.
TEST_F(Scene, NobodyTouchesBeforeItStarted) {
  New<SphereCollider>("mine", {0, 0, 0})->Add<TouchWitness>();
  // Lets the mine start, so that its own line falls out of the log when Frames clears it below.
  Frames(3);
  // Static because methods of a local struct cannot reach the ordinary locals of the function
  // around it. It also keeps the maker from making a second zombie.
  static SceneObject* made;
  struct Maker : Component {  // makes a zombie on the mine in the middle of the physics steps
    void PhysicsStep() override {
      if (!made) (made = New<SphereCollider>("zombie", {0, 0, 0}))->Add<TouchWitness>();
    }
  };
  // A static is initialised once per process, so a repeated run of this test does not register the
  // class a second time.
  static const bool known = engine_detail::Register<Maker, Component>("Maker");
  ASSERT_TRUE(known);
  World::New("maker")->Add<Maker>();
  EXPECT_THAT(Frames(5), ElementsAre("zombie started", "mine enter zombie", "zombie enter mine"));
}

// A touch ends with an exit only if the two moved apart. Being hidden or destroyed ends it
// silently, and being shown again in the same place begins a new one.
TEST_F(Scene, OnlyThoseWhoReallyPartAreToldSo) {
  SceneObject* zone = New<SphereCollider>("zone", {0, 0, 0});
  zone->Add<TouchWitness>();
  SceneObject* hero = New<CapsuleCollider>("hero", {0, 0, 0});
  Frames(4);
  // The hero carries no witness, so only the zone's side of the touch is written.
  EXPECT_THAT(told, ElementsAre("zone started", "zone enter hero"));
  zone->Get<TouchWitness>()->Enable(false);  // contacts go on without the component's own steps
  hero->SetPosition({9, 0, 0});
  EXPECT_THAT(Frames(2), ElementsAre("zone exit hero"));
  hero->SetPosition({0, 0, 0});
  EXPECT_THAT(Frames(2), ElementsAre("zone enter hero"));
  hero->Show(false);
  EXPECT_THAT(Frames(2), IsEmpty());
  hero->Show(true);
  EXPECT_THAT(Frames(3), ElementsAre("zone enter hero"));
  World::Destroy(hero);
  EXPECT_THAT(Frames(2), IsEmpty());
}

// The zombies stand at z = 9, 8.3, 7.6 and 6.9. The bullet covers about 1.8 units a frame, more
// than the 0.7 between them, so one step can reach several; they must be taken by distance and not
// by age.
TEST_F(Scene, OneBulletOneEnemy) {
  for (int i = 0; i < 4; ++i)
    New<CapsuleCollider>(("zombie" + std::to_string(i)).c_str(), {0, 0, 9 - 0.7f * i})
        ->Add<TouchWitness>();
  SceneObject* bullet = New<SphereCollider>("bullet", {0, 0, 0});
  bullet->Get<SphereCollider>()->radius = 0.1f;
  // Touches are looked for along the whole way since the last step and not just where the bullet
  // ends up.
  bullet->Get<SphereCollider>()->swept = true;
  bullet->Add<TouchShot>()->onEnter = [](TouchWitness& self, SceneObject&) {
    // The bullet is gone in the middle of its step, so whoever stands further along the same way
    // must hear nothing.
    World::Destroy(self.object);
  };
  Frames(20);
  EXPECT_THAT(told, testing::Contains("bullet enter zombie3"));  // the nearest, though made last
  EXPECT_EQ(std::count_if(told.begin(), told.end(),
                          [](const auto& line) { return line.starts_with("bullet enter"); }),
            1);
}

// The way of a swept body must begin anew when it is shown. Measured from the old place at 0 to
// the new one at 40, it would run through the zombie at 20.
TEST_F(Scene, ShotFromThePoolForgetsItsOldPlace) {
  New<CapsuleCollider>("zombie", {0, 0, 20});
  SceneObject* bullet = New<SphereCollider>("bullet", {0, 0, 0});
  bullet->Get<Collider>()->swept = true;
  bullet->Add<TouchWitness>();
  Frames(3);
  bullet->Show(false);
  bullet->Show(true);
  bullet->SetPosition({0, 0, 40});  // beyond the zombie, written after it was shown
  EXPECT_THAT(Frames(5), IsEmpty());
}

// Each gun fires from another part of the frame. The zombie fills z = 0.5 to 1.1 and the bullet
// flies about 1.8 a frame, so after one move it is already past: only a way that begins at the
// muzzle touches the zombie.
TEST_F(Scene, AShotFiredInAnyPartOfTheFrameHitsWhoStandsBeforeTheMuzzle) {
  static SceneObject* bullet;
  static bool isLoaded = false;
  static const auto fire = [] {
    // Takes the shot and empties the gun in one go, so the calls of later frames do nothing until
    // it is loaded again.
    if (!std::exchange(isLoaded, false)) return;
    bullet->Show(true);
    bullet->SetPosition({0, 0, 0});
  };
  struct FromUpdate : Component {
    void Update() override { fire(); }
  };
  struct FromPhysicsStep : Component {
    void PhysicsStep() override { fire(); }
  };
  struct FromRoutine : Component {
    void Update() override {
      // Begins the routine anew whenever it has ended. Its shot falls after NextFrame, in the part
      // of a frame where routines are resumed.
      if (!IsRoutineRunning(&FromRoutine::Fire)) StartRoutine(&FromRoutine::Fire);
    }
    Routine Fire() {
      co_await NextFrame();
      fire();
    }
  };
  static const bool known =
      engine_detail::Register<FromUpdate, Component>("FromUpdate") &&
      engine_detail::Register<FromPhysicsStep, Component>("FromPhysicsStep") &&
      engine_detail::Register<FromRoutine, Component>("FromRoutine");
  ASSERT_TRUE(known);
  for (const char* gun : {"FromUpdate", "FromPhysicsStep", "FromRoutine"}) {
    // SetUp runs once for the whole test, so each gun has to clear the world of the one before.
    World::Reset();
    World::New("shooter")->Add(*FindClass(gun));  // older than its bullet: that moves after it
    New<SphereCollider>("zombie", {0, 0, 0.8f})->Get<SphereCollider>()->radius = 0.3f;
    bullet = New<SphereCollider>("bullet", {0, 0, 50});
    bullet->Get<SphereCollider>()->radius = 0.1f;
    bullet->Get<SphereCollider>()->swept = true;
    bullet->Add<TouchShot>();
    Frames(3);
    bullet->Show(false);  // back in the pool
    isLoaded = true;
    while (!bullet->IsOn()) World::Step();
    // Frames empties the log first, so the touch has to be told in one of the three frames after
    // the one that fired.
    EXPECT_THAT(Frames(3), testing::Contains("bullet enter zombie")) << gun;
  }
}

// Another component's word on the position beats the agent's, even in the air or inside a wall.
// Once nobody writes any more, the agent returns to the mesh and finishes its way.
TEST_F(Scene, WrittenPositionStandsToTheEndOfTheFrame) {
  Ground();
  SceneObject* zombie = New<Agent>("zombie", {-20, 0, 0});
  Agent& agent = *zombie->Get<Agent>();
  EXPECT_TRUE(agent.OnMesh());  // in the very call that made it
  agent.speed = 5;
  agent.SetDestination({20, 0, 0});
  EXPECT_GT(agent.RemainingDistance(), 40);  // round the house
  Frames(22);
  // At speed 5, two units take 0.4 seconds, which 22 frames make up: 55 frames a second.
  EXPECT_NEAR(glm::length(zombie->Position() - vec3(-20, 0, 0)), 2, 0.01f);
  EXPECT_NEAR(glm::length(zombie->Forward() - glm::normalize(zombie->Position() - vec3(-20, 0, 0))),
              0, 0.05f);

  struct Thrown : Component {  // an arc that ends inside the house
    vec3 to{-12, 3, 0};
    void Update() override { object->SetPosition(to); }
  };
  static const bool known = engine_detail::Register<Thrown, Component>("Thrown");
  ASSERT_TRUE(known);
  zombie->Add<Thrown>();
  Frames(2);
  EXPECT_EQ(zombie->Position(), vec3(-12, 3, 0));
  zombie->Get<Thrown>()->to = {-3, 1, 1};
  Frames(1);
  EXPECT_EQ(zombie->Position(), vec3(-3, 1, 1));
  // With the writer off, even a stopped agent is put back on the mesh: down to y = 0 and out of
  // the house through its nearest side, x = -4.
  zombie->Get<Thrown>()->Enable(false);
  agent.isStopped = true;
  Frames(1);
  EXPECT_EQ(zombie->Position().y, 0);
  EXPECT_LT(zombie->Position().x, -4);
  agent.isStopped = false;
  // Twelve seconds at speed 5 are 60 units, ample for the rest of the way round the house.
  Frames(55 * 12);
  EXPECT_NEAR(glm::length(zombie->Position() - vec3(20, 0, 0)), 0, 0.1f);
}

TEST_F(Scene, RoadblockClosesTheWayAtOnce) {
  Ground();
  // At z = -20 the house, which ends at z = -4, is not in the way, so the first distance is the
  // plain 20.
  SceneObject* zombie = New<Agent>("zombie", {-10, 0, -20});
  Agent& agent = *zombie->Get<Agent>();
  agent.SetDestination({10, 0, -20});
  EXPECT_NEAR(agent.RemainingDistance(), 20, 0.01f);
  SceneObject* block =
      New<BoxCollider>("roadblock", {0, 1, -20}, "Untagged", Layer::TransparentObj);
  block->Get<BoxCollider>()->size = {1, 2, 10};  // written after it was added
  Frames(1);
  // The block reaches from z = -25 to -15. Round its end the way is 2 * sqrt(9.5² + 5²) + 1, about
  // 22.5, even for a walker without width.
  EXPECT_GT(agent.RemainingDistance(), 21);  // still on its way to the same point
  block->Get<BoxCollider>()->size.y = 0.2f;
  block->SetPosition({0, 0.1f, -20});
  block->Show(false);
  block->Show(true);  // now a kerb, which stops nobody
  Frames(1);
  // The way is straight again, and the agent has already walked a little of its 20.
  EXPECT_LT(agent.RemainingDistance(), 20);
}

// Tile 7 lies at (6, 0, 12) on the board. Half the scale makes that (3, 0, 6), the half turn (-3,
// 0, -6), and the board's place (97, -50, 1), straight below the ray. The tile is then 0.1 thick,
// so its top is 50 - 0.05 away.
TEST_F(Scene, RayFindsTheTileOfABoardThatIsMovedScaledAndTurned) {
  SceneObject* board = World::New("board");
  for (int i = 0; i < 9; ++i) {
    SceneObject* tile = World::New("tile" + std::to_string(i), board);
    tile->SetLocalPosition({i % 3 * 6, 0, i / 3 * 6});
    tile->Add<BoxCollider>()->size = {5.5f, 0.2f, 5.5f};
  }
  World::Step();
  board->SetPosition({100, -50, 7});
  board->SetScale(0.5f);
  board->SetEuler({0, 180, 0});
  const auto hit = Physics::Ray({100 - 3, 0, 7 - 6}, {0, -1, 0});
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->object->name, "tile7");
  EXPECT_NEAR(hit->distance, 49.95f, 0.001f);
}

// Asked to walk first with no ground in the world and then with ground far out of reach, the agent
// must neither move nor report a distance.
TEST_F(Scene, AgentsWithoutAMeshStayQuiet) {
  SceneObject* preview = New<Agent>("preview", {10000, 10000, 10000});
  preview->Get<Agent>()->SetDestination({0, 0, 0});
  Frames(3);
  Ground();
  preview->Get<Agent>()->SetDestination({0, 0, 0});
  Frames(3);
  EXPECT_FALSE(preview->Get<Agent>()->OnMesh());
  EXPECT_EQ(preview->Get<Agent>()->RemainingDistance(), 0);
  EXPECT_EQ(preview->Position(), vec3(10000));
}

TEST_F(Scene, FollowerWalksToAMovingTargetAndLetsGo) {
  Ground();
  SceneObject *hero = New<PathFollower>("hero", {-20, 0, -10}), *slot = World::New("slot");
  PathFollower& follower = *hero->Get<PathFollower>();
  follower.target = slot;
  follower.speed = 10;
  for (int i = 0; i < 110; ++i) {
    slot->SetPosition({-20 + i * 0.1f, 0, -10});
    World::Step();
  }
  // The slot's last place is -20 + 109 * 0.1 = -9.1. It moves 5.5 units a second, so a follower
  // with speed 10 can keep up; the margin allows for some lag.
  EXPECT_NEAR(hero->Position().x, -9.1f, 0.8f);
  follower.canMove = false;  // now the captain: the stick moves it, at any height
  hero->SetPosition({-9, 0.5f, -12});
  Frames(3);
  // The target is still set, but the follower may neither walk to it nor pull the hero down to the
  // ground.
  EXPECT_EQ(hero->Position(), vec3(-9, 0.5f, -12));
}
