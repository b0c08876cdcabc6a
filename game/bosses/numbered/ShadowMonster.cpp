/*
 * Runs a summoned boss whose life hangs on its master's, and the skill with which it feeds that
 * master. A missing or dead master ends the shadow at its next physics step, an emptied life ends
 * it at once, and both ways go through Vanish. The skill adds up what it drains in
 * TempSuckBloodNumber, then sends the sum off as a drop that heals the master when it lands.
 */
#include "game/bosses/numbered/ShadowMonster.h"

#include <utility>

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"

REGISTER(ShadowMonster, BossMonster)
REGISTER(ShadowSkill, No10Skill_1)

namespace {
constexpr float kGoneWithMaster = 1, kShadowGone = 2;  // seconds
constexpr float kFlight = 1, kHealStays = 2;
constexpr vec3 kMastersHeart{0, 2, 0};
}  // namespace

void ShadowMonster::Started() {
  BossMonster::Started();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss影召唤);
  // Tied to this object: Vanish has to stop it with the same one.
  EffectSoundManager::PlaySingleSustainMusic(EffectSoundType::boss影维持, object);
}

// In any other state the target stays as it is, so a skill that changed the state keeps the prey
// it turned to.
void ShadowMonster::DetectionTarget() {
  if (CurrentBossState == BossState::Normal) BossMonster::DetectionTarget();
}

void ShadowMonster::PhysicsStep() {
  if (_is_death) return;
  // An unset master counts as dead, so MainBodymonster has to be set before the first step.
  if (MainBodymonster && !MainBodymonster->_is_death) return BossMonster::PhysicsStep();
  // The object stays for another second after this, and its steps go on; the flag lets the end run
  // only once.
  _is_death = true;
  BossDie();
  Vanish(kGoneWithMaster);
}

void ShadowMonster::UpdateHp(int64_t Value) {
  if (_is_death) return;
  // Only losses grow. With a frailty of 10 a hit of -50 takes 500, while a gain of 50 stays 50.
  BossMonster::UpdateHp(Value < 0 ? Multiply(Value, frailty) : Value);
  if (CurrentHp > 0) return;
  Vanish(kShadowGone);
  // Only a shadow that is beaten reports here, not one that goes with its master.
  if (no10_3) no10_3->RemoveShadowBoss(object);
}

void ShadowMonster::Vanish(float seconds) {
  boss_Animator->Play("Death");
  EndSkills();
  EffectSoundManager::StopSingleSustainMusic(object);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::影死亡);
  _mesh_agent->Enable(false);
  World::Destroy(object, seconds);
}

// ------------------------------------------------------------------------------ drains for him
void ShadowSkill::Drain(SceneObject& prey) {
  Hurt(prey, skillData.Attack, prey.HasTag("DefenseTower"));
  // Counts the full Attack, whatever Hurt makes of it: three calls at 40 add 120.
  TempSuckBloodNumber += static_cast<float>(skillData.Attack);
}

void ShadowSkill::Swallow() {
  const Ref<BossMonster> master = static_cast<ShadowMonster&>(*bossMonster).MainBodymonster;
  if (!zhutijiaxue_fly || !master) return;
  // Emptied only after the check above, so without a drop or a master the sum waits for the next
  // call.
  const int64_t blood = ToInt64(std::exchange(TempSuckBloodNumber, 0.f));
  SceneObject* drop = World::Instantiate(zhutijiaxue_fly, object->Position(), kNoTurn, AllBullet());
  drop->Show(true);
  // The goal is worked out once, at the start. The lambda holds the sum and its own Refs instead
  // of `this`, as the shadow may be gone before the drop arrives.
  MoveWorldTo(drop, master->object->Position() + kMastersHeart, kFlight)
      .Then(drop, [drop, master, blood, heal = zhutijiaxue] {
        World::Destroy(drop);
        // The master may have gone during the flight.
        if (!master) return;
        ShowEffectOn(*master->object, heal, kHealStays);
        master->UpdateHp(blood);
      });
}
