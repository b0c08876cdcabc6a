// The base of every popup and page, with four kinds of opening. The component sits on an object
// that stays active; only its content (`thisLayer`) is shown and hidden. It ignores touches while
// it moves, and a moment longer if it came unasked: nobody shall tap it by accident.
#pragma once
#include <functional>

#include "engine/object/Component.h"
#include "engine/time/Tween.h"

class CanvasGroup;
class Image;

class UIBase : public Component {
 public:
  enum class Popup { SetUp, RewardPopUp };  // RewardPopUp dims the screen more
  enum class LayerType { None, Scale, Fade, Move };

  // set in the scene file
  Popup popup = Popup::SetUp;
  Ref<Image> Layermask;        // dims what lies behind; may be missing
  Ref<SceneObject> thisLayer;  // what is shown
  vec2 moveOrigePos{0};        // where a Move popup waits
  vec2 moveTargetPos{0};       // where it is shown
  LayerType layerType = LayerType::None;
  bool realTime = false;  // a Scale popup that fades and closes also while time stands still
  bool asked = false;     // never comes unasked: it brings what the player has just earned
  FIELDS(popup, Optional(Layermask), thisLayer, moveOrigePos, moveTargetPos, layerType, realTime,
         asked)
  OPERATIONS(OpenLayer, CloseLayer)

  virtual void OpenLayer();
  virtual void CloseLayer();
  bool IsOpen() const { return isOpen_; }  // false as soon as it begins to close
  void SetMovePositon(vec2 start, vec2 target);
  // Called when a Scale popup has opened, and when it has closed.
  void SetActionBack(std::function<void()> openEnd, std::function<void()> closeEnd);
  static bool IsAnyOpen();                                // any that dims what lies behind
  static CanvasGroup* AddCompents(SceneObject* content);  // its fade group, added when missing
  Routine FadeValue(Ref<CanvasGroup> group, bool fadeIn);

 private:
  void TakeNoTouches(float seconds, bool isSurprise);
  void OpenScaled();
  void CloseScaled();
  void StartFade(bool fadeIn);
  TweenHandle OnOwnClock(TweenHandle tween) const;
  Routine Wait(float seconds) const;
  std::function<void()> open_end_back, close_end_back;
  TweenHandle scaling_;  // a new open or close stops it
  RoutineHandle fade_;   // likewise
  bool isOpen_ = false;
};
