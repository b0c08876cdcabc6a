// The tutorial's pointer in the menu: everything goes dark but one control, a hand taps on it, and
// nothing else can be pressed. Light and hand stay with their target when it slides or scrolls.
// Cards that open meanwhile lie over all this, so that they can always be closed.
#pragma once
#include <functional>

#include "engine/object/Component.h"
#include "engine/time/Tween.h"

class Animator;
class Button;
class Image;
class MapItem;

class MainSceneGuide : public Component {
 public:
  static inline Ref<MainSceneGuide> _instence;

  // set in the template
  Ref<Image> mask;            // its material lets light through around ("_U", "_V"), "_scale" wide
  Ref<SceneObject> shutters;  // four unseen images around the light, which take all other touches
  Ref<SceneObject> handeNode;
  Ref<Animator> anim;         // moves the hand
  Ref<Animator> clickPartic;  // the ring under its finger
  Ref<Button> shovelButton;
  float animTime = 0.5f;  // seconds in which the light closes in

  // a lit band across the information page
  Ref<SceneObject> fontMask;
  Ref<Image> topmask, downmask;
  Ref<Button> nextButton;
  FIELDS(mask, shutters, handeNode, anim, clickPartic, shovelButton, animTime, fontMask, topmask,
         downmask, nextButton)
  OPERATIONS(ClickAnimPartic)

  void Created() override { _instence = this; }
  void LateUpdate() override;

  void ShowThisGuideInfo(SceneObject* icon);
  void ShowThisGuideShovelMap();
  void ShowThisGuideShovelButton();
  void PointToPoint(SceneObject* control, float toScale);
  void PointToPointMap(SceneObject* tile, float scale);  // its caller locks the board
  void CloseThisGuide();
  void ClickAnimPartic();

  void FreeADSGuide(int step);  // 1 the gifts, 2 the offer
  Routine CloseInfoGuide();

  bool IsPointing() const;
  SceneObject* Target() const { return target_.get(); }
  vec2 Aim() const;  // its middle on the screen
  // Its target answers a finger, or a card lies over all this and has to be closed first.
  bool CanBeFollowed() const;

 private:
  void Light(SceneObject* target, float toScale, vec2 handOffset,
             std::function<void()> then = nullptr);
  void ShowHand();
  void PlaceLight();
  void PlaceShutters();
  void PlaceHand();
  Sequence SlideBand(float top, float below);

  Ref<SceneObject> target_;
  Ref<MapItem> tile_;  // if it is one: its object lives on as another stage's
  bool isTile_ = false;
  vec2 handOffset_{0};
  float toScale_ = 1;  // the light's last radius, in heights of the screen
  TweenHandle closingIn_;
};
