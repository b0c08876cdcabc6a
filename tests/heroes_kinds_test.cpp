// What each kind of hero does beside shooting straight.
#include "game/heroes/DoctorLogic.h"
#include "tests/ShootingRange.h"

namespace {

class Kinds : public ShootingRange {
 protected:
  void SetUp() override {
    ShootingRange::SetUp();
    DoctorLogic::_shield = {{20}};  // outlives battles
  }
  // He leads a squad that leaves the shooting to him.
  template <class T>
  T& Alone(RoleType type) {
    RoleController& captain = Lead(type);
    for (RoleController* unit : Squad())
      if (unit != &captain) unit->_is_no_attack = true, unit->StopAttackMoster();
    wounds.clear();
    return static_cast<T&>(*captain._role_base);
  }
  static std::vector<RoleController*> Squad() {
    std::vector<RoleController*> heroes;
    for (const auto& soldier : SoldierMgr::_instance->_soldiers) heroes.push_back(soldier->Get<RoleController>());
    return heroes;
  }
};

}  // namespace

TEST_F(Kinds, AMedicShocksSomeOfThoseWhoStandTogether) {
  struct Case {
    int shot;
    std::vector<std::string> hit;
  };
  for (const Case& c : {Case{0, {}}, Case{2, {"left", "boss"}}, Case{9, {"left", "boss", "right"}}}) {
    World::Reset();
    StartGame();
    auto& medic = Alone<DoctorLogic>(RoleType::Role_Medic);
    medic._role_data.Shot = c.shot;
    medic._role_data.Boom = 4;
    Dummy<TinDummy>("dead", {0, 0, 7})->Get<CommonMonsterBase>()->_is_death = true;
    Dummy<TinDummy>("left", {-2, 0, 8});
    Dummy<BossDummy>("boss", {0, 0, 7});
    Dummy<TinDummy>("right", {2, 0, 8});
    Dummy<TinDummy>("elsewhere", {0, 0, 13});
    ASSERT_TRUE(drive::Until([&] { return medic.is_attack; }, 2));
    drive::Seconds(0.1f);
    EXPECT_EQ(Hit(), c.hit) << c.shot;
    EXPECT_EQ(medic._attack_line_list.size(), c.hit.size());
    drive::Seconds(0.3f);
    EXPECT_THAT(medic._attack_line_list, IsEmpty()) << "flashes are short";
  }
}

TEST_F(Kinds, AMedicHealsWhoIsHurtEveryFiveSeconds) {
  auto& medic = Alone<DoctorLogic>(RoleType::Role_Medic);
  for (RoleController* hero : Squad()) hero->_role_max_hp = 1000;
  Squad()[0]->_role_hp = 500, Squad()[1]->_role_hp = 970;
  medic._role_data.Recovery_Pro = 4;
  drive::Seconds(6);
  EXPECT_EQ(Squad()[0]->_role_hp, 540);
  EXPECT_EQ(Squad()[1]->_role_hp, 1000);
  medic._is_join = false;
  drive::Seconds(6);
  EXPECT_EQ(Squad()[0]->_role_hp, 540) << "nobody is healed from afar";
}

TEST_F(Kinds, OneShieldForTheWholeSquadRecoversFromBattleToBattle) {
  Heroes().UnlockEqByID(2201);
  auto& medic = Alone<DoctorLogic>(RoleType::Role_Medic);
  SoldierMgr::_instance->InitRoleByType(RoleType::Role_Medic);
  drive::Frames(2);
  Dummy<TinDummy>("target", {0, 0, 8});
  ASSERT_TRUE(drive::Until([&] { return medic.GetSkillPro() < 1; }, 2));
  for (RoleController* hero : Squad()) EXPECT_NEAR(hero->_invincible_time, medic._hfz_time, 0.1f);
  drive::Seconds(6);
  for (RoleController* hero : Squad()) EXPECT_LE(hero->_invincible_time, 0) << "the second medic has no shield of her own";
  const float recovered = medic.GetSkillPro();
  EXPECT_NEAR(recovered, 0.3f, 0.02f);
  EXPECT_NEAR(Alone<DoctorLogic>(RoleType::Role_Medic).GetSkillPro(), recovered, 0.02f) << "in the next battle";
  drive::Seconds(14.5f);
  EXPECT_EQ(DoctorLogic::_shield.Part(), 1);
}
