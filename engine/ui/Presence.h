// Nothing in the interface blinks: who is shown or hidden while his surroundings stay comes and
// goes softly; a scale of 0 hides as well. A plate gets another colour as softly. Pictures alone
// know of it, no rule does.
#pragma once
#include "engine/object/Math.h"

class SceneObject;
class Sprite;

class Presence {
 public:
  static void BeginPicture();
  // How much of it shows, 0 to 1. Who comes with his surroundings is there at once, and who was
  // changed as he was hidden is gone at once.
  float Of(const SceneObject& object, bool isNewAround);
  bool IsNew() const { return isNew_; }
  // The plate that it had until now, while `plate` covers only this `part` of it; mostly none.
  const Sprite* Former(const Sprite* plate, float& part);

 private:
  struct Looks {
    vec3 place{0}, scale{1};
    float alpha = 1;
    bool IsLike(const Looks& other) const;  // it may have been on the move
  };
  static Looks LooksOf(const SceneObject& object);

  double lookedAt_ = -1;
  float part_ = 0;
  bool isNew_ = true;
  Looks looks_;
  const Sprite *plate_ = nullptr, *former_ = nullptr;
  double changedAt_ = 0;
};
