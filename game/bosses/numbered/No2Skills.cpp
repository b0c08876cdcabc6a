/*
 * Carries out a vanishing cut and two knife throws. For the cut, a routine hides her, waits, moves
 * her and only then sets off the clip whose events warn and strike. The throws first mark the
 * lanes and then create knives, which get their reach and damage from the same skill row. The lone
 * knife aims at the prey, the fan spreads around the way she faces.
 */
#include "game/bosses/numbered/No2Skills.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "game/bosses/numbered/Spots.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"

REGISTER(No2Skill_1, SkillBase)
REGISTER(No2Skill_2, SkillBase)
REGISTER(No2Skill_3, SkillBase)
REGISTER(FlyKnifeLogic, StraightShot)

namespace {
constexpr float kGone = 1;        // seconds
constexpr float kLooksPast = 10;  // units
constexpr float kKnifeWidth = 1;  // of the red lane, to either side
}  // namespace

// ------------------------------------------------------------------- 1: here, gone, behind you
void No2Skill_1::Begin() {
  SkillBase::Begin();
  // The settings name no clip or trigger, so the first step is called from here and BossMove sets
  // off the animation later.
  OnSkill_1Start();
}

void No2Skill_1::OnSkill_1Start() {
  boss_Animator->Play("Idle");
  boos_Disappear->Play();
  Appear(false);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::僵尸新娘瞬移);
  // The spot is worked out before she vanishes, from where both stand now; prey that moves during
  // the wait is not followed.
  StartRoutine(&No2Skill_1::BossMove,
               SpotAround(Prey().Position(), object->Position(), kLooksPast));
}

// Nobody aims at her while she is gone.
void No2Skill_1::Appear(bool on) {
  meshRender->Show(on);
  if (on)
    bossMonster->ShowUp();
  else
    bossMonster->HideAs("Untagged");
  // If she is dead by the time she is shown again, the figure comes back but the bar stays hidden.
  bossMonster->_blood_obj->Show(on && !bossMonster->_is_death);
}

Routine No2Skill_1::BossMove(vec3 spot) {
  co_await Seconds(kGone);
  // She is moved while still hidden, so she is not seen at the old place first.
  object->SetPosition(spot);
  Appear(true);
  boos_Appear->Play();
  boss_Animator->SetTrigger("Skill1");
  boos_Skill->Play();
  if (bossMonster->PlayerRoleTarget) bossMonster->FaceTarget();
}

void No2Skill_1::Skill1_1Audio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::僵尸新娘瞬移);
  // The sound event also starts the warning, with the same cone that the damage uses.
  Warn(Cut(), "Skill_1DamageLogic");
}

void No2Skill_1::AttackAudio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞沉重_小);
}

void No2Skill_1::Skill_1DamageLogic() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞沉重_大);
  HitAll(Cut(), skillData.Attack);
}

void No2Skill_1::BreakOff() {
  // A routine left running would still move her and trigger the cut after the skill was broken
  // off.
  StopRoutine(&No2Skill_1::BossMove);
  if (!meshRender->IsOn()) Appear(true);
}

// -------------------------------------------------------------------------------- 2: one knife
void No2Skill_2::OnSkill_2Start() {
  // The lane is Attack_Dis long, the same reach the knife is launched with.
  bossMonster->Aim(*WeawponLaunch, skillData.Attack_Dis, kKnifeWidth, "InstantiateFlyKnefe");
}

void No2Skill_2::InstantiateFlyKnefe() {
  if (!bossMonster->PlayerRoleTarget) return;
  ShootParticle->Play();
  bossMonster->FaceTarget();
  // Read after the turn, since a launch point fixed to her moves along with it.
  const vec3 from = WeawponLaunch->Position();
  SceneObject* knife = World::Instantiate(WeawponPrefab, from, kNoTurn, AllBullet());
  knife->Get<FlyKnifeLogic>()->SetSkillData(skillData, Prey().Position() + kUp - from);
}

void No2Skill_2::Skill2Audio() { EffectSoundManager::PlaySingleMusic(EffectSoundType::飞镖); }

// ------------------------------------------------------------------------------ 3: four knives
std::vector<vec3> No2Skill_3::Ways() const {
  std::vector<vec3> ways;
  // Four knives leave three gaps, so a Range of 60 gives turns of -30, -10, 10 and 30 degrees. The
  // lower bound of 1 keeps a single knife from dividing by zero.
  const int gaps = std::max(BulletCount_LinerCount - 1, 1);
  for (int knife = 0; knife < BulletCount_LinerCount; knife++) {
    const float turn = Range * (static_cast<float>(knife) / static_cast<float>(gaps) - .5f);
    ways.push_back(AngleAxis(turn, kUp) * object->Forward());
  }
  return ways;
}

// Ways reads her facing at each call, so the lanes fit the knives of PlaySkill as long as she does
// not turn in between.
void No2Skill_3::OnSkill_3Start() {
  for (const vec3& way : Ways())
    Warn(bossMonster->Lane(*WeawponLaunch, way, skillData.Attack_Dis, kKnifeWidth), "PlaySkill");
}

void No2Skill_3::PlaySkill() {
  ShootParticle->Play();
  for (const vec3& way : Ways()) {
    SceneObject* knife =
        World::Instantiate(WeawponPrefab, WeawponLaunch->Position(), kNoTurn, AllBullet());
    knife->Get<FlyKnifeLogic>()->SetSkillData(skillData, way);
  }
  EffectSoundManager::PlaySingleMusic(EffectSoundType::飞镖);
}
