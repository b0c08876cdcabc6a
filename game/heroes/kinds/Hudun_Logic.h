// The bubble of hero 13's shield. It takes the hits in place of the hero inside. When it breaks, by
// hits or by time, all enemies around are slowed by the cold.
#pragma once
#include "engine/object/Component.h"

class BossBlood;
class RoleController;

class Hudun_Logic : public Component {
 public:
  // set in the template
  Ref<SceneObject> _shell;  // the bubble that is seen
  Ref<SceneObject> m_BloodUI;
  Ref<SceneObject> Hudunpolie;       // how it breaks
  Ref<SceneObject> _buffeffect_obj;  // on whom it slows
  FIELDS(_shell, m_BloodUI, Hudunpolie, _buffeffect_obj)

  int64_t Max_hp = 0, cur_hp = 0;
  float SlowRange = 10.5f;                       // units
  float SlowValue = .2f, EffectSustainTime = 6;  // of their speed, for so many seconds

  void Hudun_Destroy();
  void Started() override;
  void Update() override;

 private:
  void TakeHits();
  void DownSpeed();
  Ref<RoleController> _data;  // who is inside
  Ref<BossBlood> m_Blood;
  double ends_ = 0;
  bool broken_ = false;
};
