// The flash over the whole screen when the squad comes back to life.
#pragma once
#include "engine/audio/AudioSource.h"

class Animator;
struct Sound;

class ReviveUI : public Component {
 public:
  static inline Ref<ReviveUI> _instance;  // the first one

  Ref<Animator> animator;  // of the flash
  FIELDS(animator)

  Ref<AudioSource> music;
  const Sound* jump = nullptr;

  void PlayReviveFlash();
  void Reveal();  // the squad is back: what is left of the flash fades
  void SetIdle();

  void Created() override;
  void Started() override;

 private:
  void PlaySound();
};
