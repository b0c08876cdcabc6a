// A zombie, an elite or a boss, and what heroes do to any of them for a while. Who is slow walks
// slowly; at 0 he is held, and still bites. Who is weak loses more life to each hit. Who is stunned
// neither walks nor bites.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/object/Component.h"

class Enemy : public Component {
 public:
  // Zombies obey the latest slow; for elites and bosses they add up. The sign ends with it.
  virtual void DownMonsterSpeed(float factor, float seconds, SceneObject* sign);
  virtual void RecoverMonsterSpeed();
  void DeepenDamage(float factor, float seconds);
  void Stun(float seconds);
  virtual void Repel(vec3 from, float units, SceneObject* sign);  // away from a point, and stunned
  void AddBuffByObj(SceneObject* effect);                         // ends with it

  virtual void SleepMonster() = 0;   // stands still until it is woken
  virtual void ActivationMonster();  // wakes it, also from a stun

  float Pace() const { return pace_; }  // times its own speed
  bool IsAwake() const { return is_ActivationState && !_is_death; }

  bool is_ActivationState = false;   // awake and hunting
  bool _is_death = false;            // a zombie also while it climbs out: nothing hurts it yet
  bool _is_only_one_target = false;  // lured by
  Ref<SceneObject> _only_one_target;

 protected:
  void WearOff();                      // slows and weaknesses, once a frame
  bool SleepsOn();                     // stunned; wakes it in time
  int64_t Felt(int64_t damage) const;  // by who may be weak
  void EndBuffs();

  float pace_ = 1;
  float _hit_scale = 1;                      // takes so many times the damage
  std::vector<Ref<SceneObject>> _buff_list;  // end with it

 private:
  Routine SetReviveEffect(Ref<SceneObject> effect);

  float slow_left_ = 0, weak_left_ = 0, stun_left_ = 0;  // seconds
  Ref<SceneObject> _down_speed_obj, _revive_effect;
};
