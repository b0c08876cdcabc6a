// Ground that burns, poisons or cuts whoever stands on it, for a while after it is shown. Then it
// hides itself. Its numbers are its own, or those that a skill put into a CatchDataBase near it.
#pragma once
#include <cstdint>

#include "engine/object/Component.h"

namespace BossNew {

class CatchDataBase : public Component {
 public:
  int64_t m_Damage = 0;
  float m_Height = 2, m_Width = 2, m_Duration = 0;
};

class DamageCatch : public Component {
 public:
  enum class DamageShape { 圆, 方形 };             // circle, box
  enum class DamageAtType { 无, 子节点, 父节点 };  // its numbers: own, from below, from above

  // set in the template
  float m_DamageStartDelayTime = 0;  // seconds, like all its times
  DamageShape m_DamageShape{};
  float m_CenterOffset = .5f;  // of the box: ahead by this part of m_Height
  DamageAtType m_DamageAt{};
  float m_DamageTime = .2f;  // from tick to tick
  bool m_SetDuration = false, m_SetHeight = false, m_SetWidth = false,
       m_SetDamage = false;  // what it takes from the data
  float m_Duration = 1;
  float m_Height = 1.5f;  // radius, or half the length
  float m_Width = 1.5f;   // half
  int64_t m_Damage = 10;
  Ref<SceneObject> m_DamageCenter;  // none: itself
  FIELDS(m_DamageStartDelayTime, m_DamageShape, m_CenterOffset, m_DamageAt, m_DamageTime,
         m_SetDuration, m_SetHeight, m_SetWidth, m_SetDamage, m_Duration, m_Height, m_Width,
         m_Damage, m_DamageCenter)

  void Enabled() override;
  void Started() override;

 private:
  Routine Burn();
  void Tick() const;
};

}  // namespace BossNew
