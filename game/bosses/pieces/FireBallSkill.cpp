/*
 * Throws a ball that explodes where the prey stood, and lets a weakened boss raise a smaller copy
 * of itself there. Init finds the ball among the skill's effects and gives it a callback;
 * PlaySkill fixes the target, Announce marks it, and the ball flies from Enabled on until Boom
 * calls BirthShadow. While m_Shadow is set no further copy is raised, and Update sinks a dead one.
 * SkillEffectMove stands apart: it slides an effect towards the reach of the running skill.
 */
#include "game/bosses/pieces/FireBallSkill.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "game/battle/MonsterManage.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/effects/VesselPool.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadBossSkillTable.h"
#include "game/monsters/TrailDamageCheckCatch.h"

namespace BossNew {

REGISTER(FireBallSkill, BossSkillBase)
REGISTER(EffectMoveAndCheckTarget, SkillEffectBase)
REGISTER(SkillEffectMove, SkillEffectBase)

namespace {
constexpr float kBallSpeed = 30;
constexpr float kShadowSize = .75f;
constexpr int kShadowPart = 3;                           // of life and attacks
constexpr float kCopyFlies = .4f, kCopyEffectStays = 3;  // seconds
constexpr float kSinks = 1, kGone = -5;
constexpr float kSlides = 10;  // a second: this part of what is missing
}  // namespace

// --------------------------------------------------------------------------------------- skill
void FireBallSkill::Init(BossController* bossController, int id) {
  BossSkillBase::Init(bossController, id);
  const auto& row = bossController->baseAttribute;
  // The two lists are read in pairs, so the shorter one sets the limit. The row paired with
  // m_SpawnSkillId gives the share of life below which a copy may come.
  const int kinds = std::min(row._skill_type_list.Count(), row.AllowLoadSkillID.Count());
  for (int i = 0; i < kinds; i++)
    if (row._skill_type_list[i] == m_SpawnSkillId)
      if (const auto* shadow =
              ReadBossSkillTable::_Instance->AllBossSkillDataDic.Find(row.AllowLoadSkillID[i]))
        m_ShadowBelow = shadow->HP_Pro;
  for (SceneObject* effect : m_ShowSkillEffects)
    if (const auto ball = effect->Get<EffectMoveAndCheckTarget>()) {
      m_EffectMoveAndCheckTarget = ball->Init(this, [this](vec3 place) { BirthShadow(place); });
      // Under its new parent the ball does not turn with the boss while it flies, nor does it go
      // away with it, which is why Destroyed removes it.
      effect->SetParent(AllBullet());
    }
}

void FireBallSkill::PlaySkill() {
  // Must come before the clip begins, since both the warning and the ball's start read this place.
  if (m_EffectMoveAndCheckTarget && Target())
    m_EffectMoveAndCheckTarget->m_TargetPosition = Target()->Position();
  BossSkillBase::PlaySkill();
}

void FireBallSkill::Announce() {
  if (!m_EffectMoveAndCheckTarget) return;
  const vec3 place = m_EffectMoveAndCheckTarget->m_TargetPosition;
  // The warning covers the wait and the flight: a delay of .5 and a distance of 15 at speed 30
  // make 1 second.
  const float waits = m_ShowSkillEffectDelayTimes.empty() ? 0 : m_ShowSkillEffectDelayTimes[0];
  m_BossController->Warn(Circle{place, m_BossController->baseAttribute.Attack_Range},
                         waits + glm::distance(place, object->Position()) / kBallSpeed);
}

void FireBallSkill::Update() {
  CoolDown();
  if (!m_Shadow || !m_Shadow->_is_death) return;
  m_Shadow->object->Move(-kUp * kSinks * Time::delta);
  // Height counts from zero, not from where the copy died: one that fell at height 2 has 7 units
  // to sink.
  if (m_Shadow->object->Position().y < kGone) World::Destroy(m_Shadow->object);
}

void FireBallSkill::Destroyed() {
  if (m_EffectMoveAndCheckTarget) World::Destroy(m_EffectMoveAndCheckTarget->object);
}

void FireBallSkill::BirthShadow(vec3 position) {
  for (SceneObject* hero : PreyIn(Circle{position, m_BossController->baseAttribute.Attack_Range}))
    Hurt(*hero, m_BossController->AttackNumber);
  // The explosion has done its damage by now, whether or not a copy follows.
  if (!MayRaise() || !MonsterManage::_instance) return;
  SceneObject* made =
      MonsterManage::_instance->CreateMonsterByID(m_BossController->baseAttribute.ID);
  if (!made) return;
  m_Shadow = made->Get<BossController>();
  made->SetScale(kShadowSize);
  made->SetPosition(position);
  MoveTo(ShowEffect(m_CopyEffect, object->Position(), kCopyEffectStays), position, kCopyFlies);
  // The copy's own skill holds the copy as its shadow, so MayRaise refuses there and a copy does
  // not raise another.
  if (const auto skill = made->Get<FireBallSkill>()) skill->m_Shadow = m_Shadow;
  m_Shadow->ChangeAttribute(kShadowPart);
  m_Shadow->_is_reward = false;
}

bool FireBallSkill::MayRaise() const {
  const BossController& boss = *m_BossController;
  // With m_ShadowBelow .5 and 1000 life in full, a copy may come at 500 or less. A share of 0
  // rules it out.
  return m_ShadowBelow > 0 && !m_Shadow &&
         static_cast<float>(boss.CurrentHp) <= m_ShadowBelow * static_cast<float>(boss.TotleHp);
}

// ---------------------------------------------------------------------------------------- ball
EffectMoveAndCheckTarget* EffectMoveAndCheckTarget::Init(FireBallSkill* bossSkillBase,
                                                         std::function<void(vec3)> boomAction) {
  m_BossSkillBase = bossSkillBase;
  m_Boss = bossSkillBase->Get<BossController>();
  m_BoomAction = std::move(boomAction);
  return this;
}

void EffectMoveAndCheckTarget::Enabled() {
  if (!m_BossSkillBase || m_BossSkillBase->m_SkillEffects.empty()) return;
  const vec3 from = m_BossSkillBase->m_SkillEffects[0]->object->Position();
  const vec3 way = m_TargetPosition - from;
  object->SetPosition(from);
  object->SetForward({way.x, 0, way.z});
  // Prey 20 away with an Attack_Dis of 12 is not reached: the ball explodes after 12.
  m_Left = std::min(glm::length(vec3(way.x, 0, way.z)), m_BossSkillBase->data.Attack_Dis);
}

void EffectMoveAndCheckTarget::Update() {
  if (!m_BossSkillBase || m_Boss->_is_death) return object->Show(false);
  // The last step is cut to what is left. A frame of .02 seconds allows .6, but with .4 to go the
  // ball moves .4 and explodes at its end, not past it.
  const float step = std::min(kBallSpeed * Time::delta, m_Left);
  object->Move(object->Forward() * step);
  m_Left -= step;
  if (m_Left <= 0) Boom();
}

void EffectMoveAndCheckTarget::Boom() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::爆炸_中);
  const vec3 place = object->Position();
  // The ball flies level at the height it started from, so the explosion is brought to the height
  // of the target.
  const vec3 ground{place.x, m_TargetPosition.y, place.z};
  const EliteSkillData& data = m_BossSkillBase->data;
  if (m_BoomEffectPrefab)
    VesselPool::Instance()
        .Instantiate(m_BoomEffectPrefab->name, m_BoomEffectPrefab, m_Boss->object->Parent(), ground,
                     kNoTurn)
        ->Get<TrailDamageCheckCatch>()
        ->Init(data.Duration, data.Attack, data.Attack_Range, 0);
  object->Show(false);
  m_BoomAction(ground);
}

// --------------------------------------------------------------------------------------- slide
void SkillEffectMove::Created() {
  SkillEffectBase::Created();
  m_StartPosition = object->LocalPosition();
  m_BossController = object->Above<BossController>();
}

void SkillEffectMove::Play() {
  m_PlayTime = 0;
  // Update has moved the effect away during the last play, so each play starts again from the
  // place it had when created.
  object->SetLocalPosition(m_StartPosition);
  SkillEffectBase::Play();
}

void SkillEffectMove::Update() {
  if (!m_Particle || !m_Particle->IsPlaying()) return;
  m_PlayTime += Time::delta;
  if (m_PlayTime <= m_DelayTime || !m_BossController || m_BossController->_is_death) return;
  const SkillPiece* skill = m_BossController->SkillOf(m_BossController->m_State);
  if (!skill) return;
  const SceneObject& boss = *m_BossController->object;
  vec3 end = boss.Position() + boss.Forward() * (skill->data.Attack_Range - m_DistanceOffset);
  end.y = m_StartPosition.y;
  // Covers a part of what is missing, so it slows towards the end: at .02 seconds a frame that
  // part is .2, and of 10 units it takes 2, then 1.6.
  object->SetPosition(Lerp(object->Position(), end, Time::delta * kSlides));
}

}  // namespace BossNew
