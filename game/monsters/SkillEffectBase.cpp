#include "game/monsters/SkillEffectBase.h"

#include "engine/render/Particles.h"

REGISTER(SkillEffectBase, Component)

void SkillEffectBase::Created() { m_Particle = Get<Particles>(); }

void SkillEffectBase::Play() {
  if (m_Particle) m_Particle->Play();
}

void SkillEffectBase::Stop() {
  if (m_Particle) m_Particle->Stop();
}
