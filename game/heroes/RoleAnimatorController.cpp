#include "game/heroes/RoleAnimatorController.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/render/Particles.h"
#include "game/battle/scenery/CameraShake.h"
#include "game/heroes/RoleBase.h"

REGISTER(RoleAnimatorController, Component)

namespace {

constexpr int kLower = 1, kUpper = 2;  // the animator's layers for legs and arms

const char* ClipOf(RoleAnimationType type) {
  switch (type) {
    case RoleAnimationType::StartRun:
      return "Move";
    case RoleAnimationType::StartAttackState:
      return "IdleB";
    case RoleAnimationType::Attack:
    case RoleAnimationType::Attack_1:
      return "Attack";
    case RoleAnimationType::Skill:
      return "Skill";
    case RoleAnimationType::StartDie:
      return "Die";
    case RoleAnimationType::StartParachute:
      return "Parachute";
    case RoleAnimationType::Upgrade:
      return "LevUp";
    case RoleAnimationType::ChangeWeapon:
      return "ChangeWeapon";
    default:
      return "";
  }
}

}  // namespace

void RoleAnimatorController::Created() {
  m_Animator = Get<Animator>();
  SetAttackAnimationSpeed(1);
  m_LayerProccess.assign(m_Animator->LayerCount(), 0);
  for (int layer = kLower; layer < m_Animator->LayerCount(); layer++)
    m_Animator->SetLayerWeight(layer, 0);
  for (const auto& [name, seconds] : m_Animator->Clips())
    m_AnimationLenths.emplace(name.substr(0, name.find('_')), seconds);
}

void RoleAnimatorController::PlayAnimation(RoleAnimationType type) {
  switch (type) {
    case RoleAnimationType::StartRun:
    case RoleAnimationType::StopRun: {
      const bool run = type == RoleAnimationType::StartRun;
      if (std::exchange(m_IsRun, run) == run) break;
      Blend(m_SetLower, kLower, run);
      break;
    }
    case RoleAnimationType::StartAttackState:
    case RoleAnimationType::StopAttackState: {
      const bool attack = type == RoleAnimationType::StartAttackState;
      if (std::exchange(m_IsAttackState, attack) != attack) Blend(m_SetUpper, kUpper, attack);
      m_Animator->SetBool("fights", attack);
      break;
    }
    case RoleAnimationType::Attack:
      m_Animator->SetTrigger("isShot");
      break;
    case RoleAnimationType::Attack_1:
      m_Animator->SetTrigger("isShot1");
      break;
    case RoleAnimationType::Skill:
      m_Animator->SetTrigger("Skill");
      break;
    case RoleAnimationType::Upgrade:
      m_Animator->SetTrigger("LevUp");
      break;
    case RoleAnimationType::ChangeWeapon:
      m_Animator->SetTrigger("ChangeWeapon");
      break;
    case RoleAnimationType::StartDie:
    case RoleAnimationType::StopDie:
      m_IsDie = type == RoleAnimationType::StartDie;
      if (m_IsDie && m_IsParachute) PlayAnimation(RoleAnimationType::StopParachute);
      m_Animator->SetBool("isDie", m_IsDie);
      break;
    case RoleAnimationType::StartParachute:
    case RoleAnimationType::StopParachute:
      m_IsParachute = type == RoleAnimationType::StartParachute;
      if (m_IsParachute && m_IsDie) PlayAnimation(RoleAnimationType::StopDie);
      m_Animator->SetBool("isFall", m_IsParachute);
      break;
  }
}

void RoleAnimatorController::Stagger() {
  const std::string now = m_Animator->State();
  if (now == "Idle" || now == "Watch") m_Animator->Play("Hit");
}

void RoleAnimatorController::GetUp() { m_Animator->Play("Revive"); }
void RoleAnimatorController::Hail(bool on) { m_Animator->SetBool("waits", on); }

void RoleAnimatorController::RaiseDust() {
  if (m_IsRun && !m_IsDie && m_RunDust) m_RunDust->Play();
}

void RoleAnimatorController::FallHeavily() {
  m_FallsHeavily = true;
  m_Animator->speed = .8f;
}

void RoleAnimatorController::HitsTheGround() {
  if (!m_FallsHeavily) return;
  if (m_CaptainLands) m_CaptainLands->Play();
  ShakeCamera(4);
}

void RoleAnimatorController::BeginsToFall() {
  if (auto hero = Get<RoleBase>()) hero->BeginsToFall();  // a ninja's copy has none
}

float RoleAnimatorController::GetAnimationTime(RoleAnimationType type) const {
  const auto found = m_AnimationLenths.find(ClipOf(type));
  return found == m_AnimationLenths.end() ? 0 : found->second;
}

void RoleAnimatorController::SetAttackAnimationSpeed(float speed) {
  m_Animator->SetFloat("AttackSpeed", speed);
}

void RoleAnimatorController::Blend(RoutineHandle& running, int layer, bool on) {
  running.Stop();
  running = StartRoutine(&RoleAnimatorController::SetLayerC, layer, on);
}

Routine RoleAnimatorController::SetLayerC(int layer, bool on) {
  const float end = on ? 0.5f : 0, step = on ? 0.5f : -0.5f;
  float& part = m_LayerProccess.at(layer);
  part = std::max(part, 0.f);
  while (std::abs(part - end) <= 0.5f) {
    part += step * Time::delta * m_ChangeSpeed;
    m_Animator->SetLayerWeight(layer, part);
    co_await NextFrame();
  }
  part = end;
  m_Animator->SetLayerWeight(layer, 2 * end);
}
