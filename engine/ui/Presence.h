// Fades a widget (an object of the interface) in and out when it is shown or hidden, also by a
// scale of 0, and fades a plate into its new sprite. Only drawing knows of it: for the rules a
// widget is there or hidden at once. Each Rect has one; Canvas.cpp asks it in every frame that is
// drawn.
#pragma once
#include "engine/object/Math.h"

class SceneObject;
class Sprite;

class Presence {
 public:
  static void BeginFrame();  // before the first widget is drawn
  // The widget's opacity in this frame, 0 to 1. It fades in only under a parent that was there
  // before: a page that opens comes with all its children. It fades out only if it stays as it was:
  // one that was moved or changed while hidden is gone at once.
  float Opacity(const SceneObject& widget, bool isParentNew);
  bool IsNew() const { return isNew_; }  // was not drawn in full in the last frame
  // The sprite that the plate had before, while it fades into `sprite`, whose opacity is `part`.
  // None when no such change is under way.
  const Sprite* Former(const Sprite* sprite, float& part);

 private:
  struct Looks {
    vec3 place{0}, scale{1};
    float alpha = 1;
    bool IsLike(const Looks& other) const;
  };
  static Looks LooksOf(const SceneObject& widget);

  double drawnAt_ = -1;  // the last frame that asked; -1: none yet
  float part_ = 0;       // of the fade: 0 hidden, 1 shown
  bool isNew_ = true;
  Looks looks_;  // when it was last shown
  const Sprite *plate_ = nullptr, *former_ = nullptr;
  double changedAt_ = 0;  // from `former_` to `plate_`
};
