// Tells what the tower gains: a text that floats for some seconds, and a row of chips that sums up
// the run.
#pragma once
#include "game/battle/tower/Buff.h"

class GuardPropertyText : public Component {
 public:
  using EnumTowerStrength = DefenseStaticHelper::EnumTowerStrength;
  static inline Ref<GuardPropertyText> _instance;

  // set in the template
  Ref<SceneObject> propertyText;  // a floating text, with "icon" and "文本"
  Ref<SceneObject> canvasGroup;   // where they float
  Ref<SceneObject> buff;          // a chip
  Ref<SceneObject> buffPraent;    // where the chips hang
  FIELDS(propertyText, canvasGroup, buff, buffPraent)

  void Created() override { _instance = this; }
  void Enabled() override;

  void ShowPropertyText(EnumTowerStrength stat, float num);  // a factor, or an amount
  void ShowBuff(EnumTowerStrength stat, float num);
  void ClearBuff();

 private:
  void StartAnima(SceneObject* gain);
};
