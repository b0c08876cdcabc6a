// The surface that interface objects stand on, and the groups that change how a branch is shown.
// Canvases are drawn by `order`: backgrounds below 0, menus and battle displays 0, the loading
// screen 10, the blocking overlay 20.
#pragma once
#include "engine/object/Component.h"

class Canvas : public Component {
 public:
  int order = 0;
  float scaleFactor = 1;
  FIELDS(order, scaleFactor)
  void Loaded() override;   // authored for 720 x 1280
  void Created() override;  // takes the size of the screen
};

class CanvasGroup : public Component {  // fades a branch
 public:
  float alpha = 1;
  bool takesTouches = true;  // off: everything in it lets touches through
  FIELDS(alpha, takesTouches)
};

class Mask : public Component {  // its children show only within its rectangle
 public:
  float radius = 0;
  vec4 beyond{0, 0, 0, 0};  // left, top, right, bottom: how far they may look out
  FIELDS(radius, beyond)
};

namespace ui {
vec2 ScreenSize();                // 720 x 1280, or 720 x 1560 on tall windows
vec2 SizeFor(vec2 pixels);        // ... of a window
void SetScreenSize(vec2 pixels);  // of the window; canvases follow
bool IsTall();                    // height >= 2 x width
// The window has become tall, or is so no more, and the scene has not: rules lay one out once.
inline bool isOutgrown = false;
vec2 ScreenPoint(SceneObject& object);  // canvas units; 3D objects through the main camera
// Draws all canvases from `first` to `last` into what is bound now.
void Draw(glm::ivec2 pixels, int first = -1000, int last = 1000);
}  // namespace ui
