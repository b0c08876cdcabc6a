#include "game/monsters/EliteAnimatorController.h"

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/navigation/Agent.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/EliteSkillBase.h"
#include "game/monsters/Prey.h"

REGISTER(EliteAnimatorController, Component)

namespace {
constexpr float kViewAngle = 60;  // degrees to either side
constexpr float kBoxHeight = 3;   // to either side
constexpr float kBeforePrey = 2;
}  // namespace

void EliteAnimatorController::Init(EliteMonsterBase* eliteMonsterBase, Animator* animator) {
  m_EliteMonsterBase = eliteMonsterBase;
  m_Animator = animator;
}

void EliteAnimatorController::SetState(EliteState eliteState, bool wor) {
  EliteMonsterBase& elite = *m_EliteMonsterBase;
  if (elite.m_EliteState == EliteState::Die) return;
  switch (eliteState) {
    case EliteState::Idle:
    case EliteState::Run: {
      const bool runs = eliteState == EliteState::Run;
      elite.m_EliteState = eliteState;
      m_Animator->SetBool("IsWalk", runs && wor);
      m_Animator->SetBool("IsRun", runs && !wor);
      elite._mesh_agent->speed = runs ? (wor ? elite.moveSpeed : elite.runSpeed) : 0;
      break;
    }
    case EliteState::Attack:
      m_Animator->SetTrigger("Attack");
      elite.m_EliteState = EliteState::Ready;
      break;
    case EliteState::Skill_1:
      m_Animator->SetTrigger("Skill_1");
      elite.m_EliteState = EliteState::Ready;
      break;
    case EliteState::Skill_2:
      m_Animator->SetTrigger("Skill_2");
      elite.m_EliteState = EliteState::Ready;
      break;
    case EliteState::Skill_3:
      m_Animator->SetTrigger("Skill_3");
      elite.m_EliteState = EliteState::Ready;
      break;
    case EliteState::Die:
      Fall();
      break;
    case EliteState::Ready:
      break;
  }
}

void EliteAnimatorController::Fall() {
  m_EliteMonsterBase->m_EliteState = EliteState::Die;
  m_EliteMonsterBase->_mesh_agent->Enable(false);
  m_Animator->SetBool(Chance::Int(0, 2) == 0 ? "IsDie_0" : "IsDie_1", true);
  m_Animator->SetBool("IsDie", true);
}

void EliteAnimatorController::AnimationResponseState(int state) {
  EliteMonsterBase& elite = *m_EliteMonsterBase;
  if (elite.m_EliteState == EliteState::Die) return;
  if (state < 0) return SetState(EliteState::Idle, false);
  elite.m_EliteState = static_cast<EliteState>(state);
  elite._mesh_agent->speed = 0;
  if (elite.m_EliteState == EliteState::Attack)
    return ShowEffects(elite.m_ShowAttackEffects, elite.m_ShowAttackEffectDelayTimes);
  for (EliteSkillBase* skill : elite.m_EliteSkills)
    if (skill->m_SkillState == elite.m_EliteState)
      ShowEffects(skill->m_ShowSkillEffects, skill->m_ShowSkillEffectDelayTimes);
}

void EliteAnimatorController::ShowEffects(const std::vector<Ref<SceneObject>>& effects,
                                          const std::vector<float>& delays) {
  for (size_t i = 0; i < effects.size(); i++) {
    const Ref<SceneObject> effect = effects[i];
    CallLater(
        [this, effect] {
          if (!effect || m_EliteMonsterBase->_is_death) return;
          effect->Show(false);
          effect->Show(true);  // from its beginning
        },
        i < delays.size() ? delays[i] : 0);
  }
}

// --------------------------------------------------------------------------------------- hits
void EliteAnimatorController::Hit(Shape shape) {
  const EliteMonsterBase& elite = *m_EliteMonsterBase;
  const EliteSkillBase* skill = nullptr;
  for (EliteSkillBase* one : elite.m_EliteSkills)
    if (one->m_SkillState == elite.m_EliteState) skill = one;
  if (elite._is_only_one_target || (!skill && elite.m_EliteState != EliteState::Attack)) return;
  const int64_t damage = skill ? skill->data.Attack : elite.baseAttribute.Attack;
  const float range = skill ? skill->data.Attack_Range : elite.baseAttribute.Hit_Range;
  const float width = skill ? skill->data.Attack_Width : range;
  const float angle = skill && shape.pushes ? skill->m_HitAngle : kViewAngle;
  const vec3 place = elite.object->Position();
  const Box box{place, {width / 2, kBoxHeight, range / 2}, elite.object->Rotation()};
  const Cone cone{place, elite.object->Forward(), range, angle};
  for (SceneObject* prey :
       shape.isBox ? PreyIn(box, Whom::TowerElseHeroes) : PreyIn(cone, Whom::TowerElseHeroes))
    if (Hurt(*prey, damage) && shape.pushes) PushBack(*prey, *elite.object);
}

// ---------------------------------------------------------------------------- other clip events
void EliteAnimatorController::PlaySkillAction() {
  if (m_SkillAction) m_SkillAction();
}

void EliteAnimatorController::SetTransformToFollowTarget() {
  if (const SceneObject* prey = m_EliteMonsterBase->m_FollowTarget)
    m_TransferPosition = prey->Position() + prey->Forward() * kBeforePrey;
}

void EliteAnimatorController::TransferToPoint() {
  EliteMonsterBase& elite = *m_EliteMonsterBase;
  if (!elite.m_FollowTarget) return;
  elite.object->SetPosition(m_TransferPosition);
  const vec3 prey = elite.m_FollowTarget->Position(), way = prey - m_TransferPosition;
  elite.object->SetForward({way.x, 0, way.z});
  HeadFor(*elite._mesh_agent, prey, false);
}

void EliteAnimatorController::DisableAgent() { m_EliteMonsterBase->_mesh_agent->Enable(false); }
void EliteAnimatorController::EnableAgent() { m_EliteMonsterBase->_mesh_agent->Enable(true); }

void EliteAnimatorController::ShakeCamera() {
  if (SoldierMgr::_instance && m_EliteMonsterBase->m_EliteState != EliteState::Die)
    SoldierMgr::_instance->DOShakePosition();
}

void EliteAnimatorController::PlayAudio(std::string sound) {
  if (const Sound* found = Audio::Find(sound))
    EffectSoundManager::PlaySingleMusic(static_cast<EffectSoundType>(found->number));
  else
    Error("EliteAnimatorController", "{}:音效不存在", sound);
}
