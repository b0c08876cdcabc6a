/*
 * Moves the boss unseen to its prey and lets it break out there. At first the clip carries it.
 * Update then calls Follow, which sends the navigation agent after prey that is too far away and
 * starts Surface when the prey is near and the loop of the dive almost over. Surface runs over
 * many frames, sets the position itself, circles inwards, hurts what is around and shows the boss
 * again.
 */
#include "game/bosses/pieces/HideInGroundAndSphereShowSkill.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "game/monsters/Prey.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(HideInGroundAndSphereShowSkill, BossSkillBase)

namespace {

constexpr float kBuried = 3;       // seconds, until nothing of it is left above
constexpr float kHurries = 3;      // times its speed
constexpr float kToCircle = 15;    // units a second
constexpr float kBreaksOut = .2f;  // seconds

vec3 OnCircle(float angle, float radius) {
  return vec3(std::sin(angle), 0, std::cos(angle)) * radius;
}

}  // namespace

void HideInGroundAndSphereShowSkill::PlaySkill() {
  m_BossController->HideAs("Mouse");
  if (m_InGroundEffect) m_InGroundEffect->Show(true);
  Clip().m_MoveSpeed = m_MoveSpeed;
  Clip().m_TargetPoint = Target()->Position();
  m_IsMove = true;
  CallLater(
      [this] {
        // This runs three seconds after the dive, so tag and life are asked anew: the body is not
        // hidden if the boss has lost the tag or died.
        if (object->HasTag("Mouse") && !IsBossDead()) ShowBody(false);
      },
      kBuried);
  BossSkillBase::PlaySkill();
}

void HideInGroundAndSphereShowSkill::Update() {
  CoolDown();
  if (IsActive() && Target()) Follow();
}

void HideInGroundAndSphereShowSkill::Follow() {
  Agent& agent = *m_BossController->_mesh_agent;
  const vec3 prey = Target()->Position();
  if (glm::distance(object->Position(), prey) > m_MaxRadius) {
    if (Clip().m_IsMove) {
      Clip().EndMove();
      agent.speed = m_MoveSpeed * kHurries;
    }
    return HeadFor(agent, prey, false);
  }
  const Animator& animator = *m_BossController->boss_Animator;
  if (!m_IsMove || animator.State() != "Skill_3_A" || animator.Progress() <= .9f) return;
  // Cleared before the routine starts, or the next frame could start a second one.
  m_IsMove = false;
  agent.speed = 0;
  StartRoutine(&HideInGroundAndSphereShowSkill::Surface, prey);
}

Routine HideInGroundAndSphereShowSkill::Surface(vec3 centre) {
  Clip().EndMove();
  float radius = m_MaxRadius, angle = 0;
  const vec3 start = object->Position(), goal = centre + OnCircle(angle, radius);
  const float way = glm::distance(start, goal);
  // The warning lasts until the blow. With a way of 6, a radius of 3 that shrinks by 1 a second,
  // and the last wait, that is 0.4 + 3 + 0.2 = 3.6 seconds. The centre stays where the prey stood
  // at the start.
  m_BossController->Warn(Circle{centre, data.Attack_Range},
                         way / kToCircle + m_MaxRadius / m_RadiusSpeed + kBreaksOut);
  for (float t = 0; t < 1; t += Time::delta * kToCircle / way) {
    object->SetPosition(Lerp(start, goal, t));
    co_await NextFrame();
  }
  while (radius > 0) {
    angle += m_MoveSpeed * Time::delta;
    radius -= m_RadiusSpeed * Time::delta;
    object->SetPosition(centre + OnCircle(angle, radius));
    co_await NextFrame();
  }
  m_BossController->boss_Animator->SetTrigger("LeaveGround");
  ShowBody(true);
  co_await Seconds(kBreaksOut);
  // It may have died during the wait. Then nobody is hurt, but the effects still change and ShowUp
  // still ends the hiding.
  if (!IsBossDead()) HurtAround(object->Position(), data.Attack_Range);
  if (m_InGroundEffect) m_InGroundEffect->Show(false);
  if (m_OutGroundEffect) {
    m_OutGroundEffect->Show(false);
    m_OutGroundEffect->Show(true);
  }
  m_BossController->ShowUp();
}

void HideInGroundAndSphereShowSkill::ShowBody(bool on) const {
  for (SceneObject* part : m_BossController->_change_material_obj)
    if (part) part->Show(on);
}

}  // namespace BossNew
