// A mouthful of slime. It flies in an arc to where somebody stood; until it lands, a ring shows
// where.
#pragma once
#include "engine/object/Component.h"

class AudioSource;

class LongRangeWeapon : public Component {
 public:
  // set in the template
  Ref<SceneObject> BoomParticle;
  Ref<AudioSource> _audioSource;
  Ref<SceneObject> _show_obj, _landing;  // what flies; the ring
  FIELDS(BoomParticle, _audioSource, _show_obj, _landing)

  bool _is_only_one = false;  // spat at a lure: hurts nobody

  void SetData(int64_t hit, float range);
  void SetTargetAndMove(vec3 target);
  void Destroyed() override;

 private:
  Routine Fly(vec3 from, vec3 to);
  void Burst();
  void Hit();
  void PlaySplash();

  int64_t _weapon_attack = 1;
  float _boom_range = 10;
  bool _is_play_sound = false;
  static inline int _sound_number = 0;  // of splashes that are heard now
};
