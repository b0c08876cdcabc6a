/*
 * Ties heroes to the boss and moves their life to him. Shoot makes a tie, still without a line,
 * for each hero it picks and sends a bullet after him; the landing bullet calls StartSuck, which
 * hangs the line on that tie. From then on Suck takes life in ticks, until Holds fails and Tear
 * removes line and tie. The ring shows while m_Ties has entries, and Suck switches "IsSkill" off
 * once it is empty.
 */
#include "game/bosses/pieces/SuckBloodSkill.h"

#include "engine/animation/Animator.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/effects/FXLine.h"
#include "game/heroes/RoleController.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(SuckBloodSkill, BossSkillBase)
REGISTER(SuckBloodBullet, BulletBase)

namespace {
constexpr float kHoseHeight = 3;  // to either side
constexpr float kFliesOn = 10, kHitsWithin = .5f;
constexpr const char* kWound = "TargetForSuckSkill";  // of a hero: where his line ends
constexpr vec3 kChest{0, 1.5f, 0};
constexpr float kThick = 1.9f, kThin = .3f;  // a line near the boss, and just before it tears
}  // namespace

// --------------------------------------------------------------------------------------- shot
void SuckBloodSkill::PlaySkill() {
  Clip().m_SkillAction = [this] { Shoot(); };
  BossSkillBase::PlaySkill();
}

Box SuckBloodSkill::Reach() const {
  return Ahead(*object, data.Attack_Range, data.Attack_Width / 2, kHoseHeight);
}

void SuckBloodSkill::Announce() { m_BossController->Warn(Reach(), "PlaySkillAction"); }

void SuckBloodSkill::Shoot() {
  m_BossController->boss_Animator->SetBool("IsSkill", true);
  m_DrinksUntil = Time::now + data.Duration;
  const std::vector<SceneObject*> heroes = PreyIn(Reach());
  // No tie arises here, so the next Suck already ends the loop of the clip.
  if (heroes.empty()) return Fire(nullptr);
  for (size_t i = 0; i < heroes.size() && static_cast<int>(i) < m_MaxCount; i++) {
    const auto hero = heroes[i]->Get<RoleController>();
    if (!hero) continue;
    // Comes before the shot: StartSuck looks for this tie when the bullet lands.
    m_Ties.push_back({.hero = hero});
    Fire(heroes[i]);
  }
}

void SuckBloodSkill::Fire(SceneObject* target) const {
  BulletBase& bullet = BulletBase::Take(*m_BulletPrefab, *m_BossController);
  bullet.object->SetForward(object->Forward());
  bullet.m_BossController = m_BossController;
  bullet.m_SkillData = data;
  bullet.m_Damage = data.Attack;
  bullet.m_MaxDistance = data.Attack_Range;
  bullet.m_Target = target;
  bullet.Init();
}

// --------------------------------------------------------------------------------------- ties
void SuckBloodSkill::StartSuck(SceneObject& target) {
  if (IsBossDead()) return;
  for (Tie& tie : m_Ties) {
    // A tie torn while its bullet was flying is gone from the list, so that hit draws no line.
    if (tie.line || !tie.hero || tie.hero->object != &target) continue;
    SceneObject* wound = target.Child(kWound);
    if (!wound) {
      wound = World::New(kWound, &target);
      wound->SetLocalPosition(kChest);
    }
    tie.line = World::Instantiate(m_SuckBloodEffect, m_ShootPosition->Position(), kNoTurn,
                                  object->Parent());
    tie.line->Get<FXLine>()->targetObj = wound;
    return;
  }
}

void SuckBloodSkill::Update() {
  CoolDown();
  if (IsActive()) Suck();
  if (IsBossDead() && !m_Ties.empty()) Tear(0);
  m_Freedom->SetScale(m_MaxDistance);
  m_Freedom->Show(!m_Ties.empty());
}

void SuckBloodSkill::Suck() {
  LookAtTarget();
  if (Target()) Clip().m_AttackOriginPoint = Clip().m_TargetPoint;
  // Backwards, since Tear(i) shifts the later ties down and those have had their turn.
  for (size_t i = m_Ties.size(); i-- > 0;) {
    Tie& tie = m_Ties[i];
    if (!Holds(tie)) {
      if (tie.line && tie.hero && Tension(tie) > 1)
        ShowEffect(m_TornEffect, tie.hero->object->Position() + kChest, 1);
      Tear(i);
      continue;
    }
    if (!tie.line) continue;
    tie.line->SetPosition(m_ShootPosition->Position());
    tie.line->Get<Line>()->width = Lerp(kThick, kThin, Tension(tie));
    // With frames of .06 s four add up to .24, the fifth bites and starts again from 0; what is
    // over .2 is not carried on.
    if (tie.time <= m_SuckBloodDeltaTime) {
      tie.time += Time::delta;
      continue;
    }
    tie.time = 0;
    tie.hero->HitPlayer(data.Attack, true);
    m_BossController->UpdateHp(ToInt64(m_SuckBloodOffset * static_cast<float>(data.Attack)));
  }
  if (m_Ties.empty()) m_BossController->boss_Animator->SetBool("IsSkill", false);
}

bool SuckBloodSkill::Holds(const Tie& tie) const {
  // The order matters: Tension reads the hero's position, so a hero that is gone must fail first.
  return Time::now < m_DrinksUntil && tie.hero && !tie.hero->_is_death && Tension(tie) <= 1;
}

float SuckBloodSkill::Tension(const Tie& tie) const {
  return glm::distance(tie.hero->object->Position(), object->Position()) / m_MaxDistance;
}

void SuckBloodSkill::Tear(size_t i) {
  if (m_Ties[i].line) World::Destroy(m_Ties[i].line);
  m_Ties.erase(m_Ties.begin() + static_cast<std::ptrdiff_t>(i));
}

// The lines hang on the boss's parent, so they do not go with him.
void SuckBloodSkill::Destroyed() {
  while (!m_Ties.empty()) Tear(0);
}

// ------------------------------------------------------------------------------------- bullet
void SuckBloodBullet::Init() {
  // Without prey BulletBase::Init is left out; the goal is fixed once, along the direction that
  // Fire gave.
  if (m_Target) return BulletBase::Init();
  m_TargetPoint = object->Position() + object->Forward() * kFliesOn;
}

void SuckBloodBullet::Update() {
  if (m_Target) m_TargetPoint = m_Target->Position() + kUp * m_UpOffset;
  const vec3 way = m_TargetPoint - object->Position();
  const float step = m_Speed * Time::delta, distance = glm::length(way);
  // The last step is cut to the way that is left, so it does not fly past, and a distance of 0 is
  // not divided by.
  object->Move(distance > step ? way * (step / distance) : way);
  // The distance is from before the move: 1.2 units with a step of .8 leave .4, which counts as a
  // hit.
  if (distance - step > kHitsWithin) return;
  ShowEffect(m_HitEffect, object->Position(), 2);
  const auto skill = m_BossController ? m_BossController->Get<SuckBloodSkill>() : nullptr;
  if (m_Target && skill)
    skill->StartSuck(*m_Target);
  else if (m_Target && m_BossController)
    Error(Where(), "没有这个方法");
  World::Destroy(object);
}

}  // namespace BossNew
