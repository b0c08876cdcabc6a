// The vampire: drains everybody around it, melts into a puddle, and lets its shadows fight for it.
#pragma once
#include "game/bosses/numbered/SkillBase.h"

class FXLine;
class Visual;

// Ties itself to all around it and drains them until they have gone far away or it has had enough.
// Its shadows do it too.
class No10Skill_1 : public SkillBase {
 public:
  Ref<Particles> xuli, baozha, jiaxue;  // gathers, bursts, drains
  Ref<SceneObject> xixue, xixuequan;    // a tie (FXLine); the ring behind which ties tear
  FIELDS(xuli, baozha, jiaxue, xixue, xixuequan)
  OPERATIONS(OnSkill1_1Start, OnSkill1_1Over, OnSkill1_3Over, PlayAttackSound)

  No10Skill_1()
      : SkillBase({.trigger = "Skill1-1",
                   .state = BossState::Skill,
                   .rest = SkillStart::Rest::FromEnd,
                   .every = .5f}) {}
  void BreakOff() override;
  void Update() override;
  void OnSkill1_1Start();
  void OnSkill1_1Over();
  void OnSkill1_3Over() { ChangeBossNormalState(); }
  void PlayAttackSound();
  void DamageLogic();
  void ClearBloodLine();

  bool IsSuckBlood = false;
  std::vector<Ref<FXLine>> lineRenderers;  // one for each who is drained

 protected:
  void Begin() override;
  virtual void Drain(SceneObject& prey) { Hurt(prey, skillData.Attack, false); }
  virtual void Swallow() {}  // the last tie is gone

 private:
  void Tie(SceneObject& prey);
  void StopSucking();
};

// For two seconds it is a puddle that nobody aims at.
class No10Skill_2 : public SkillBase {
 public:
  Ref<Particles> xuli, Disappear_appear;
  Ref<SceneObject> Blood_pool;
  Ref<Visual> meshRenderer;
  FIELDS(xuli, Disappear_appear, Blood_pool, meshRenderer)
  OPERATIONS(OnSkill2_Start, OnSkill2_Over)

  No10Skill_2()
      : SkillBase({.trigger = "Skill2",
                   .state = BossState::Skill,
                   .range = Range::Any,
                   .rest = SkillStart::Rest::FromEnd}) {}
  void BreakOff() override;
  void OnSkill2_Start() { ChangeBossSkillState(); }
  void OnSkill2_Over();
  void OnSkillOver();

 protected:
  void Begin() override;

 private:
  void Melt(bool on);
};

// Once in its life: two shadows fight while it sleeps. They go with it.
class No10Skill_3 : public SkillBase {
 public:
  Ref<SceneObject> ShadowDisappear, CommonStayParticle;
  Ref<SceneObject> Shadow_Obj;  // with a ShadowMonster
  FIELDS(ShadowDisappear, CommonStayParticle, Shadow_Obj)
  OPERATIONS(OnSkill3_1Start, OnSkill3_1Over, OnSkill3_3Over, OnSkill3Start)

  No10Skill_3()
      : SkillBase(
            {.trigger = "Skill3-1", .state = BossState::Skill, .rest = SkillStart::Rest::FromEnd}) {
  }
  void BreakOff() override;
  void OnSkill3_1Start() { ChangeBossSkillState(); }
  void OnSkill3_1Over();
  void OnSkill3_3Over() { ChangeBossNormalState(); }
  void OnSkill3Start();  // one shadow comes
  void RemoveShadowBoss(SceneObject* shadow);

  bool IsPlaySkill = false;  // they have come
  std::vector<Ref<SceneObject>> ShadowBossList;

 protected:
  bool MayBegin() override { return !IsPlaySkill; }
  void Begin() override;

 private:
  void WakeWhenAlone();
};
