#include "game/battle/FightSound.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/object/World.h"
#include "game/battle/Mode.h"
#include "game/battle/MonsterManage.h"
#include "game/foundation/Distance.h"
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
constexpr float kHorde = 110;      // zombies: as loud as they get
constexpr float kWave = 8;         // times: what is more than usual is heard as more of it
constexpr float kUsual = .4f;      // and so much of what is
constexpr float kLeast = .6f;      // of what is around: a crowd that shrinks is no empty street
constexpr float kGetsUsed = .03f;  // of the way, each time: in eight seconds
constexpr float kLastWave = .65f;  // at least: it would fade out before it is won
constexpr float kBoss = .75f;      // alone, unhurt,
constexpr float kFinale = 1.65f;   // and with no life left
constexpr float kCalm = 8;         // dB by which shots and hits are softer without enemies
constexpr float kInDanger = .3f;   // of his health

float SizeOfHorde(vec3 around) {
  float zombies = 0;
  for (const SceneObject* enemy : LiveEnemiesWithin(around, kAround))
    zombies += enemy->Get<MonsterBase>() ? 8 : 1;
  return std::sqrt(std::min(1.f, zombies / kHorde));  // the first ten are a third of the fear
}

// The closer a boss is to his fall, the more he counts, wherever he is: his alarm has told of him.
// Where waves never end, the bosses before the last wave are giants as elites are.
float SizeOfBoss(vec3 around) {
  const auto& spawner = MonsterManage::_instance;
  const bool isLast = spawner && spawner->is_create_over;
  if (RulesNow().cannotBeLost && !isLast) return 0;
  float size = isLast ? kLastWave : 0;
  for (const MonsterBase* giant : World::All<MonsterBase>()) {
    if (!giant->IsBoss() || giant->_is_death) continue;
    const bool isNear = Distance2(giant->object->Position(), around) < kAround * kAround;
    if (!isNear && !giant->IsAwake()) continue;  // no alarm yet
    const float life = float(giant->CurrentHp) / float(std::max<int64_t>(giant->TotleHp, 1));
    const float lost = 1 - std::min(life, 1.f);  // most of it is heard at the end, or it would tire
    size = std::max(size, kBoss + (kFinale - kBoss) * lost * lost);
  }
  return size;
}

bool IsInDanger(const HeroBody& hero) {
  return !hero._is_death && float(hero._role_hp) < kInDanger * float(hero._role_max_hp);
}

}  // namespace

void FightSound::Started() {
  Audio::SetCrowd(-kCalm, true);
  CallRepeating(&FightSound::Listen, kEvery, kEvery);
}

void FightSound::Listen() {
  const Soldier* captain = SoldierMgr::_instance ? SoldierMgr::_instance->_captain.get() : nullptr;
  const bool goesOn = captain && !PublicSettlement::IsOver();
  float heard = 1;  // cheers are no calm street
  if (goesOn) {
    const vec3 around = captain->object->Position();
    heard = std::max(Hear(SizeOfHorde(around)), SizeOfBoss(around));
  }
  Audio::SetCrowd(kCalm * (heard - 1));
  heart->Show(goesOn && IsInDanger(*captain->Get<RoleController>()));
}

float FightSound::Hear(float horde) {
  const float lasting = 1 - (1 - kUsual) * usual;
  usual += (horde - usual) * kGetsUsed;
  const float news = horde - usual, wave = horde * lasting + (news > 0 ? kWave : 1) * news;
  return std::clamp(wave, kLeast * horde, 1.f);
}

void FightSound::Destroyed() { Audio::SetCrowd(0); }
