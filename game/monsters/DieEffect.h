// Shards of a burst zombie. They fly off level, each its own way, and cut the heroes they touch.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class DieEffectSub : public Component {  // one of them
 public:
  void SetAttack(int64_t attack) { m_Attack = attack; }
  void TriggerEnter(SceneObject& other) override;

 private:
  int64_t m_Attack = 0;
};

class DieEffect : public Component {
 public:
  // set in the template
  Ref<SceneObject> m_Effect;           // a shard
  float m_Speed = 5, m_Distance = 25;  // units per second, units
  int m_MinEffectCount = 1, m_MaxEffectCount = 3;
  float m_AttackMultiplier = 1;
  FIELDS(m_Effect, m_Speed, m_Distance, m_MinEffectCount, m_MaxEffectCount, m_AttackMultiplier)

  void SetAttack(int64_t attack);  // at once, before they fly
  void Started() override;
  void Update() override;

 private:
  int64_t m_Attack = 0;
  float m_NowDistance = 0;
  std::vector<Ref<SceneObject>> m_Effects;
};
