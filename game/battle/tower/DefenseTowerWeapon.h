// What belongs to the tower: a shell for towers that fire one, and the place of its life bar.
#pragma once
#include "engine/object/Component.h"

class AudioSource;

// Flies as far as the tower reaches, or to the first enemy, and bursts.
class DefenseTowerWeapon : public Component {
 public:
  float _speed = 50;       // units a second
  float _attack_boom = 5;  // radius of the blast
  Ref<AudioSource> _audioSource;
  Ref<SceneObject> _show_obj;  // what is seen of it
  Ref<SceneObject> BoombEffect;
  FIELDS(_speed, _attack_boom, _audioSource, _show_obj, BoombEffect)

  void SetTarget(vec3 point);  // lets it fly
  void BoomAttack();
  void Update() override;
  void TriggerEnter(SceneObject& other) override;

 private:
  float FlyDistance = 0;
  vec3 targetPoint{0};
  bool IsStartMove = false, _is_boom = false;
};

// Tall screens have rounded corners: the bar stays clear of them.
class FitDefenseHpPos : public Component {
 public:
  static float HeightFor(vec2 screen);
  void Enabled() override;
};
