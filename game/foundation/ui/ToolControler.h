// What every screen needs in small: amounts and times as texts, the give of a pressed button,
// places between branches of the interface.
#pragma once
#include <functional>
#include <string>

#include "engine/object/Component.h"
#include "game/foundation/ui/ButtonLight.h"

class Button;
class Text;

class ToolControler : public Component {
 public:
  static inline Ref<ToolControler> _instence;

  // 999, 1.5K, 1.234M, 2.5B, 12T: the number part has 5 characters, or `digits`, but is never cut
  // before its point.
  static std::string UnitConversion(float n, int digits = 5);
  static std::string TextColor(const std::string& color, const std::string& text,
                               Text* shownBy = nullptr);
  static std::string SecondToTimeStr(int64_t seconds);  // 01:01:01; hours may pass 99

  // How a button gives under the finger. Asking again changes the effect; it never adds a second
  // one.
  static void AddTriggersListener(SceneObject* object, bool is_Light, bool is_destroy,
                                  bool is_Scale);
  static void AddButtonScaleAndLiget(Button* button, ButtonDown style, float pressed, float rest);
  static void AddTriggerListenerDowenButton(Button* button);  // only its first child gives
  static void ButtonDownLight(SceneObject* object);
  static void ButtonUp(SceneObject* object);
  static void ButtonScale(SceneObject* object);  // swells once

  static bool IsFullScreen();                                     // a tall screen
  static void FullScreenMove(SceneObject* object, float height);  // down
  // Type 1 width, 2 height, 3 both.
  static void SetUIWH(SceneObject* object, int type, float w, float h);
  static void SetTtrSibling(SceneObject* object, int index);  // 0 first, 100 and more last

  // Where an object, or its parent, is in the space of another. Zero for one without a parent.
  static vec3 LocalPositonToLocalPosition(SceneObject* object, SceneObject* target);
  static vec3 LocalPositionToLocalPositionTwo(SceneObject* object, SceneObject* target);
  // Where in the world something may fly out of it: from the edge of a list that hides it.
  static vec3 PlaceInSight(SceneObject* object);
  static vec3 ConvertPointToWord(SceneObject* object) { return object->Position(); }
  static vec3 ConvertWordToPoint(SceneObject* object, vec3 world) { return object->ToLocal(world); }
  // Along a curve that leans towards `control`, in local units.
  static void BesselMove(SceneObject* object, vec2 start, vec2 control, vec2 target, float time,
                         std::function<void()> end = nullptr);

  void Created() override { _instence = this; }
};

// A skill's value as players read it: 3, 5.6, 0.25. Floats hold 0.1 as 0.09999999.
std::string DecimalText(float value);

// An amount as players read it: 1.5K.
inline std::string AmountText(int64_t amount) {
  return ToolControler::UnitConversion(static_cast<float>(amount));
}
