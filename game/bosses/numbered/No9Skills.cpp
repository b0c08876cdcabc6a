/*
 * Gives the boss a sword with a spell of haste, then a dash and a thrust that need the sword. The
 * first skill swaps the animation graph and sets the weapon state, and SwordSkill::MayBegin holds
 * the other two back until that is done. Both sword skills switch the navigation agent off and
 * move him by a tween, so their ends and the shared BreakOff must switch it on again. The thrust
 * also keeps a list of those it has hit, which lives for one thrust.
 */
#include "game/bosses/numbered/No9Skills.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "game/bosses/numbered/Spots.h"
#include "game/foundation/Walls.h"
#include "game/foundation/sound/EffectSoundManager.h"

REGISTER(No9Skill_1, SkillBase)
REGISTER(SwordSkill, SkillBase)
REGISTER(No9Skill_2, SwordSkill)
REGISTER(No9Skill_3, SwordSkill)

namespace {
constexpr float kFaster = 2;
constexpr float kDashes = .5f;                       // seconds, however far
constexpr float kThrusts = 1, kFar = 20, kWide = 3;  // seconds; units, to either side
// How far ahead the thrust looks for an obstacle before it may begin.
constexpr float kFree = 3;                           // units before him, or he stays
}  // namespace

// ---------------------------------------------------------------------- 1: the sword, and haste
void No9Skill_1::Begin() {
  // The flag is set as it is read, so the sword is drawn on the first cast and later casts bring
  // only the haste.
  if (!std::exchange(IsChangeWeapon, true)) boss_Animator->SetTrigger("Skill1");
  SkillBase::Begin();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss提速);
  SpeedUp_Effect->Play();
  bossMonster->DownMonsterSpeed(kFaster, SustainTime, nullptr);
  CallLater(&No9Skill_1::SlowDown, SustainTime);
}

void No9Skill_1::OnSkill1_Over() {
  boss_Animator->SetGraph(Skill2_Ani);
  // The cast is unchecked: this skill must sit on a BossMonsterChild.
  static_cast<BossMonsterChild&>(*bossMonster).CurrentBossWeaponState =
      BossMonsterChild::BossWeaponState::Sword;
  ChangeBossNormalState();
}

void No9Skill_1::SlowDown() { SpeedUp_Effect->Stop(); }

// A blow or a skill that runs by then ends by itself.
void No9Skill_1::RecoverSkillCD() {
  SkillBase::RecoverSkillCD();
  // A later cast does not set the Skill1 trigger, so this brings him back if he is still in
  // StopSkill when the cooldown ends.
  if (bossMonster->CurrentBossState == BossState::StopSkill) ChangeBossNormalState();
}

void No9Skill_1::BreakOff() {
  SlowDown();
  // The flag was already set in Begin, so the graph tells whether the draw was really finished.
  // Broken off earlier, it goes back to false.
  IsChangeWeapon = boss_Animator->graph == Skill2_Ani;  // else he tries again
}

void No9Skill_1::PlayArrowAudio() { EffectSoundManager::PlaySingleMusic(EffectSoundType::boss弓); }
void No9Skill_1::PlaySwordAudio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞风声_小);
}

// ----------------------------------------------------------------------------- with the sword
bool SwordSkill::MayBegin() {
  return static_cast<BossMonsterChild&>(*bossMonster).CurrentBossWeaponState ==
         BossMonsterChild::BossWeaponState::Sword;
}

// Serves the dash and the thrust alike, wherever in the movement they are stopped.
void SwordSkill::BreakOff() {
  StopTweens(object);
  bossMonster->_mesh_agent->Enable(true);
}

// --------------------------------------------------------------------------------- 2: the dash
void No9Skill_2::OnSkill2_1Start() { Skill2_1Effect->Play(); }

void No9Skill_2::Skill2_1Audio() { EffectSoundManager::PlaySingleMusic(EffectSoundType::boss突进); }

// Seconds from his arrival to the blow.
float No9Skill_2::StrikesAfter() const {
  // The first layer must hold a state of this name, as the result is used unchecked. If it has no
  // such event, the answer is 0 and the warning covers just the dash.
  const auto* arrival = boss_Animator->graph->layers.front().Find("Skill2-3");
  for (const AnimatorGraph::Event& event : arrival->events)
    if (event.call == "Skill2DamageLogic") return event.at;
  return 0;
}

void No9Skill_2::OnSkill2_1Over() {
  // Without prey he dashes to where he stands, so the chain of clips still runs to its end and the
  // agent comes back on.
  const vec3 TargetPos = bossMonster->PlayerRoleTarget ? Prey().Position() : object->Position();
  if (bossMonster->PlayerRoleTarget) bossMonster->FaceTarget();
  bossMonster->_mesh_agent->Enable(false);
  boss_Animator->SetTrigger("Skill2-2");
  Skill2_2Effect->Play();
  // The blow belongs to a later clip, so the time is added up by hand: an event at .3 gives .5 +
  // .3 = .8 seconds.
  bossMonster->Warn(Circle{TargetPos, bossMonster->baseAttribute.Hit_Range},
                    kDashes + StrikesAfter());
  MoveWorldTo(object, TargetPos, kDashes).Then(this, [this] {
    boss_Animator->SetTrigger("Skill2-3");
  });
}

void No9Skill_2::OnSkill2_3Start() { Skill2_3Effect->Play(); }
void No9Skill_2::Skill2_3Audio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞风声_大);
}

// Reaches as far as the circle shown before the dash, since both take Hit_Range.
void No9Skill_2::Skill2DamageLogic() { HitTarget(bossMonster->baseAttribute.Hit_Range, Blow()); }

void No9Skill_2::OnSkill2_3Over() {
  bossMonster->_mesh_agent->Enable(true);
  ChangeBossNormalState();
}

// ------------------------------------------------------------------------------- 3: the thrust
bool No9Skill_3::MayBegin() {
  const vec3 from = object->Position(), way = Prey().Position() + kEyes - from;
  // Besides the sword he needs room: anything on the TransparentObj layer within kFree towards the
  // prey keeps the thrust from starting.
  return SwordSkill::MayBegin() &&
         !Physics::Ray(from + kEyes, Normalized(way), kFree, MaskOf(Layer::TransparentObj));
}

void No9Skill_3::Begin() {
  SkillBase::Begin();
  const vec3 way = Normalized(Prey().Position() - object->Position());
  const vec3 flat{way.x, 0, way.z};
  const std::optional<float> wall = WayToWall(object->Position(), flat, kFar);
  // Stops kWide short of a wall. A wall 12 units off gives a way of 9, one 2 units off gives 0,
  // and with none in reach he goes the full 20.
  TargetPos = object->Position() + flat * (wall ? std::max(*wall - kWide, 0.f) : kFar);
  bossMonster->_mesh_agent->Enable(false);
}

void No9Skill_3::OnSkill3Start() {
  Skill3Effect->Play();
  const vec3 from = object->Position();
  // The box runs kWide past both ends, because he hurts all around himself from start to finish. A
  // way of 9 gives a half-length of 4.5 + 3 = 7.5.
  Warn(Box{(from + TargetPos) * .5f,
           {kWide, 1, glm::distance(from, TargetPos) / 2 + kWide},
           object->Rotation()},
       "moveBossPosition");
}

void No9Skill_3::moveBossPosition() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::旋风突刺);
  // Lets Update deal damage, from the first moment of the movement until Arrive.
  IsSkill = true;
  MoveWorldTo(object, TargetPos, kThrusts).Then(this, [this] {
    bossMonster->_mesh_agent->Enable(true);
    Arrive();
  });
}

void No9Skill_3::Arrive() {
  Skill3Effect->Stop();
  IsSkill = false;
  // Emptied so that the next thrust can hurt the same prey again.
  DumageTargets.clear();
}

void No9Skill_3::Update() {
  if (!IsSkill) return;
  for (const Ref<SceneObject> prey : PreyIn(Around(kWide), Whom::HeroesAndTower)) {
    // Prey stays in reach for many frames; without the list it would be hurt in each of them.
    if (std::ranges::find(DumageTargets, prey) != DumageTargets.end()) continue;
    DumageTargets.push_back(prey);
    Hurt(*prey, Blow());
  }
}

void No9Skill_3::BreakOff() {
  SwordSkill::BreakOff();
  // The stopped tween no longer brings him to Arrive. Without this call IsSkill would stay on and
  // he would go on hurting whoever comes near.
  Arrive();
}
