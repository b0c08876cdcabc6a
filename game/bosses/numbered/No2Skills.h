// The bride: vanishes and cuts her prey from another side, throws one large knife or four small.
#pragma once
#include "game/bosses/numbered/SkillBase.h"
#include "game/bosses/numbered/StraightShot.h"

// Declares the vanishing cut, the single knife, the fan of knives, and the knife itself. The cut
// is driven by a routine and by clip events, and breaking it off must also bring her back into
// view. Both throws create a prefab at the launch point and hand its FlyKnifeLogic the skill row
// and a direction; from there the knife flies by itself as a StraightShot.
class No2Skill_1 : public SkillBase {
 public:
  Ref<SceneObject> meshRender;  // her figure
  Ref<Particles> boos_Disappear, boos_Appear, boos_Skill;
  FIELDS(meshRender, boos_Disappear, boos_Appear, boos_Skill)
  OPERATIONS(Skill1_1Audio, AttackAudio, Skill_1DamageLogic, OnSkill_1Over)

  No2Skill_1() : SkillBase({.state = BossState::Skill}) {}
  void BreakOff() override;
  void OnSkill_1Start();
  Routine BossMove(vec3 spot);
  void Skill1_1Audio();  // she draws back
  void AttackAudio();
  void Skill_1DamageLogic();
  void OnSkill_1Over() { ChangeBossNormalState(); }

 protected:
  void Begin() override;

 private:
  // Switches her figure, her standing as a target and her health bar together, so that they do not
  // drift apart.
  void Appear(bool on);
  Cone Cut() const { return Before(skillData.Attack_Range, skillData.Attack_Range / 2); }
};

class No2Skill_2 : public SkillBase {
 public:
  // The prefab must carry a FlyKnifeLogic, which the throw fetches and uses at once.
  Ref<SceneObject> WeawponLaunch, WeawponPrefab;
  Ref<Particles> ShootParticle;
  FIELDS(WeawponLaunch, ShootParticle, WeawponPrefab)
  OPERATIONS(OnSkill_2Start, InstantiateFlyKnefe, Skill2Audio, OnSkill_2Over)

  No2Skill_2() : SkillBase({.trigger = "Skill2", .state = BossState::Skill}) {}
  void OnSkill_2Start();
  void InstantiateFlyKnefe();
  void Skill2Audio();
  void OnSkill_2Over() { ChangeBossNormalState(); }
};

class No2Skill_3 : public SkillBase {
 public:
  float Range = 60;                // degrees, from the first knife to the last
  // With 60 degrees of Range, four knives fly 20 degrees apart.
  int BulletCount_LinerCount = 4;  // knives
  Ref<SceneObject> WeawponLaunch, WeawponPrefab;
  Ref<Particles> ShootParticle;
  FIELDS(Range, BulletCount_LinerCount, WeawponLaunch, ShootParticle, WeawponPrefab)
  OPERATIONS(OnSkill_3Start, PlaySkill, OnSkill_3Over)

  No2Skill_3() : SkillBase({.trigger = "Skill3", .state = BossState::Skill}) {}
  void OnSkill_3Start();
  void PlaySkill();
  void OnSkill_3Over() { ChangeBossNormalState(); }

 private:
  std::vector<vec3> Ways() const;  // of the knives
};

class FlyKnifeLogic : public StraightShot {
 public:
  // The direction may have any length: the single knife passes the whole way to the prey, the fan
  // passes her turned forward vector.
  void SetSkillData(const DataStruct::BossSkillAttribute& row, vec3 towards) {
    Launch(towards, row.Attack_Dis, row.Attack);
  }
};
