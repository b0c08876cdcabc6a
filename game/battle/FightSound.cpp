#include "game/battle/FightSound.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/object/World.h"
#include "game/battle/Mode.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/MonsterBase.h"
#include "game/rewards/PublicSettlement.h"

REGISTER(FightSound, Component)

namespace {

constexpr float kEvery = .25f;     // seconds
constexpr float kAround = 24;      // metres: what a player sees
constexpr float kHorde = 55;       // zombies: as loud as they get
constexpr float kWave = 2.5f;      // times: what is more or less than usual is heard as more of it
constexpr float kGetsUsed = .02f;  // of the way, each time: in twelve seconds
constexpr float kFinale = 1.65f;   // alone, with no life left
constexpr float kInDanger = .3f;   // of his health

// A boss whose fall decides the battle fills what his horde leaves, and more the closer he is
// to it; where the battle goes on, he is a giant as others are, and the waves are heard.
float SizeOfFight(vec3 around) {
  float horde = 0, boss = 0;
  for (const SceneObject* enemy : LiveEnemiesWithin(around, kAround)) {
    const MonsterBase* giant = enemy->Get<MonsterBase>();
    horde += giant ? 8 : 1;
    if (!giant || giant->baseAttribute.Type != DataStruct::MonsterType::Boss) continue;
    const float life = float(giant->CurrentHp) / float(std::max<int64_t>(giant->TotleHp, 1));
    if (!RulesNow().cannotBeLost) boss = std::max(boss, kFinale - .9f * std::min(life, 1.f));
  }
  const float size =
      std::sqrt(std::min(1.f, horde / kHorde));  // the first ten are half of the fear
  return size + (1 - size) * boss;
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
  const float size = goesOn ? SizeOfFight(captain->object->Position()) : 0;
  usual += (size - usual) * kGetsUsed;
  Audio::SetFight(goesOn ? std::clamp(size + kWave * (size - usual), 0.f, std::max(1.f, size))
                         : 1);  // cheers are no calm street
  heart->Show(goesOn && IsInDanger(*captain->Get<RoleController>()));
}

void FightSound::Destroyed() { Audio::SetFight(1); }
