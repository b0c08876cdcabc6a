// The fixture for heroes and their shots, with dummies that only note what hits them: `wounds`.
#pragma once
#include <gmock/gmock.h>

#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/play/Driver.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/MonsterBase.h"
#include "tests/support/Profile.h"

using DataStruct::RoleType;
using testing::ElementsAre;
using testing::IsEmpty;

struct Wound {
  std::string who;
  int64_t damage;
  int by;
  float push;
  bool operator==(const Wound&) const = default;
};
inline std::vector<Wound> wounds;

struct TinDummy : CommonMonsterBase {
  using CommonMonsterBase::_hit_scale;
  void Created() override {}
  void Started() override {}
  void Update() override {}
  void MonsterBeHit(int64_t damage, RoleType by, float push) override {
    wounds.push_back({object->name, damage, int(by), push});
  }
};

struct BossDummy : MonsterBase {
  void Created() override {}
  void Started() override {}
  void Update() override {}
  void UpdateHp(int64_t value) override { wounds.push_back({object->name, value, 0, 0}); }
};

class ShootingRange : public ProfileTest {
 protected:
  void SetUp() override {
    ProfileTest::SetUp();
    wounds.clear();
    hero.Attack = 100;
    hero.Attack_Distance = 20;
    hero.Repel = 3;
    hero.Penetrated = 2;
  }
  template <class T>
  static SceneObject* Dummy(const char* name, vec3 at) {
    SceneObject* dummy = World::New(name);
    dummy->SetPosition(at);
    dummy->SetTag(std::is_base_of_v<MonsterBase, T> ? "MonsterBoss" : "Monster");
    auto* body = dummy->Add<CapsuleCollider>();
    body->center = {0, 1, 0};
    body->trigger = true;
    dummy->Add<T>();
    return dummy;
  }
  static std::vector<std::string> Hit() {
    std::vector<std::string> names;
    for (const Wound& wound : wounds) names.push_back(wound.who);
    return names;
  }
  // A squad that the player would have, in the quiet street.
  RoleController& Lead(RoleType type) {
    Player().SetNavalGuideStep(5);
    Heroes().UnlockRoleByType(type);
    drive::Load(trial::kQuietStreet);
    EXPECT_TRUE(drive::Until([] { return SoldierMgr::_instance->_captain != nullptr; }, 1));
    while (SoldierMgr::_instance->_captain->Get<RoleController>()->_role_type != type)
      SoldierMgr::_instance->ChangeCaptain();
    drive::Frames(2);
    return *SoldierMgr::_instance->_captain->Get<RoleController>();
  }
  static std::vector<RoleController*> Squad() { return SoldierMgr::Squad(); }
  // He leads a squad that leaves the shooting to him.
  template <class T>
  T& Alone(RoleType type) {
    RoleController& captain = Lead(type);
    for (RoleController* unit : Squad())
      if (unit != &captain) unit->_is_no_attack = true, unit->StopAttackMoster();
    wounds.clear();
    return static_cast<T&>(*captain._role_base);
  }
  DataStruct::RolesStruct hero;
};
