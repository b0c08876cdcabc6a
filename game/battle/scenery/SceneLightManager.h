// The street lamps of a scene: every toy with a point named "light" throws a warm pool on the
// ground while they burn.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class SceneLightManager : public Component {
 public:
  bool m_isOn = false;
  FIELDS(m_isOn)

  void Started() override;
  void Switch(bool on);

 private:
  std::vector<Ref<SceneObject>> pools_;
};
