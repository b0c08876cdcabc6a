/*
 * Plays the ninja's skill from the shadow's flight to the second ninja's end. Dash moves the
 * shadow and hands over to Boom, which shows smoke, puts one of two clones in its place, gives it
 * the weapon data and removes it after its time. Each clone runs its own Fight: one throws two
 * rings of darts, the other slashes twice around itself.
 */
#include "game/heroes/kinds/NinjaShadow.h"

#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/ChangRoleModel.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleAnimatorController.h"
#include "game/heroes/StraightBullets.h"

REGISTER(NinjaSkillMove, Component)
REGISTER(NinjaClone, Component)
REGISTER(NinjaSkill1, NinjaClone)
REGISTER(NinjaSkill2, NinjaClone)

namespace {

constexpr float kDashes = .1f, kSmokes = .7f, kSmokeStays = 2;  // seconds
constexpr float kDartsStay = 1.2f, kBladeStays = 1.5f;  // ... that the second ninja is there
constexpr float kHand = 1;  // units above the ground, where the shadow flies
constexpr float kRingHeight = 2;
constexpr float kSlashRange = 5;
constexpr float kStandsOut = 1.7f;  // so much larger than the first ninja: zombies are all around

}  // namespace

// --------------------------------------------------------------------------------------- shadow
Routine NinjaSkillMove::Dash(vec3 start, vec3 end) {
  for (float part = 0; part < 1;) {
    // Progress goes by time, not by frames: a frame of .03 seconds adds .3, so the dash takes four
    // of them.
    part += Time::delta / kDashes;
    object->SetPosition(Lerp(start, end, part));
    co_await NextFrame();
  }
  StartRoutine(&NinjaSkillMove::Boom);
}

Routine NinjaSkillMove::Boom() {
  const vec3 here = object->Position();
  const Ref<SceneObject> smoke = World::Instantiate(_skill_effect, here);
  co_await Seconds(kSmokes);
  World::Destroy(smoke.get());
  // An even chance between the two clones. The blade is the one from _skill_2_obj.
  const bool hasBlade = Chance::Int(0, 2) == 1;
  const Ref<SceneObject> ninja =
      World::Instantiate(hasBlade ? _skill_2_obj : _skill_1_obj, here - kUp * kHand);
  ninja->SetScale(kStandsOut);
  // Has to come before the clone's first attack, which reads its damage from this data.
  ninja->Get<NinjaClone>()->SetWeaponData(_struct_data);
  // The stay has to outlast the clone's Fight: its last darts fly after .8 of 1.2 seconds, its
  // last slash falls after .3 of 1.5.
  co_await Seconds(hasBlade ? kBladeStays : kDartsStay);
  World::Destroy(ninja.get());
  ShowEffect(_skill_effect, here, kSmokeStays);
  // The shadow goes last, since this routine runs on it and needs it up to here.
  World::Destroy(object, kSmokeStays);
}

// ------------------------------------------------------------------------------ the second ninja
void NinjaClone::Started() {
  // Both parts are optional; a clone without them fights all the same.
  if (auto body = Get<RoleAnimatorController>()) body->PlayAnimation(RoleAnimationType::Skill);
  if (auto costume = Get<ChangRoleModel>()) costume->ChangeRole();
  StartRoutine(&NinjaClone::Fight);
}

Routine NinjaSkill1::Fight() {
  co_await Seconds(.5f);
  // The second ring has twice the darts of the first.
  UsedSkill(9);
  co_await Seconds(.3f);
  UsedSkill(18);
}

void NinjaSkill1::UsedSkill(int darts) {
  SceneObject* parent = AllBullet();
  for (const float heading : Fan(object->Euler().y, 360, darts)) {
    SceneObject* dart = World::Instantiate(_skill_weapon, object->Position() + kUp * kRingHeight,
                                           FromEuler({0, heading, 0}));
    dart->Get<StraightBullet>()->SetWeaponData(_struct_data);
    // Without a common parent for bullets the darts stay where Instantiate put them.
    if (parent) dart->SetParent(parent);
  }
  EffectSoundManager::PlaySingleMusic(EffectSoundType::飞镖);
}

Routine NinjaSkill2::Fight() {
  co_await Seconds(.2f);
  SkillAttack();
  co_await Seconds(.1f);
  SkillAttack();
}

void NinjaSkill2::SkillAttack() {
  // Both slashes pass the full Attack; it is not shared between them.
  Explode(object->Position(), kSlashRange, {_struct_data.Attack, DataStruct::RoleType::Role_Ninja},
          _skill_effect);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::旋风突刺);
}
