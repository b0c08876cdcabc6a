// A bomb on legs. Shot down, it stays on its feet, swells and ticks; then it bursts. The ring
// around it shows how far.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/monsters/CommonMonsterBase.h"

class BoomMonster : public CommonMonsterBase {
 public:
  // set in the template
  float m_BoomRange = .5f;
  float m_BoomMultiplier = 1;          // times its attack
  Ref<SceneObject> m_BoomReadyEffect;  // shown while it ticks
  Ref<SceneObject> m_BoomEffectPrefab;
  float m_BoomEffectDuration = 3;    // seconds that the ground burns
  bool m_IsSustainedInjury = false;  // it sets the ground on fire instead of hitting once
  FIELDS(m_BoomRange, m_BoomMultiplier, m_BoomReadyEffect, m_BoomEffectPrefab, m_BoomEffectDuration,
         m_IsSustainedInjury)

  bool MonsterDie(RoleType _type, bool _no_boom) override;  // it never falls to pieces at once

 private:
  Routine Tick();
  void Blow();
};
