#include "game/battle/FightSound.h"

#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/object/World.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/MonsterBase.h"
#include "game/rewards/PublicSettlement.h"

REGISTER(FightSound, Component)

namespace {

constexpr float kEvery = .25f;    // seconds
constexpr float kAround = 24;     // metres: what a player sees
constexpr float kHorde = 45;      // zombies: the fight is at its loudest
constexpr float kInDanger = .3f;  // of his health

float InZombies(const SceneObject& enemy) {
  const MonsterBase* giant = enemy.Get<MonsterBase>();
  if (!giant) return 1;
  if (giant->baseAttribute.Type != DataStruct::MonsterType::Boss) return 8;
  const float life = float(giant->CurrentHp) / float(std::max<int64_t>(giant->TotleHp, 1));
  return kHorde - 20 * std::min(life, 1.f);  // the closer to his fall, the louder
}

float SizeOfFight(vec3 around) {
  float size = 0;
  for (const SceneObject* enemy : LiveEnemiesWithin(around, kAround)) size += InZombies(*enemy);
  return std::sqrt(std::min(1.f, size / kHorde));  // the first ten are half of the fear
}

bool IsInDanger(const HeroBody& hero) {
  return !hero._is_death && float(hero._role_hp) < kInDanger * float(hero._role_max_hp);
}

}  // namespace

void FightSound::Started() {
  Audio::BeginFight();
  CallRepeating(&FightSound::Listen, kEvery, kEvery);
}

void FightSound::Listen() {
  const Soldier* captain = SoldierMgr::_instance ? SoldierMgr::_instance->_captain.get() : nullptr;
  const bool goesOn = captain && !PublicSettlement::IsOver();
  Audio::SetFight(goesOn ? SizeOfFight(captain->object->Position())
                         : 1);  // cheers are no calm street
  heart->Show(goesOn && IsInDanger(*captain->Get<RoleController>()));
}

void FightSound::Destroyed() { Audio::SetFight(1); }
