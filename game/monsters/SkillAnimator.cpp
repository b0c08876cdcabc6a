#include "game/monsters/SkillAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/SkillPiece.h"

REGISTER(SkillAnimator, Component)

namespace {

constexpr float kBoxHeight = 3;    // to either side
constexpr float kDeathLasts = 6;   // seconds
constexpr float kNarrow = 2;       // wide
constexpr float kHopHeight = .1f;  // of the way, a second
constexpr const char* kTriggers[] = {"Attack", "Skill_1", "Skill_2", "Skill_3"};

bool IsBlow(EliteState state) { return state >= EliteState::Attack && state < EliteState::Die; }
const char* TriggerOf(EliteState state) {
  return kTriggers[static_cast<int>(state) - static_cast<int>(EliteState::Attack)];
}

float DelayOf(const std::vector<float>& delays, size_t i) {
  return i < delays.size() ? delays[i] : 0;
}

}  // namespace

void SkillAnimator::Init(SkilledMonster* owner, Animator* animator) {
  m_Owner = owner;
  m_Animator = animator;
}

// ------------------------------------------------------------------------------------- states
void SkillAnimator::SetState(EliteState state, bool wor) {
  SkilledMonster& owner = *m_Owner;
  if (state == EliteState::Die) return Fall();
  if (owner.m_State == EliteState::Die) return;
  if (IsBlow(state)) {
    m_Animator->SetTrigger(TriggerOf(state));
    owner.m_State = EliteState::Ready;
  } else if (state != EliteState::Ready) {
    const bool runs = state == EliteState::Run;
    owner.m_State = state;
    m_Animator->SetBool("IsWalk", runs && wor);
    m_Animator->SetBool("IsRun", runs && !wor);
    owner._mesh_agent->speed = runs ? (wor ? owner.moveSpeed() : owner.runSpeed()) : 0;
  }
}

void SkillAnimator::Fall() {
  if (m_Owner->m_State != EliteState::Die)
    ShowEffect(m_Owner->m_DieEffect, m_Owner->object->Position(), kDeathLasts);
  m_Owner->m_State = EliteState::Die;
  EffectSoundManager::StopSingleSustainMusic(m_Owner->object);
  m_Owner->_mesh_agent->Enable(false);
  EndMove();
  m_Animator->SetBool("IsDie", true);
}

void SkillAnimator::Rebirth() {
  EndMove();
  for (const char* death : {"IsDie", "IsDie_0", "IsDie_1"}) m_Animator->SetBool(death, false);
  m_Owner->_mesh_agent->Enable(true);
  m_Owner->m_State = EliteState::Idle;
}

void SkillAnimator::SetAnimatorState(int state) {
  const auto wanted = static_cast<EliteState>(state);
  if (IsBlow(wanted)) return m_Animator->SetTrigger(TriggerOf(wanted));
  m_Animator->SetBool("IsWalk", false);
  m_Animator->SetBool("IsRun", wanted == EliteState::Run);
  m_Animator->SetBool("IsDie", wanted == EliteState::Die);
}

void SkillAnimator::AnimationResponseState(int state) {
  SkilledMonster& owner = *m_Owner;
  if (owner.m_State == EliteState::Die) return;
  if (state < 0) return SetState(EliteState::Idle, false);
  owner.m_State = static_cast<EliteState>(state);
  owner._mesh_agent->speed = 0;
  if (owner.m_State == EliteState::Attack) m_AttackOriginPoint = owner.object->Position();
  PlayEffect(owner.m_State);
  Warn();
}

void SkillAnimator::PlayEffect(EliteState state) {
  const SkilledMonster& owner = *m_Owner;
  if (state == EliteState::Attack) {
    PlayLater(owner.m_AttackEffects, owner.m_AttackEffectDelayTimes);
    ShowLater(owner.m_ShowAttackEffects, owner.m_ShowAttackEffectDelayTimes);
  } else if (SkillPiece* skill = owner.SkillOf(state)) {
    skill->Announce();
    PlayLater(skill->m_SkillEffects, skill->m_SkillEffectDelayTimes);
    ShowLater(skill->m_ShowSkillEffects, skill->m_ShowSkillEffectDelayTimes);
  }
}

void SkillAnimator::PlayLater(const std::vector<Ref<SkillEffectBase>>& effects,
                              const std::vector<float>& delays) {
  for (size_t i = 0; i < effects.size(); i++)
    CallLater(
        [this, effect = effects[i]] {
          if (effect && !m_Owner->_is_death) effect->Play();
        },
        DelayOf(delays, i));
}

void SkillAnimator::ShowLater(const std::vector<Ref<SceneObject>>& effects,
                              const std::vector<float>& delays) {
  for (size_t i = 0; i < effects.size(); i++)
    CallLater(
        [this, effect = effects[i]] {
          if (!effect || m_Owner->_is_death) return;
          effect->Show(false);
          effect->Show(true);  // from its beginning
        },
        DelayOf(delays, i));
}

// --------------------------------------------------------------------------------------- hits
void SkillAnimator::Hit(const Shape& shape) {
  const SkilledMonster& owner = *m_Owner;
  const SkillPiece* skill = owner.SkillOf(owner.m_State);
  if (IsHarmless() || (!skill && owner.m_State != EliteState::Attack)) return;
  const Area area = AreaOf(shape);
  for (SceneObject* prey : shape.isBox ? PreyIn(area.box, Prey()) : PreyIn(area.cone, Prey()))
    if (Hurt(*prey, skill ? skill->data.Attack : owner.baseAttribute.Attack) && shape.pushes)
      PushBack(*prey, m_AttackOriginPoint, owner.object->Forward());
  Warn();
}

void SkillAnimator::Warn() {
  static const std::pair<const char*, Shape> kBlows[] = {
      {"SphereHit", {}},
      {"SphereHitAndRepulsion", {.pushes = true}},
      {"RectHit", {.isBox = true}},
      {"RectHitAndRepulsion", {.isBox = true, .pushes = true}},
      {"LongRectHit", {.isBox = true, .isNarrow = true}}};
  if (IsHarmless() || (Tower() && Prey() != Whom::Heroes)) return;  // heroes need not care
  for (const auto& [event, shape] : kBlows) {
    const float seconds = m_Animator->TimeTo(event);
    if (seconds == 0) continue;
    Area area = AreaOf(shape);
    area.box.centre.y = area.cone.tip.y = m_Owner->object->Position().y;
    const bool goesAlong = m_IsSelfOriginPoint || m_Owner->m_State == EliteState::Attack;
    shape.isBox ? m_Owner->Warn(area.box, seconds, goesAlong)
                : m_Owner->Warn(area.cone, seconds, goesAlong);
  }
}

SkillAnimator::Area SkillAnimator::AreaOf(const Shape& shape) {
  const SkilledMonster& owner = *m_Owner;
  const SkillPiece* skill = owner.SkillOf(owner.m_State);
  const float range = skill ? skill->data.Attack_Range : owner.baseAttribute.Hit_Range;
  float width = skill ? skill->data.Attack_Width : range;
  if (shape.isNarrow && (!skill || width == 0)) width = kNarrow;
  Aim(shape, skill, range);
  return {{m_AttackOriginPoint, {width / 2, kBoxHeight, range / 2}, owner.object->Rotation()},
          {m_AttackOriginPoint, owner.object->Forward(), range, AngleOf(skill, shape)}};
}

// Blows of an attack are around itself. Those of a skill are where the skill or its clip said.
void SkillAnimator::Aim(const Shape& shape, bool isSkill, float size) {
  if (!m_IsSelfOriginPoint && (isSkill || (shape.isBox && shape.pushes))) return;
  const float ahead = isSkill && !shape.isNarrow ? m_HitCenterForwardOffset * size : 0;
  m_AttackOriginPoint = m_Owner->object->Position() + m_Owner->object->Forward() * ahead;
}

// -------------------------------------------------------------------------------------- moves
void SkillAnimator::StartMove(float duration) {
  m_InitDistance = glm::distance(m_Owner->object->Position(), m_TargetPoint);
  if (duration == 0) return;
  m_SpeedOffset = 1 / std::abs(duration);
  (duration < 0 ? m_IsMove : m_IsBMove) = true;
  if (duration > 0) m_IsBDown = false;
}

void SkillAnimator::StartForwardMove(float duration) {
  if (duration != 0) m_SpeedOffset = 1 / duration;
  m_IsForwardMove = true;
}

void SkillAnimator::EndMove() {
  m_IsMove = m_IsBMove = m_IsForwardMove = false;
  m_Path.clear();
  object->SetLocalPosition(vec3(0));
}

// Walls stop it as they stop its agent. With that switched off it flies over all things.
void SkillAnimator::Update() {
  if (!m_IsMove && !m_IsBMove && !m_IsForwardMove) return;
  SceneObject& owner = *m_Owner->object;
  const float step = m_SpeedOffset * Time::delta * m_MoveSpeed;
  if (m_IsForwardMove) return owner.Move(owner.Forward() * step);
  if (m_IsMove && !m_Path.empty()) return FollowPath(step);
  if (!m_IsMove) Hop();
  const vec3 way = m_TargetPoint - owner.Position();
  if (glm::length(way) > step + kStopsBefore) owner.Move(Normalized({way.x, 0, way.z}) * step);
}

void SkillAnimator::FollowPath(float step) {
  vec3 place = m_Owner->object->Position();
  while (!m_Path.empty() && step > 0) {
    const vec3 way(m_Path.front().x - place.x, 0, m_Path.front().z - place.z);
    const float length = glm::length(way);
    place += length > step ? way * (step / length) : way;
    step -= length;
    if (step >= 0) m_Path.erase(m_Path.begin());
  }
  m_IsMove = !m_Path.empty();
  m_Owner->object->SetPosition(place);
}

// Only its model leaves the ground.
void SkillAnimator::Hop() {
  const float up = m_InitDistance * kHopHeight * Time::delta * m_MoveSpeed;
  const float height = object->LocalPosition().y + (m_IsBDown ? -up : up);
  object->SetLocalPosition({0, std::max(height, 0.f), 0});
}

void SkillAnimator::SetTransformToFollowTarget() {
  if (const SceneObject* prey = m_Owner->m_FollowTarget)
    m_TransferPosition = prey->Position() + prey->Forward() * BeforePrey();
}

void SkillAnimator::TransferToPoint() {
  if (!m_Owner->m_FollowTarget) return;
  ShowFlight(m_Owner->object, m_Owner->object->Position());
  m_Owner->object->SetPosition(m_TransferPosition);
  const vec3 prey = m_Owner->m_FollowTarget->Position(), way = prey - m_TransferPosition;
  m_Owner->object->SetForward({way.x, 0, way.z});
  HeadFor(*m_Owner->_mesh_agent, prey, false);
}

void SkillAnimator::DisableAgent() { m_Owner->_mesh_agent->Enable(false); }
void SkillAnimator::EnableAgent() { m_Owner->_mesh_agent->Enable(!m_Owner->_is_death); }

// ---------------------------------------------------------------------------- other clip events
void SkillAnimator::PlaySkillAction() {
  if (m_SkillAction && m_Owner->m_State != EliteState::Die) m_SkillAction();
}

void SkillAnimator::ShakeCamera() {
  if (SoldierMgr::_instance && m_Owner->m_State != EliteState::Die)
    SoldierMgr::_instance->DOShakePosition();
}

void SkillAnimator::SwitchMono(bool on) {
  if (m_Mono) m_Mono->Enable(on);
}

void SkillAnimator::PlayAudio(std::string sound) { PlaySoundNamed(sound); }
// Not in the frame of its death: nobody would end it.
void SkillAnimator::PlaySustainAudio(std::string sound) {
  if (m_Owner->m_State != EliteState::Die) SustainSoundNamed(sound, m_Owner->object);
}
void SkillAnimator::StopSustainAudio(std::string sound) { StopSoundNamed(sound, m_Owner->object); }
