// The fixture for zombies: a bare street with the real squad, which does not shoot. Nobody comes
// unless a test calls `Zombie` or starts the spawner.
#pragma once
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/play/Driver.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/chapter/NormalMonsterManage.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/CommonMonsterBase.h"
#include "tests/support/Profile.h"

class Street : public ProfileTest {
 protected:
  void SetUp() override {
    ProfileTest::SetUp();
    Player().SetNavalGuideStep(5);
    Open(1001);
    Spawner().StopAllRoutines();
  }

  void Open(int stage) {
    trial::Choose({stage});
    auto& row = ReadStageStaticData::_instance->StageDataList.At(stage);
    row.HP_Multiple = row.Attack_Multiple = 1;  // whatever the balance says
    SceneObject* floor = World::New("Floor");
    floor->SetLayer(Layer::Grounds);
    floor->SetPosition({0, -.5f, 0});
    floor->Add<BoxCollider>()->size = {160, 1, 160};
    for (const char* name : {"Monster", "AllBullet", "BirthPoint"}) World::New(name);
    World::New("Start", World::Find("BirthPoint"));
    SceneObject* points = World::New("MonsterPoint");
    for (vec3 place : {vec3(36, 0, 0), vec3(-36, 0, 0), vec3(0, 0, 36), vec3(0, 0, -36),
                       vec3(20, 0, 0), vec3(0, 0, 20)})
      World::New("Point", points)->SetPosition(place);
    World::Instantiate(LoadTemplate("Prefab/Scene/Drops"));
    World::New("Stage")->Add<StageDataManage>();
    World::Instantiate(LoadTemplate("Prefab/Role/Squad"));
    ASSERT_TRUE(drive::Until(
        [] { return SoldierMgr::_instance->_captain && MonsterManage::_instance; }, 2));
    drive::Frames(2);
    trial::HoldFire();
  }

  static StageDataManage& Battle() { return *StageDataManage::_instance; }
  static MonsterManage& Spawner() { return *MonsterManage::_instance; }
  static RoleController& Captain() {
    return *SoldierMgr::_instance->_captain->Get<RoleController>();
  }
  static vec3 CaptainPlace() { return Captain().object->Position(); }
  static float FromCaptain(const Component& who) {
    return glm::distance(who.object->Position(), CaptainPlace());
  }

  // So many units in front of the captain, facing him; awake, but still in the ground: see ComeOut.
  static CommonMonsterBase& Zombie(float away, int id = 1001) {
    SceneObject* made = World::Instantiate(LoadTemplate("Prefab/Monster/Monster_1001"),
                                           CaptainPlace() + vec3(0, 0, away), AngleAxis(180, kUp),
                                           World::Find("Monster"));
    auto& zombie = *made->Get<CommonMonsterBase>();
    zombie.SetMonsterData(id);
    zombie.ActivationMonster();
    Spawner()._monster_life_number++;
    return zombie;
  }
  static void ComeOut() { drive::Seconds(3.3f); }  // and can be hurt
};

// The same with a captain who survives everything and takes the full damage: `Lost` tells it.
class StreetOfWounds : public Street {
 protected:
  static constexpr int64_t kMuch = 1'000'000'000'000;

  void SetUp() override {
    Street::SetUp();
    Captain()._role_hp = Captain()._role_max_hp = kMuch;
    Captain()._harm_reduction_pro = 1;
  }
  static int64_t Lost() { return kMuch - Captain()._role_hp; }
};
