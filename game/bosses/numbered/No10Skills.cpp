/*
 * Runs three skills, each begun by Begin and carried on by events of the clips. The first ties
 * itself to those near it; lineRenderers holds the ties, the damage goes through that list, and
 * the skill ends when it is empty. The second hides the body for a while and moves on as a puddle.
 * The third summons weaker copies and sleeps until ShadowBossList is empty. BreakOff has to undo
 * whatever is running, since the later events may not come.
 */
#include "game/bosses/numbered/No10Skills.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Particles.h"
#include "engine/render/Visual.h"
#include "game/battle/MonsterManage.h"
#include "game/bosses/BossBlood.h"
#include "game/bosses/numbered/ShadowMonster.h"
#include "game/bosses/numbered/Spots.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/effects/FXLine.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/RoleController.h"

REGISTER(No10Skill_1, SkillBase)
REGISTER(No10Skill_2, SkillBase)
REGISTER(No10Skill_3, SkillBase)

namespace {
// Ties begin within 15 and tear at 20. The gap gives prey caught at the edge 5 units to go before
// it is free; with equal values its tie could tear at once.
constexpr float kTiesWithin = 15, kTearsAt = 20;  // units
constexpr float kDrainsEvery = .1f;
constexpr vec3 kHeart{0, 4.5f, 0};
constexpr float kMeltedSpeed = 2, kStaysMelted = 2;  // seconds
constexpr int kShadows = 2, kShadowLife = 10;        // times its own
constexpr float kShadowAttack = .3f;                 // of its own
constexpr float kPuffStays = 3;

int64_t Weaker(int64_t attack) {
  return ToInt64(NearestEven(static_cast<float>(attack) * kShadowAttack));
}
}  // namespace

// ------------------------------------------------------------------------- 1: drains everybody
void No10Skill_1::Begin() {
  SkillBase::Begin();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss吸血预备);
}

void No10Skill_1::OnSkill1_1Start() {
  ChangeBossSkillState();
  xuli->Play();
  baozha->Play();
  Warn(Around(kTiesWithin), "OnSkill1_1Over");
}

void No10Skill_1::OnSkill1_1Over() {
  xuli->Stop();
  boss_Animator->SetTrigger("Skill1-2");
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss吸血爆发);
  const std::vector<SceneObject*> all = PreyIn(Around(kTiesWithin), Whom::HeroesAndTower);
  // Nobody was caught, so the closing clip and the rest start here: Update does nothing while
  // IsSuckBlood is false.
  if (all.empty()) {
    boss_Animator->SetTrigger("Skill1-3");
    return Rest();
  }
  IsSuckBlood = true;
  jiaxue->Play();
  xixuequan->Show(true);
  xixuequan->SetScale(kTearsAt);
  EffectSoundManager::PlaySingleSustainMusic(EffectSoundType::boss吸血, object);
  // Every tick takes the row's full attack, first after .1 seconds. A Duration of 3 makes about 30
  // ticks, so a small change to the row's attack weighs much.
  CallRepeating(&No10Skill_1::DamageLogic, kDrainsEvery, kDrainsEvery);
  for (SceneObject* prey : all) Tie(*prey);
  // When time is up this just empties the list; Update sees that and ends the skill in the same
  // way as when the last tie tears.
  CallLater(&No10Skill_1::ClearBloodLine, skillData.Duration);
}

void No10Skill_1::Tie(SceneObject& prey) {
  SceneObject* tie = World::Instantiate(xixue, object);
  tie->Show(true);
  tie->SetLocalPosition(kHeart);
  FXLine* line = tie->Get<FXLine>();
  line->targetObj = &prey;
  lineRenderers.push_back(line);
}

void No10Skill_1::DamageLogic() {
  const std::vector<Ref<FXLine>> ties = lineRenderers;  // who dies of it may change the list
  for (const Ref<FXLine>& line : ties)
    if (line && line->targetObj) Drain(*line->targetObj);
}

void No10Skill_1::Update() {
  if (!IsSuckBlood) return;
  // Asked before the ties are checked, so the end comes one frame after the last one tore.
  if (lineRenderers.empty()) {
    StopSucking();
    boss_Animator->SetTrigger("Skill1-3");
    return Rest();
  }
  std::erase_if(lineRenderers, [&](const Ref<FXLine>& line) {
    const SceneObject* prey = line ? line->targetObj.get() : nullptr;
    const RoleController* hero = prey ? prey->Get<RoleController>() : nullptr;
    // A tie holds below 20 units and tears at exactly 20. Prey without a RoleController, such as
    // the tower, is judged by distance alone.
    if (prey && glm::distance(prey->Position(), object->Position()) < kTearsAt &&
        (!hero || !hero->_is_death))
      return false;
    if (line) World::Destroy(line->object);
    return true;
  });
}

void No10Skill_1::StopSucking() {
  IsSuckBlood = false;
  // Both calls must go. A ClearBloodLine left over from a drain that ended early would cut the
  // next one short.
  CancelCalls(&No10Skill_1::DamageLogic);
  CancelCalls(&No10Skill_1::ClearBloodLine);
  jiaxue->Stop();
  xixuequan->Show(false);
  EffectSoundManager::StopSingleSustainMusic(EffectSoundType::boss吸血, object);
  Swallow();
}

void No10Skill_1::ClearBloodLine() {
  for (const Ref<FXLine>& line : lineRenderers)
    if (line) World::Destroy(line->object);
  lineRenderers.clear();
}

void No10Skill_1::BreakOff() {
  ClearBloodLine();
  // The ties go first, as Swallow expects none to be left. Without the question, a break during
  // the gathering would call Swallow though nothing had been drained.
  if (IsSuckBlood) StopSucking();
  xuli->Stop();
  SkillBase::BreakOff();
}

void No10Skill_1::PlayAttackSound() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞风声_小);
}

// -------------------------------------------------------------------------------- 2: a puddle
void No10Skill_2::Begin() {
  SkillBase::Begin();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss液化预备);
  xuli->Play();
}

void No10Skill_2::OnSkill2_Over() {
  // From standing it goes over to chasing, so the puddle moves but begins no blow or skill.
  bossMonster->CurrentBossState = BossState::StopAttack;
  xuli->Stop();
  bossMonster->DownMonsterSpeed(kMeltedSpeed, kStaysMelted, nullptr);
  Melt(true);
  // The changed speed and the puddle share kStaysMelted, so both end after 2 seconds.
  CallLater(&No10Skill_2::OnSkillOver, kStaysMelted);
}

// Both directions must come in pairs: whatever is hidden, looped or shown with true is taken back
// with false.
void No10Skill_2::Melt(bool on) {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss液化);
  if (on) {
    bossMonster->HideAs("Untagged");
    EffectSoundManager::PlaySingleSustainMusic(EffectSoundType::boss液化移动, object);
  } else {
    bossMonster->ShowUp();
    EffectSoundManager::StopSingleSustainMusic(EffectSoundType::boss液化移动, object);
  }
  meshRenderer->Enable(!on);
  Disappear_appear->Play();
  Blood_pool->Show(on);
}

void No10Skill_2::OnSkillOver() {
  Melt(false);
  ChangeBossNormalState();
  Rest();
}

void No10Skill_2::BreakOff() {
  // The pending call is the sign that it is a puddle now. It must be asked for before it is
  // cancelled, or the boss would stay hidden.
  if (IsCallPending(&No10Skill_2::OnSkillOver)) Melt(false);
  CancelCalls(&No10Skill_2::OnSkillOver);
  xuli->Stop();
  SkillBase::BreakOff();
}

// --------------------------------------------------------------------------------- 3: shadows
void No10Skill_3::Begin() {
  SkillBase::Begin();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::敌人召唤);
  CommonStayParticle->Show(true);
}

void No10Skill_3::OnSkill3_1Over() {
  for (int i = 0; i < kShadows; i++) OnSkill3Start();
  IsPlaySkill = true;
  // Usually this finds shadows and does nothing. If none could be made, it wakes the boss at once,
  // which would otherwise sleep on with nobody to wake it.
  WakeWhenAlone();
}

void No10Skill_3::OnSkill3Start() {
  if (!Shadow_Obj || !Shadow_Obj->Get<ShadowMonster>() || !MonsterManage::_instance)
    return Error(Where(), "has no shadow");
  const vec3 spot = SpotAround(object->Position(), object->Position(), 0);
  ShowEffect(ShadowDisappear, spot, kPuffStays);
  SceneObject* made =
      MonsterManage::_instance->Summon(Shadow_Obj, spot, bossMonster->baseAttribute.ID);
  ShadowMonster& shadow = *made->Get<ShadowMonster>();
  shadow.no10_3 = this;
  shadow.MainBodymonster = bossMonster;
  shadow.AttackNumber = shadow.baseAttribute.Attack = Weaker(bossMonster->baseAttribute.Attack);
  // Taken from the life the boss has now, not its full life: with 3000 of 10000 left, a shadow
  // gets 30000.
  shadow.TotleHp = shadow.CurrentHp =
      ToInt64(NearestEven(static_cast<float>(bossMonster->CurrentHp) * kShadowLife));
  shadow.Get<BossBlood>()->InitBlood(shadow.TotleHp, false, nullptr, 0);
  shadow._is_reward = false;
  // A copy, so the boss's own row keeps its attack.
  DataStruct::BossSkillAttribute row = skillData;
  // An attack of 1 becomes .3 and rounds to 0; the shadow's skill still does 1.
  row.Attack = std::max(Weaker(row.Attack), int64_t{1});
  shadow.Learn(*shadow.Get<SkillBase>(), row);
  ShadowBossList.push_back(made);
}

// Each shadow that goes must be reported here, because the last one to leave the list wakes the
// boss.
void No10Skill_3::RemoveShadowBoss(SceneObject* shadow) {
  std::erase(ShadowBossList, Ref<SceneObject>(shadow));
  WakeWhenAlone();
}

void No10Skill_3::WakeWhenAlone() {
  if (!ShadowBossList.empty()) return;
  boss_Animator->SetTrigger("Skill3-3");
  CommonStayParticle->Show(false);
}

void No10Skill_3::BreakOff() {
  CommonStayParticle->Show(false);  // it is awake, whoever fights for it
  // Broken off before the shadows came, the skill is not used up. Once they have come, MayBegin
  // refuses it anyway.
  if (!IsPlaySkill) IsSkillCD = false;
}
