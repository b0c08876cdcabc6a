// A boss whose skills sit in its own clips (docs/bosses.md). It hunts the nearest hero, strikes
// when it is near, and gets further skills as its life goes down. Each skill is a component beside
// it, a SkillBase; the clips tell both when a blow lands.
#pragma once
#include "game/monsters/MonsterBase.h"

class Particles;
class SkillBase;
namespace DataStruct {
struct BossSkillAttribute;
}

class BossMonster : public MonsterBase {
 public:
  enum class BossState {
    Normal,      // chases, strikes, may begin a skill
    StopSkill,   // stands
    StopAttack,  // chases, and begins nothing
    Attack,      // these two stand, a clip plays
    Skill,
    Death,      // never set: see _is_death
    Activation  // not awake yet
  };

  // set in the template
  Ref<Particles> AttackParticle;
  Ref<SceneObject> _die_effect;
  FIELDS(AttackParticle, _die_effect)
  OPERATIONS(ClimbsOut, Arrive, OnAttackAnimationStart, AttackDamageLogic, OnAttackAnimationOver,
             PlayAudio, BeginsToFall, HasFallen)

  void ActivationMonster() override;
  void SleepMonster() override;
  void UpdateHp(int64_t Value) override;
  void ResurrectionBoss() override;
  virtual void DetectionTarget();
  void Learn(SkillBase& skill, const DataStruct::BossSkillAttribute& row);
  void FaceTarget();
  // Stays turned to its prey until the running clip calls an event, behind a red lane: what leaves
  // the muzzle then flies along it.
  void Aim(const SceneObject& muzzle, float range, float halfWidth, const char* event);
  // The ground below a shot's whole way.
  Box Lane(const SceneObject& muzzle, vec3 way, float range, float halfWidth) const;

  float ToTarget() const;  // units; of the tower, to its walls
  static constexpr float kBeforeWalls = 2;

  // Called by clips: out of the ground, the plain blow, the fall
  void Arrive();
  virtual void OnAttackAnimationStart();
  void AttackDamageLogic();
  void OnAttackAnimationOver() { CurrentBossState = BossState::Normal; }
  void PlayAudio(std::string sound);  // by name

  void Started() override;
  void PhysicsStep() override;

  BossState CurrentBossState = BossState::Activation;
  std::vector<Ref<SkillBase>> skills;             // all it has
  std::vector<Ref<SkillBase>> CurrentLoadSkills;  // those it uses already
  std::vector<int> _allowload_skill;              // rows that wait for its life to go down

 protected:
  virtual void Strike();
  virtual bool MayWalk() const;     // in its present state
  virtual float StrikesAt() const;  // so far from its prey
  float Life() const;               // share that is left
  void EndSkills();                 // it falls

 private:
  void LoadSkills(bool atFirst);
  void Chase(float distance);
  void ShowPace();  // its legs: running or standing
  void Fall();
  double aimsUntil_ = 0;  // game time
};
