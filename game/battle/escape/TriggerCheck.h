// Lies around a zone of an escape: the first of the squad who steps in makes those who wait there,
// or wakes them. The zone's root tells how they wait.
#pragma once
#include "engine/object/Component.h"

class TriggerCheck : public Component {
 public:
  enum class TriggerCheckType { Spawn, Attack };
  TriggerCheckType m_CheckType{};
  FIELDS(m_CheckType)

  void TriggerEnter(SceneObject& other) override;
};
