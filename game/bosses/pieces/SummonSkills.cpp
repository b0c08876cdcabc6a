/*
 * Brings new enemies into the battle through MonsterManage. Each PlaySkill stores a callback in
 * the clip, and the callback does the calling. Zombies are created by type, whereas wolves and
 * scorpions are made by Call from a template and a row of the monster table, which RowBeside moves
 * into the caller's chapter. Wolves also learn whom to guard.
 */
#include "game/bosses/pieces/SummonSkills.h"

#include "engine/content/Words.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "game/battle/MonsterManage.h"
#include "game/bosses/pieces/Minions.h"
#include "game/foundation/Walls.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(SpawnZombieSkill, BossSkillBase)
REGISTER(SummonWolfSkill, BossSkillBase)
REGISTER(SummonScorpionSkill, BossSkillBase)
WORDS(SummonWolfSkill, m_SummonPositionType, "boss prey")

namespace {

constexpr int kZombies = 10, kFull = 50;  // enemies alive
constexpr int kScorpion = 1023;           // row of the monster table
constexpr float kBeforeCaller = 2.5f;
constexpr float kPackRadius = 4.5f;     // a hero sees them come, and has a moment
constexpr int kSurvivalRows = 100'000;  // times the chapter, plus the usual id

// In survival each chapter has rows of its own: who is called belongs to his caller's.
int RowBeside(const BossController& boss, int id) {
  // Whole division cuts off the lower five digits: a caller with ID 300015 and the id 1022 give
  // 301022, while a caller below 100000 leaves 1022 as it is.
  return boss.baseAttribute.ID / kSurvivalRows * kSurvivalRows + id;
}

// Set up, awake and counted. None without a spawner or a template that fits.
template <class Minion>
Minion* Call(const BossSkillBase& skill, const SceneObject* source, vec3 place, int id) {
  // The template is checked for its Minion beforehand, because the result of Get is used below
  // without a look.
  if (!MonsterManage::_instance || !source || !source->Get<Minion>()) {
    Error(skill.Where(), "has nobody to call");
    return nullptr;
  }
  Minion* minion = MonsterManage::_instance->Summon(source, place, id)->template Get<Minion>();
  minion->_is_vanish = true;
  return minion;
}

}  // namespace

void SpawnZombieSkill::PlaySkill() {
  const MonsterManage* spawner = MonsterManage::_instance;
  // At exactly 50 alive it still plays. Leaving before the base call keeps the skill from starting
  // at all.
  if (!spawner || spawner->monster_life_number() > kFull) return;
  Clip().m_SkillAction = [this] { Spawn(); };
  BossSkillBase::PlaySkill();
}

void SpawnZombieSkill::Spawn() const {
  for (int i = 0; i < kZombies; i++) {
    SceneObject* zombie =
        MonsterManage::_instance->CreateMonsterByType(0, m_BossController->object->Position());
    if (!zombie || !m_SpawnZombieEffectPrefab) continue;
    SceneObject* effect = World::Instantiate(m_SpawnZombieEffectPrefab, zombie);
    effect->SetLocalPosition(kUp);
    zombie->Get<CommonMonsterBase>()->AddBuffEffect(effect);
  }
}

void SummonWolfSkill::PlaySkill() {
  // Set when the skill starts, not when the wolves come, so the one call is used up even if nobody
  // appears.
  m_IsUsed = true;
  Clip().m_SkillAction = [this] { Summon(); };
  BossSkillBase::PlaySkill();
}

void SummonWolfSkill::Update() {
  if (!m_IsUsed) CoolDown();  // it stays as it is afterwards: never again
}

void SummonWolfSkill::Summon() {
  // FollowTarget without a prey falls back to the boss's own place.
  const bool isAtPrey = m_SummonPositionType == SummonPositionType::FollowTarget && Target();
  const vec3 centre = isAtPrey ? Target()->Position() : object->Position();
  for (int i = 0; i < m_SummonCount; i++) {
    // Two wolves get 0 and 180 degrees, one to either side; three stand 120 apart.
    const float turn = 360.f * static_cast<float>(i) / static_cast<float>(m_SummonCount);
    const vec3 way = AngleAxis(turn, kUp) * object->Right() * kPackRadius;
    const vec3 place = centre + ClearOfWalls(centre, way);
    if (auto* wolf = Call<WolfMonsterController>(*this, m_WolfPrefab, place,
                                                 RowBeside(*m_BossController, m_SummonId))) {
      wolf->m_ParentMonster = m_BossController;
      wolf->m_ParentAttackRange = data.Attack_Range;
    }
  }
}

void SummonScorpionSkill::PlaySkill() {
  Clip().m_SkillAction = [this] { Summon(); };
  BossSkillBase::PlaySkill();
}

void SummonScorpionSkill::Summon() const {
  // 9 gives 3, 11 also gives 3, and below 3 nobody comes.
  for (int i = 0; i < m_Count / 3; i++)
    Call<ScorpionMonsterController>(*this, m_ScorpionPrefab,
                                    object->Position() + object->Forward() * kBeforeCaller,
                                    RowBeside(*m_BossController, kScorpion));
}

}  // namespace BossNew
