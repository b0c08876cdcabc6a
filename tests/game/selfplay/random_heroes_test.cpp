// Whatever enemies and comrades do to the squad for a while, in any order and at any moment: when
// all of it is over, everybody stands as before, and nothing on him tells otherwise. An error names
// the seed.
//   SEEDS=400 build/tests --gtest_filter='*RandomHeroes.*'
#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "engine/content/Load.h"
#include "engine/render/Figure.h"
#include "game/heroes/RoleAnimatorController.h"
#include "game/heroes/SquadCheer.h"
#include "game/monsters/Prey.h"
#include "tests/support/Common.h"
#include "tests/support/RandomPlayer.h"
#include "tests/support/Street.h"

namespace {

using DataStruct::RoleType;

class RandomHeroes : public Street, public testing::WithParamInterface<int> {
 protected:
  static constexpr float kLasts = 3, kOver = 3 * kLasts;  // seconds
  static constexpr int64_t kMortal = int64_t(1) << 50;

  void SetUp() override {
    ProfileTest::SetUp();
    Chance::Seed(GetParam());
    std::vector<RoleType> squad{RoleType::Role_MachineGun};
    for (int hero = 2; hero <= DataStruct::kHeroNumber; hero++) {
      Heroes().UnlockRoleByType(RoleType(hero));
      if (OneIn(2)) squad.push_back(RoleType(hero));
    }
    Player()._save_data._select_role_list = List(squad);
    Player().SetNavalGuideStep(5);
    Open(1001);
    Spawner().StopAllRoutines();
    for (RoleController* hero : SoldierMgr::Squad()) hero->_is_no_attack = false;
  }

  static vec3 Beside(const RoleController& hero) {
    return hero.object->Position() + vec3(Chance::Float(-3, 3), 0, Chance::Float(-3, 3));
  }
  static void PickSomebodyUp() {
    SoldierMgr& squad = *SoldierMgr::_instance;
    if (squad._land_solid_list.empty()) return;
    const Ref<Soldier> waits = Chance::Pick(squad._land_solid_list);
    const auto hasJoined = [&] {
      if (waits) squad._captain->object->SetPosition(waits->object->Position() + vec3(1, 0, 1));
      return !waits || waits->Get<RoleController>()->_is_join;
    };
    EXPECT_TRUE(drive::Until(hasJoined, 3));
  }

  void SomethingHappens() {
    SoldierMgr& squad = *SoldierMgr::_instance;
    RoleController& hero = *Chance::Pick(SoldierMgr::Squad());
    const float seconds = Chance::Float(.1f, kLasts);
    const int deed = Chance::Int(0, 13);
    story_ += fmt::format("{}({}) ", deed, static_cast<int>(hero._role_type));
    switch (deed) {
      case 0:
        return hero.VertigoState(LoadTemplate("Prefab/Effect/MergeStars"), seconds);
      case 1:
        return hero.SlowDownBySpeed(seconds, Chance::Float(0, 2));
      case 2:
        return hero.Hudun(seconds);
      case 3:
        return hero.MoveToPointByTime(Beside(hero), seconds);
      case 4:
        return PushBack(*hero.object, Beside(hero), kUp);
      case 5:  // a heavy blow
        hero._role_hp = hero._role_max_hp;
        return hero.HitPlayer(hero._role_max_hp / 3);
      case 6:
        return hero.ContinuousDamage(seconds, 1);
      case 7:
        if (SoldierMgr::Squad().size() > 2 && OneIn(2)) hero.HitPlayer(kMortal);
        return;
      case 8:
        return squad.UpStarAllRole();
      case 9:
        return squad.ChangeCaptain();
      case 10:
        return JumpForJoy(squad);
      case 11:
        return PickSomebodyUp();
      default:
        squad.InitLandRole();
    }
  }

  static std::string WhatIsAmissWith(const RoleController& hero) {
    const SceneObject& model = *hero._role_obj;
    const auto& body = *model.Below<RoleAnimatorController>();
    const std::string pose = body.m_Animator->State();
    if (hero._is_death) return "his body stays";
    if (!model.IsVisible() || glm::distance(model.Scale(), hero.object->Scale()) > .02f)
      return "he has lost his size";
    if (glm::distance(model.Position(), hero.object->Position()) > .3f ||
        std::abs(hero.object->Position().y) > .2f)
      return "he is seen where he does not stand";
    if (hero._is_join && (hero._is_no_attack || !hero.object->HasTag("Player"))) return "he idles";
    if (hero._continuous_speed_scale != 1) return "he is too slow or fast";
    if (body.m_IsDie || body.m_IsParachute || (pose != "Idle" && pose != "Watch" && pose != "Wait"))
      return "his pose is " + pose;
    for (const Ref<Visual>& part : hero.m_Materials)
      if (part && part->Value("_HitRole", 0.f) + part->Value("_HitBoss", 0.f) > .01f)
        return "he shines";
    for (const SceneObject* sign : hero.object->Children())
      if (sign->IsVisible() && sign->name.ends_with("(Clone)") && sign->name != "Healed(Clone)")
        return "he wears " + sign->name;
    return "";
  }

  std::string story_;
};

TEST_P(RandomHeroes, StandAsBeforeWhenAllIsOver) {
  for (int round = 0; round < 10 && !HasFailure(); round++) {
    story_.clear();
    for (int deeds = Chance::Int(4, 25); deeds > 0; deeds--) {
      SomethingHappens();
      drive::Frames(Chance::Int(0, 40));
    }
    drive::Seconds(kOver);
    for (const RoleController* hero : World::All<RoleController>())
      EXPECT_EQ(WhatIsAmissWith(*hero), "") << "SEED " << GetParam() << ", hero "
                                            << static_cast<int>(hero->_role_type) << ": " << story_;
  }
}

INSTANTIATE_TEST_SUITE_P(, RandomHeroes, testing::Range(0, Setting("SEEDS", 3)),
                         testing::PrintToStringParamName());

}  // namespace
