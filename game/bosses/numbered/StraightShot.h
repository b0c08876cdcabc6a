// What a boss throws or shoots: it flies straight ahead and hurts whoever it touches.
#pragma once
#include <cstdint>

#include "engine/object/Component.h"

class StraightShot : public Component {
 public:
  static constexpr float FlySpeed = 40;  // units a second

  Ref<SceneObject> trigger_Effect;  // on whom it hits
  FIELDS(trigger_Effect)

  explicit StraightShot(bool pierces = false) : pierces_(pierces) {}
  void Update() override;
  void TriggerEnter(SceneObject& other) override;

 protected:
  void Launch(vec3 towards, float range, int64_t attack);

 private:
  const bool pierces_;  // flies on through all it hits
  float range_ = 0, UsedFlyDis = 0;
  int64_t attack_ = 0;
};
