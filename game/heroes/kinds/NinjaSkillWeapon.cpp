#include "game/heroes/kinds/NinjaSkillWeapon.h"

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/time/Tween.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleBase.h"
#include "game/heroes/RoleController.h"

REGISTER(NinjaDFB, Component)
REGISTER(NinjaSkillWeapon, Component)

namespace {
constexpr float kPartOfAttack = .25f;  // the ninja's, for each touch
constexpr float kBladeTurnsBy = 3;     // degrees, each frame
constexpr float kComesBack = .2f;      // seconds
}  // namespace

void NinjaDFB::TriggerEnter(SceneObject& other) {
  HitEnemy(other, {_skill_attack, DataStruct::RoleType::Role_Ninja});
}

void NinjaSkillWeapon::Started() {
  SetData();
  StartRoutine(&NinjaSkillWeapon::Fly);
}

void NinjaSkillWeapon::SetData() {
  _move_obj->Get<NinjaDFB>()->_skill_attack =
      ToInt64(kPartOfAttack * static_cast<float>(_Ninja_Obj->_role_base->_role_data.Attack));
}

void NinjaSkillWeapon::Update() {
  if (!_Ninja_Obj || _Ninja_Obj->_is_death) return World::Destroy(object);
  const vec3 ninja = _Ninja_Obj->object->Position();
  object->SetPosition({ninja.x, object->Position().y, ninja.z});
}

Routine NinjaSkillWeapon::Fly() {
  for (float way = 0; way < _move_range; way += _move_speed * Time::delta) {
    _move_obj->Move(_move_obj->Forward() * (_move_speed * Time::delta));
    co_await NextFrame();
  }
  for (const double end = Time::now + _fly_all_time; Time::now < end;) {
    _move_obj->TurnAround(object->Position(), kUp, kBladeTurnsBy);
    co_await NextFrame();
  }
  MoveTo(_move_obj, vec3(0), kComesBack);
  World::Destroy(object, kComesBack);
}
