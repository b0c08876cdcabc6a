// A ball of fire that rolls to where its prey stood. From its ashes the boss may raise a small copy
// of itself, once it is weak enough.
#pragma once
#include <functional>

#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

class EffectMoveAndCheckTarget;

// m_SkillEffects[0]: where the ball starts; m_ShowSkillEffects: the ball.
class FireBallSkill : public BossSkillBase {
 public:
  int m_SpawnSkillId = 3073;      // the kind of the row whose HP_Pro allows copies
  Ref<SceneObject> m_CopyEffect;  // flies from him to where his copy stands
  FIELDS(m_SpawnSkillId, m_CopyEffect)

  void Init(BossController* bossController, int id) override;
  void PlaySkill() override;
  void Announce() override;
  void Update() override;
  void Destroyed() override;
  void BirthShadow(vec3 position);  // where the ball burst

  Ref<BossController> m_Shadow;  // its copy; a copy has itself here, and raises none

 private:
  bool MayRaise() const;

  float m_ShadowBelow = 0;  // this part of its life
  Ref<EffectMoveAndCheckTarget> m_EffectMoveAndCheckTarget;
};

class EffectMoveAndCheckTarget : public SkillEffectBase {
 public:
  Ref<SceneObject> m_BoomEffectPrefab;  // with a TrailDamageCheckCatch
  FIELDS(m_BoomEffectPrefab)

  EffectMoveAndCheckTarget* Init(FireBallSkill* bossSkillBase,
                                 std::function<void(vec3)> boomAction);
  void Enabled() override;
  void Update() override;

  vec3 m_TargetPosition{0};  // the place that was announced

 private:
  void Boom();

  Ref<FireBallSkill> m_BossSkillBase;
  Ref<BossController> m_Boss;
  std::function<void(vec3)> m_BoomAction;
  float m_Left = 0;  // units to fly
};

// A piece of any skill that slides from its place to the end of the skill's reach.
class SkillEffectMove : public SkillEffectBase {
 public:
  float m_DistanceOffset = .5f;  // stops so far before it
  float m_DelayTime = .1f;       // seconds
  FIELDS(m_DistanceOffset, m_DelayTime)

  void Created() override;
  void Play() override;
  void Update() override;

 private:
  vec3 m_StartPosition{0};  // on its boss
  float m_PlayTime = 0;
  Ref<BossController> m_BossController;
};

}  // namespace BossNew
