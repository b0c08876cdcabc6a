// On the battle camera: houses that hide its target fade until one sees him. It also switches the
// picture's post-processing off for players who want no effects.
#pragma once
#include <utility>
#include <vector>

#include "engine/object/Component.h"

class Visual;

class TransparentControl : public Component {
 public:
  static inline Ref<TransparentControl> _instance;
  float height = 2;    // above the target: what one wants to see
  float fadeTime = 1;  // seconds
  FIELDS(height, fadeTime)
  Ref<SceneObject> targetObject;  // none: nothing more fades

  void Created() override { _instance = this; }
  void Started() override { UpdatePostPrecessController(); }
  void LateUpdate() override;
  void UpdatePostPrecessController();  // the player's choice has changed

 private:
  std::vector<Visual*> Hiding() const;
  std::vector<std::pair<Ref<Visual>, float>> faded_;  // how much: 0 to 1
};
