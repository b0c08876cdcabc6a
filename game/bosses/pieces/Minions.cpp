/*
 * Gives three kinds of minion their own decisions on top of the elite monster's. The wolf stays
 * with its boss unless prey comes near him; the rabbit is a wolf that goes wild once its boss is
 * gone. The scorpion runs up to its prey and blows itself up, or does so where it stands if it
 * cannot get away from there. Its two ways to that end meet in StartDetonation.
 */
#include "game/bosses/pieces/Minions.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Visual.h"
#include "game/bosses/BossBlood.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(WolfMonsterController, EliteMonsterSub)
REGISTER(RabbitMonsterController, WolfMonsterController)
REGISTER(ScorpionMonsterController, EliteMonsterSub)

namespace {
constexpr float kStuck = 3;  // seconds at one place
constexpr int kBlinks = 4;
constexpr float kBlink = .1f;  // seconds, dark and bright each
}  // namespace

// --------------------------------------------------------------------------------------- wolf
void WolfMonsterController::InitAttribute(int MonsterID) {
  EliteMonsterSub::InitAttribute(MonsterID);
  if (m_ShowHP) object->Add<BossBlood>()->InitBlood(TotleHp, false, _blood_obj, 0);
}

void WolfMonsterController::Decide() {
  const auto toBoss = [&](const SceneObject& who) {
    return glm::distance(who.Position(), m_ParentMonster->object->Position());
  };
  // HasBoss comes before the distance, which reads the boss's place. Prey close enough to him is
  // fought like by any elite.
  if (!m_IsProtectedParent || !HasBoss() || toBoss(*m_FollowTarget) <= m_ParentAttackRange)
    return EliteMonsterSub::Decide();
  const bool runs = m_State == EliteState::Run;
  // Other states, such as an attack, are left to run out.
  if (!runs && m_State != EliteState::Idle) return;
  // Two distances keep it from starting and stopping at one border. With an Attack_Range of 2 and
  // a Hit_Range of 4 it sets out beyond 4 and runs until it is within 2; at 3 it goes on with what
  // it was doing.
  if (toBoss(*object) > (runs ? baseAttribute.Attack_Range : baseAttribute.Hit_Range)) {
    m_AnimatorController->SetState(EliteState::Run, false);
    if (_mesh_agent->IsEnabled()) _mesh_agent->SetDestination(m_ParentMonster->object->Position());
  } else if (runs) {
    m_AnimatorController->SetState(EliteState::Idle, false);
  }
}

// ------------------------------------------------------------------------------------- rabbit
void RabbitMonsterController::Update() {
  WolfMonsterController::Update();
  if (m_AnimatorController && !_is_death && !m_IsCrazy && !HasBoss()) Crazy();
}

void RabbitMonsterController::UpdateHp(int64_t Value) {
  WolfMonsterController::UpdateHp(
      m_IsCrazy ? ToInt64(m_GetHitCrazyOffset * static_cast<float>(Value)) : Value);
}

void RabbitMonsterController::Crazy() {
  // Update asks for this flag, so the factors below are applied once and do not pile up frame
  // after frame.
  m_IsCrazy = true;
  baseAttribute.Attack = ToInt64(m_AttackCrazyOffset * static_cast<float>(baseAttribute.Attack));
  baseAttribute.Run_Speed *= m_RunCrazyOffset;
  // Replaces as many as both lists have: of three wild effects and two usual ones, the first two
  // are taken. The delays below follow the same rule.
  std::ranges::copy_n(m_ShowCrazyAttackEffects.begin(),
                      std::min(m_ShowCrazyAttackEffects.size(), m_ShowAttackEffects.size()),
                      m_ShowAttackEffects.begin());
  std::ranges::copy_n(
      m_ShowCrazyAttackEffectDelayTimes.begin(),
      std::min(m_ShowCrazyAttackEffectDelayTimes.size(), m_ShowAttackEffectDelayTimes.size()),
      m_ShowAttackEffectDelayTimes.begin());
  boss_Animator->Play("Skill");
  boss_Animator->SetBool("IsSkill", true);
  for (SceneObject* effect : m_CrazyEffect) {
    if (!effect) return Error(Where(), "疯狂模式特效未挂载");
    effect->Show(true);
  }
}

// ----------------------------------------------------------------------------------- scorpion
void ScorpionMonsterController::Started() {
  EliteMonsterSub::Started();
  ShowEffect(m_ShowEffect, object->Position(), 3);
  StartRoutine(&ScorpionMonsterController::CheckNavMesh);
}

void ScorpionMonsterController::UpdateHp(int64_t Value) {
  if (!m_DontDamageFlag) EliteMonsterSub::UpdateHp(Value);
}

void ScorpionMonsterController::Decide() {
  if (m_DistanceForTarget >= baseAttribute.Attack_Range) return Chase();
  m_DontMoveAndAttack = true;
  m_AnimatorController->SetState(EliteState::Attack, false);
  m_State = EliteState::Attack;
  StartDetonation();
}

Routine ScorpionMonsterController::CheckNavMesh() {
  const vec3 place = object->Position();
  co_await Seconds(kStuck);
  // Not moved at all in three seconds means it is stuck, so it goes off here.
  if (object->Position() == place) StartDetonation();
}

void ScorpionMonsterController::StartDetonation() {
  // Both Decide and CheckNavMesh may come here, and Decide again and again; the flag lets one
  // detonation through.
  if (m_Detonate || _is_death) return;
  m_Detonate = true;
  StartRoutine(&ScorpionMonsterController::Detonate);
}

Routine ScorpionMonsterController::Detonate() {
  _mesh_agent->Enable(false);
  // The place is fixed before the warning, so the sign and the harm cover the same circle.
  const Circle blast{object->Position(), baseAttribute.Hit_Range};
  Warn(blast, 2 * kBlinks * kBlink);
  // Eight passes of 0.1 seconds, dark on even ones and bright on odd ones, fill the 0.8 seconds of
  // the warning.
  for (int i = 0; i < 2 * kBlinks; i++) {
    for (Visual* visual : object->AllBelow<Visual>())
      visual->SetValue("_HitRole", vec4(static_cast<float>(i % 2)));
    co_await Seconds(kBlink);
  }
  // Killed while it blinked, it hurts nobody, but the burst is still shown and the object still
  // goes.
  if (!_is_death) {
    EffectSoundManager::PlaySingleMusic(EffectSoundType::小蝎子自爆);
    for (SceneObject* hero : PreyIn(blast)) Hurt(*hero, baseAttribute.Attack);
  }
  ShowEffect(m_BoomEffect, object->Position(), 3);
  // With the flag set, UpdateHp would swallow the blow that follows. Twice its whole life is
  // taken, so that none is left.
  m_DontDamageFlag = false;
  UpdateHp(Multiply(TotleHp, -2));
  World::Destroy(object);
}

}  // namespace BossNew
