#include "game/battle/FightSound.h"

#include <algorithm>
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

constexpr float kEvery = .25f;     // seconds
constexpr float kAround = 24;      // metres: what a player sees
constexpr float kHorde = 55;       // zombies: as loud as they get
constexpr float kWave = 1.2f;      // times: what is more or less than usual is heard as more of it
constexpr float kGetsUsed = .02f;  // of the way, each time: in twelve seconds
constexpr float kInDanger = .3f;   // of his health

float InZombies(const MonsterBase& boss) {
  const float life = float(boss.CurrentHp) / float(std::max<int64_t>(boss.TotleHp, 1));
  return 3 * kHorde - 140 * std::min(life, 1.f);  // the closer to his fall, the louder
}

// Of a boss and his horde the greater one counts: its waves are heard, and so is his end.
float SizeOfFight(vec3 around) {
  float horde = 0, boss = 0;
  for (const SceneObject* enemy : LiveEnemiesWithin(around, kAround)) {
    const MonsterBase* giant = enemy->Get<MonsterBase>();
    if (giant && giant->baseAttribute.Type == DataStruct::MonsterType::Boss)
      boss = std::max(boss, InZombies(*giant));
    else
      horde += giant ? 8 : 1;
  }
  horde = std::min(horde, kHorde);
  return std::sqrt(std::hypot(horde, boss) / kHorde);  // the first ten are half of the fear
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
