// A piece of a skill's effect that the rules start and stop. Some fly, some hurt: they derive.
#pragma once
#include "engine/object/Component.h"

class Particles;

class SkillEffectBase : public Component {
 public:
  OPERATIONS(Play, Stop)

  virtual void Play();
  virtual void Stop();
  void Created() override;

 protected:
  Ref<Particles> m_Particle;
};
