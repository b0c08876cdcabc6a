// The life bar over a boss, an elite or whoever else can take a lot. Each loss also hops out of it
// as a number; a burst of shots makes one. A bar of kind 1 shows itself for a while after every
// change.
#pragma once
#include "engine/object/Component.h"

class BossBlood : public Component {
 public:
  Ref<SceneObject> Blood_Obj;  // its child "红底" is filled, its child "护盾" holds the shield's
  bool is_death = false;       // stays hidden until the next full InitBlood
  int _type = 0;
  int64_t allblood = 0, now_blood = 0;
  float Shield_allblood = 0, Shield_now_blood = 0;
  Ref<SceneObject> Shield_obj;

  void InitBlood(int64_t MaxHp, bool is_levelup, SceneObject* blood, int m_type);
  void AddBlood(int64_t addblood);
  void ReduceBlood(int64_t reduceblood, bool is_crit, vec3 pos);
  void InitShield(float MaxHp, bool is_levelup);
  void ReduceShield(float reduceblood, bool is_crit, vec3 pos);
  void UpdataShield();
  void HideBlood();
  void ShowBlood();
  void BloodControl();
  void DestroyBlood();
  void CloneBlood();  // its own bar, from the common template

  void Update() override;

 private:
  Routine is_DisPlay();
  void ShowForAWhile();
  void TellLoss();
  int64_t untold_ = 0;  // lost since the last number
  bool isCritical_ = false;
};
