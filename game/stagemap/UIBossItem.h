// The figure of a boss on its tile.
#pragma once
#include "engine/object/Component.h"

class Particles;

class UIBossItem : public Component {
 public:
  Ref<Particles> bossdrop_effect;
  FIELDS(bossdrop_effect)
  Ref<SceneObject> map_obj;  // the tile it stands on

  void SetValue(const char* name, vec4 value);  // of its look
  void BossDropAnimal();                        // it lands
  Routine BossDieAnimal();                      // falls, blinks, is gone
  void BossDropEffect();

 private:
  Routine BossTwinkle();
};
