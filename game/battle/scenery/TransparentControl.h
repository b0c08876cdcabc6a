// On the battle camera: houses fade that hide the squad, a hero who waits for it, or a boss. It
// also switches the picture's post-processing off for players who want no effects.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Visual;

class TransparentControl : public Component {
 public:
  static inline Ref<TransparentControl> _instance;
  float height = 2;    // above their feet: what one wants to see
  float fadeTime = 1;  // seconds
  FIELDS(height, fadeTime)
  Ref<SceneObject> targetObject;  // the leader; none: nothing more fades

  void Created() override { _instance = this; }
  void Started() override { UpdatePostPrecessController(); }
  void LateUpdate() override;
  void UpdatePostPrecessController();  // the player's choice has changed

 private:
  struct House {
    Ref<Visual> visual;
    float faded = 0;  // 0 to 1
    int round = 0;    // the last one in which it hid somebody
  };
  std::vector<Ref<SceneObject>> Watched() const;
  void LookAtNext();
  void LookAt(vec3 place);
  void Fade(House& house, float step) const;

  std::vector<House> houses_;
  std::vector<Ref<SceneObject>> watched_;  // one a frame: looks through a street take time
  size_t next_ = 0;
  int round_ = 0;
};
