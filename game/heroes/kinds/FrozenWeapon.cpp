/*
 * A globe flies along an arc and bursts at its end or on the first live enemy, whichever comes
 * first. The number of enemies hit then decides how much all hurt heroes get back. Drops that fly
 * to the captain are made at the same moment but carry no health: the healing is already done when
 * they set off.
 */
#include "game/heroes/kinds/FrozenWeapon.h"

#include <cmath>

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"

REGISTER(FrozenWeapon, Component)
REGISTER(Suck_blood, Component)

namespace {

constexpr float kArcRises = 3, kDropArcRises = 5;  // units above the straight way
constexpr int kFrames = 40;                        // of the whole arc
constexpr int kLastFrame = 38;    // that it flies: it bursts a little above the ground
constexpr float kOnGround = .5f;  // units
constexpr float kSinks = 8.5f;    // units a second, counted while it hangs above high ground
constexpr float kBurstSounds = 1, kIceHealShows = .2f;  // seconds
constexpr int kDropFrames = 25, kDropArrives = 20;
constexpr float kDropReach = 64, kDropStays = .3f;

// Filters a list of its own, so the squad itself stays whole.
std::vector<RoleController*> HurtHeroes() {
  std::vector<RoleController*> squad = SoldierMgr::Squad();
  std::erase_if(squad,
                [](const RoleController* hero) { return hero->_role_hp >= hero->_role_max_hp; });
  return squad;
}

// The bend of an arc, not its peak: between ends of equal height, the path rises by half of
// `height`.
vec3 Above(vec3 a, vec3 b, float height) { return (a + b) * .5f + kUp * height; }

}  // namespace

void FrozenWeapon::SetWeaponData(const DataStruct::RolesStruct& hero) {
  _attack_range = hero.Attack_Distance;
  _attack_boom = hero.Boom;
  _weapon_attack = hero.Attack;
  // Recovery_Pro counts ten-thousandths: 200 becomes 0.02.
  suck_blood_scale = static_cast<float>(hero.Recovery_Pro) / 10000;
}

Routine FrozenWeapon::Fly(vec3 end) {
  const vec3 start = object->Position(), top = Above(start, end, kArcRises);
  for (int frame = 2; frame <= kLastFrame; frame++) {
    // The last step is 38 / 40 = 0.95 of the way. From 1 unit up to a target at 0, that is about
    // 0.34 units high, below kOnGround, so the wait that follows is skipped.
    object->SetPosition(Bezier(start, top, end, static_cast<float>(frame) / kFrames));
    co_await NextFrame();
  }
  // Nothing sinks: `sunk` only measures time. With a range of 14 the globe hangs for at most about
  // 1.6 seconds, and an enemy can still set it off.
  for (float sunk = 0; object->Position().y > kOnGround && sunk < _attack_range;
       sunk += kSinks * Time::delta)
    co_await NextFrame();
  BoomAttack();
}

void FrozenWeapon::TriggerEnter(SceneObject& other) {
  if (_is_boom || !IsLiveEnemy(other)) return;
  // The object stays for a second after the burst, and Fly would go on moving it.
  StopRoutine(&FrozenWeapon::Fly);
  BoomAttack();
}

void FrozenWeapon::BoomAttack() {
  // Both Fly and a touch lead here; a second burst would hurt and heal again.
  if (std::exchange(_is_boom, true)) return;
  _show_obj->Show(false);
  EffectSoundManager::PlaySingleMusic3D(EffectSoundType::爆炸_冰冻者, _audioSource);
  Heal(Explode(object->Position(), _attack_boom, {_weapon_attack, DataStruct::RoleType::Role_Doc},
               BoombEffect));
  World::Destroy(object, kBurstSounds);
}

void FrozenWeapon::Heal(int hits) {
  const std::vector<RoleController*> hurt = HurtHeroes();
  // Beyond this, the squad has at least one hero, which front() needs.
  if (hurt.empty()) return;
  const vec3 here = object->Position() + kUp,
             captain = SoldierMgr::Squad().front()->object->Position();
  for (int i = 0; i < hits; i++)
    World::Instantiate(_suck_blood, here)->Get<Suck_blood>()->SetTargetAndMove(here, captain);
  // Grows with the root of the hits: at 0.02, one enemy gives 2% of full health, four give 4% and
  // nine give 6%.
  const double share = std::sqrt(static_cast<float>(hits)) * suck_blood_scale;
  for (RoleController* hero : hurt) {
    if (hits == 0) break;
    hero->RestoreHPbyVal(ToInt64(static_cast<double>(hero->_role_max_hp) * share));
    hero->AddBuffByObj(_add_hp_effect, kIceHealShows);
  }
}

void Suck_blood::SetTargetAndMove(vec3 start, vec3 end) {
  // Too far to show; nobody loses health by it.
  if (glm::distance(start, end) > kDropReach) return World::Destroy(object);
  StartRoutine(&Suck_blood::Fly, start, end);
}

// The captain may have moved on: the last bit leads to where he is now.
Routine Suck_blood::Fly(vec3 start, vec3 end) {
  const vec3 top = Above(start, end, kDropArcRises);
  // Stops at 20 / 25 = 0.8 of the arc; the jump to the captain's present place covers the rest.
  for (int frame = 2; frame <= kDropArrives; frame++) {
    object->SetPosition(Bezier(start, top, end, static_cast<float>(frame) / kDropFrames));
    co_await NextFrame();
  }
  // The squad can have emptied during the flight; then the drop ends where it is.
  if (const auto squad = SoldierMgr::Squad(); !squad.empty())
    object->SetPosition(squad.front()->object->Position());
  World::Destroy(object, kDropStays);
}
