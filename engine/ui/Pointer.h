// Fingers and the mouse (finger 0) on the interface. A press goes to the topmost object that takes
// touches, then up to the nearest one that handles it. Beyond 10 units a press becomes a drag,
// which belongs to the scroll view above it and is no click any more.
#pragma once
#include <vector>

#include "engine/object/Event.h"

struct InputEvent;

struct Pointer {
  int finger = 0;
  vec2 position{0}, start{0}, delta{0};  // units of the canvas, from the lower left
  Ref<SceneObject> object;               // that was pressed: the topmost one
};

// Hears of everything a finger does on its object or below it.
class PointerEvents : public Component {
 public:
  Event<const Pointer&> down, up, click, enter, exit, dragBegin, drag, dragEnd;
  Calls onDown, onUp;  // bound in the scene file
  FIELDS(onDown, onUp)
};

// Base of controls that answer presses themselves.
class Touchable : public Component {
 public:
  virtual bool Accepts() const { return true; }  // false: it swallows the press and does nothing
  virtual void Pressed(const Pointer&) {}
  virtual void Moved(const Pointer&) {}
  // Also when a scroll view took the drag over, and while the finger is beside what it pressed.
  virtual void Released(const Pointer&) {}
  virtual void Clicked(const Pointer&) {}
  // A finger came down on it or below it. True: that stopped it in its flight, and is no click.
  virtual bool Catch() { return false; }
  // At once: it follows the finger from the first unit on. Later: from 10 units on, if it goes that
  // way.
  enum class Drags { None, Later, AtOnce };
  virtual Drags TakesDrag(vec2 way) const { return Drags::None; }
};

namespace ui {

// The window's events, before a step. Positions are pixels of a picture `pixels` wide and high.
// They came in so many seconds; 0: as long as the step takes.
void Take(const std::vector<InputEvent>& events, vec2 pixels, float seconds = 0);
float TouchSeconds();  // in which fingers did what this step hears of: many after a slow picture
void Press(vec2 position, int finger = 0);  // the same in canvas units
void MoveTo(vec2 position, int finger = 0);
void Release(int finger = 0);
void LetGo();  // of every finger, key and stick; nothing is clicked
vec2 PointerPosition(int finger = 0);
// A finger, key, wheel or stick is held or moves, or did so since the last frame.
bool IsInUse();

// All objects at a point that take touches, topmost first.
std::vector<SceneObject*> HitsAt(vec2 position);
// What is called now answers a finger or a key: what opens, the player has opened.
bool IsAnswering();
// What stops a finger from clicking this object now; empty: nothing does.
std::string WhyNotTappable(SceneObject& object);
bool IsNews(SceneObject& object);  // nobody can have seen it yet: see engine/ui/Sight.h
// Press and release in its middle; false, with a log line: see above.
bool Tap(SceneObject& object);

// GUI callbacks: twice a frame and once for each event of the window.
enum class GuiEvent { Other, Drag, Up };
inline Event<GuiEvent> onGui;
}  // namespace ui
