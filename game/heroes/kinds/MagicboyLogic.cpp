/*
 * Shoots in a fixed rhythm of single arrows and fans, and calls a troop of animals beside it.
 * Strike does both: it first calls the animals if the skill is ready and none is left, then shoots
 * if there is a target. CallAnimals hands each animal its leader, his data and its place in the
 * formation.
 */
#include "game/heroes/kinds/MagicboyLogic.h"

#include "engine/object/World.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/StraightBullets.h"
#include "game/heroes/kinds/AnimalControl.h"

REGISTER(MagicboyLogic, RoleBase)

namespace {

constexpr int kShotsBetweenFans = 2, kFanStars = 3;
constexpr int kMostAnimals = 9;
constexpr float kStarsAngle = 30;                       // degrees, from the first to the last
constexpr float kAside[] = {0, -3, 3};                  // units: where the animals of a row stand
constexpr float kOneRow = 1.9f, kRows[] = {6, 3, .3f};  // ... and how far ahead of him

}  // namespace

void MagicboyLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _skill_add_attack = SkillValue(EqSkill_Type::Attack);
  // The cooldown never gets below a second, however small the table's value.
  _skill._skill_cd = std::max(1.f, SkillValue(EqSkill_Type::CD));
}

float MagicboyLogic::Strike() {
  // Needs no target and does not cost the shot. Anything tagged Animal in the world holds the call
  // back.
  if (_skill._is_skill && _is_can_used_skill && !World::FirstWithTag("Animal")) CallAnimals();
  if (_launch_target_point) {
    // Counts 1 and 2 for single shots; 3 is over the limit and becomes the fan, which sets it back
    // to 0.
    if (++_attack_time > kShotsBetweenFans)
      UsedScatterSkill();
    else
      Shoot();
  }
  return _role_data.Attack_Rate;
}

void MagicboyLogic::Shoot() {
  SetRoleAction(RoleAnimationType::Attack);
  PlayShot(EffectSoundType::弓箭);
  Fire(_launch_point);
}

void MagicboyLogic::UsedScatterSkill() {
  _attack_time = 0;
  SetRoleAction(RoleAnimationType::Attack);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::弓箭);
  for (const float heading : Fan(object->Euler().y, kStarsAngle, kFanStars))
    Fire(_weapon_obj, heading);
}

void MagicboyLogic::CallAnimals() {
  OpenSkill();
  PlaySkillEffectSound(Male);
  // An empty list gives no animals, which also keeps the remainder below from dividing by zero.
  // Nine is what three rows of three places can hold.
  const int animals = AnimalList.empty() ? 0 : std::min(_role_data.Weapon_Level, kMostAnimals);
  for (int i = 0; i < animals; i++) {
    // Up to three stand in one row 1.9 ahead. With more, number 4 (i = 3) stands in the second
    // row, 3 ahead and 0 aside, and number 5 beside it at -3.
    const float aside = kAside[i % 3], ahead = animals <= 3 ? kOneRow : kRows[i / 3];
    const vec3 place = object->Position() + object->Forward() * ahead + object->Right() * aside;
    const SceneObject* kind = AnimalList[static_cast<size_t>(i) % AnimalList.size()];
    auto animal = World::Instantiate(kind, place, kNoTurn, object->Parent())->Get<AnimalControl>();
    animal->_move_target = object;
    animal->_struct_data = _role_data;
    animal->_add_attack = _skill_add_attack;
    // The same offsets that placed it are handed over.
    animal->right = aside;
    animal->before = ahead;
  }
  _skill.Restart();
  ReportSkill(RoleType::Role_Magicboy);
}
