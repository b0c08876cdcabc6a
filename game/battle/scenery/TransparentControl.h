// On the battle camera: houses that hide its target fade until one sees him.
#pragma once
#include <utility>
#include <vector>

#include "engine/object/Component.h"

class Visual;

class TransparentControl : public Component {
 public:
  static inline Ref<TransparentControl> _instance;
  Ref<SceneObject> targetObject;  // none: nothing more fades

  void Created() override { _instance = this; }
  void LateUpdate() override;

 private:
  std::vector<Visual*> Hiding() const;
  std::vector<std::pair<Ref<Visual>, float>> faded_;  // how much: 0 to 1
};
