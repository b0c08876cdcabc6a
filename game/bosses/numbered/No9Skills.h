// The archer's skills: he draws his sword and runs twice as fast for a while, again and again. The
// sword brings a dash at his prey and a thrust through the whole squad.
#pragma once
#include "game/bosses/numbered/BossMonsterChild.h"
#include "game/bosses/numbered/SkillBase.h"

struct AnimatorGraph;

class No9Skill_1 : public SkillBase {
 public:
  float SustainTime = 5;  // seconds that he is faster
  Ref<Particles> SpeedUp_Effect;
  const AnimatorGraph* Skill2_Ani = nullptr;  // with the sword
  FIELDS(SustainTime, SpeedUp_Effect, Skill2_Ani)
  OPERATIONS(OnSkill1_Start, OnSkill1_Over, PlayArrowAudio, PlaySwordAudio)

  No9Skill_1() : SkillBase({.state = BossState::StopSkill, .range = Range::Any, .coolDown = 15}) {}
  void RecoverSkillCD() override;
  void BreakOff() override;
  void OnSkill1_Start() { ChangeBossSkillState(); }
  void OnSkill1_Over();
  void PlayArrowAudio();
  void PlaySwordAudio();
  void SlowDown();

 protected:
  void Begin() override;

 private:
  bool IsChangeWeapon = false;  // he has begun to draw it
};

// Both carry him over the ground, without a look for the way.
class SwordSkill : public SkillBase {
 public:
  explicit SwordSkill(SkillStart start = {}) : SkillBase(start) {}
  void BreakOff() override;

 protected:
  bool MayBegin() override;
};

class No9Skill_2 : public SwordSkill {
 public:
  Ref<Particles> Skill2_1Effect, Skill2_2Effect, Skill2_3Effect;
  FIELDS(Skill2_1Effect, Skill2_2Effect, Skill2_3Effect)
  OPERATIONS(OnSkill2_1Start, OnSkill2_1Over, OnSkill2_3Start, OnSkill2_3Over, Skill2DamageLogic,
             Skill2_1Audio, Skill2_3Audio)

  No9Skill_2()
      : SwordSkill({.trigger = "Skill2-1",
                    .state = BossState::Skill,
                    .range = Range::Within,
                    .distance = 15,
                    .looksPast = 15,
                    .coolDown = 15}) {}
  void OnSkill2_1Start();
  void OnSkill2_1Over();  // off he goes
  void OnSkill2_3Start();
  void OnSkill2_3Over();
  void Skill2DamageLogic();
  void Skill2_1Audio();
  void Skill2_3Audio();

 private:
  float StrikesAfter() const;
};

class No9Skill_3 : public SwordSkill {
 public:
  Ref<Particles> Skill3Effect;
  FIELDS(Skill3Effect)
  OPERATIONS(OnSkill3Start, moveBossPosition, OnSkill3Over)

  No9Skill_3()
      : SwordSkill({.trigger = "Skill3",
                    .state = BossState::Skill,
                    .range = Range::Within,
                    .distance = 15,
                    .coolDown = 15}) {}
  void BreakOff() override;
  void Update() override;
  void OnSkill3Start();
  void moveBossPosition();
  void OnSkill3Over() { ChangeBossNormalState(); }

 protected:
  bool MayBegin() override;
  void Begin() override;

 private:
  void Arrive();
  vec3 TargetPos{0};
  bool IsSkill = false;  // he is on his way
  std::vector<Ref<SceneObject>> DumageTargets;
};
