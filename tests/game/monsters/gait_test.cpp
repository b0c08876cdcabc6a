// Nobody skates: the feet of whoever walks or runs hold the ground.
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/navigation/Agent.h"
#include "engine/render/Figure.h"
#include "tests/support/Street.h"

namespace {

constexpr float kFootIsUp = .16f;  // lower than this a foot is on the ground

struct Goer {
  const char* model;
  int row;
  float away;
};

class Gaits : public StreetOfWounds, public testing::WithParamInterface<Goer> {};

std::string ClipOf(const SceneObject& body) {
  if (const Animator* animator = body.Below<Animator>()) return animator->State();
  return body.Get<ClipPlayer>()->clip;
}

}  // namespace

TEST_P(Gaits, FeetHoldTheGround) {
  const Goer& who = GetParam();
  SceneObject* made = Spawner().Send(LoadTemplate(std::string("Prefab/Monster/") + who.model),
                                     CaptainPlace() + vec3(0, 0, who.away), who.row);
  ComeOut();
  const Figure& figure = *made->Below<Figure>();
  const float scale = figure.Toy().skeleton.scale * figure.object->WorldScale().y;
  vec3 foot = figure.PointAt("foot"), body = made->Position();
  std::string before;  // between two clips the feet are set anew
  float slid = 0, gone = 0;
  for (int frame = 0; frame < 150; frame++) {
    drive::Frames(1);
    const vec3 nextFoot = figure.PointAt("foot"), nextBody = made->Position();
    const std::string clip = ClipOf(*made);
    const bool goes = clip == "Walk" || clip == "Run" || clip == "Charge";
    if (goes && clip == before && std::max(foot.y, nextFoot.y) < kFootIsUp * scale) {
      slid += glm::length(vec2(nextFoot.x - foot.x, nextFoot.z - foot.z));
      gone += glm::distance(nextBody, body);
    }
    foot = nextFoot, body = nextBody, before = clip;
  }
  ASSERT_GT(gone, 2);
  EXPECT_LT(slid / gone, .35f);
}

INSTANTIATE_TEST_SUITE_P(
    All, Gaits,
    testing::Values(Goer{"Monster_1001", 1001, 32}, Goer{"Monster_1001", 1001, 16},
                    Goer{"Monster_1024", 1024, 32}, Goer{"Elite/Elite_1", 13001, 32},
                    Goer{"Elite/Elite_2", 13002, 32}, Goer{"Boss/Boss_1", 21001, 32},
                    Goer{"Boss/Boss_3", 21004, 32}, Goer{"Boss/Boss_7", 21005, 32},
                    Goer{"Boss/Boss_305", 21013, 32}));
