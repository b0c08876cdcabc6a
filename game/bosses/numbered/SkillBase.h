// One skill of a numbered boss: when it may begin, and what the clip's events do. What a skill does
// differently is in its class, one file for each boss; docs/bosses.md shows how to write one.
#pragma once
#include <optional>

#include "game/bosses/numbered/BossMonster.h"
#include "game/foundation/tables/ReadBossSkillTable.h"

// When a skill begins. Its boss is free and its cool-down over in any case.
struct SkillStart {
  const char* clip = nullptr;                   // a state that is played at once,
  const char* trigger = nullptr;                // or a trigger that leads to it
  std::optional<BossMonster::BossState> state;  // of the boss from then on; none: an event sets it
  enum class Range {
    Row,        // its prey is as near as its row says
    RowNearer,  // nearer than that
    Within,     // as near as `distance`
    Nearer,     // nearer than `distance`
    Beyond,     // as far as `distance`, or farther
    Any
  } range = Range::Row;
  float distance = 0;
  std::optional<float> looksPast = {};  // no house stands between them, nor so far behind its prey
  float coolDown = 0;                   // seconds; 0: what its row says
  enum class Rest { FromStart, FromEnd } rest = Rest::FromStart;  // FromEnd: call Rest()
  float every = .1f;                                              // seconds between two looks
};

class SkillBase : public Component {
 public:
  using BossState = BossMonster::BossState;
  using Range = SkillStart::Range;

  int SkillIDMark = 0;  // which rows of the skill table it takes: their Type
  FIELDS(SkillIDMark)
  OPERATIONS(ChangeBossAttackState, ChangeBossSkillState, ChangeBossNormalState)

  explicit SkillBase(SkillStart start = {}) : start_(start) {}
  void Created() override;
  void Started() override;
  virtual void RecoverSkillCD() { IsSkillCD = false; }
  virtual void BreakOff();  // its boss is stunned or dead: ends what it has going

  // Called by clips
  void ChangeBossAttackState() { bossMonster->CurrentBossState = BossState::Attack; }
  void ChangeBossSkillState() { bossMonster->CurrentBossState = BossState::Skill; }
  void ChangeBossNormalState() { bossMonster->CurrentBossState = BossState::Normal; }

  Ref<BossMonster> bossMonster;
  Ref<Animator> boss_Animator;
  DataStruct::BossSkillAttribute skillData;  // its row; Attack as scaled for this battle
  bool IsSkillCD = false;
  bool IsSkillActive = false;  // its boss has come to it

 protected:
  void Look();                              // may it begin?
  virtual bool MayBegin() { return true; }  // beside what SkillStart asks
  virtual void Begin();                     // keep calling it from an override
  void Rest();                              // the cool-down begins

  SceneObject& Prey() const { return *bossMonster->PlayerRoleTarget; }
  vec3 LandsAt() const;  // of a leap: on its prey, or where there is room before the tower's walls
  template <class Shape>
  void Warn(const Shape& shape, const char* event, bool goesAlong = false) {
    bossMonster->Warn(shape, event, goesAlong);
  }

  // Of a blow with the weapon of its plain one: both grow together, also where a boss comes back
  // and strikes harder, and the two rows say how much stronger the skill is.
  int64_t Blow() const;
  Circle Around(float radius) const { return {object->Position(), radius}; }
  Cone Before(float reach, float angle) const {
    return {object->Position(), object->Forward(), reach, angle};
  }
  void HitTarget(float radius, int64_t damage);  // its prey, when that is still so near
  template <class Shape>
  void HitAll(const Shape& shape, int64_t damage) {
    for (SceneObject* prey : PreyIn(shape, Whom::HeroesAndTower)) Hurt(*prey, damage);
  }

 private:
  bool IsReady();
  bool IsInRange() const;
  bool IsWayClear() const;
  bool HasRoomAt(vec3 place) const;  // nobody as big stands there
  const SkillStart start_;
};
