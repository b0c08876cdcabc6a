// Draws the running world through its cameras, and figures that stand within the interface.
#pragma once
#include <glm/glm.hpp>

class SceneObject;

// Takes memory for the first battle's picture while nobody waits for it.
void PrepareToDraw();

// How large to draw a picture that will cover so many pixels: less under strain, as long as the
// interface stays readable.
glm::ivec2 DrawnSize(glm::ivec2 shown);

// How much smaller the world is drawn within a picture so many pixels wide, which will be shown
// `stretch` times as large.
float WorldScale(int width, float stretch = 1);

// All that the player sees, into what is bound now: canvases below order 0, the world, the others.
// It will be shown `stretch` times as large.
void DrawFrame(glm::ivec2 pixels, float stretch = 1);

// What was seen last stands still for so many seconds of real time, below canvases of that order:
// behind it a scene can be taken apart at once.
void HoldPicture(float seconds, int below);
// What was seen last fades over what comes now. For what is destroyed or filled anew at once; what
// is only hidden fades by itself.
void Dissolve(float seconds = 0.2f);

// Into what is bound now. Before it: canvases that lie behind the world; after it: the others.
void DrawWorld(glm::ivec2 pixels, float stretch = 1);

// Every figure and effect below `object`, which stands on a canvas of so many units. They are seen
// straight from the front; authors turn and tilt them. Draws over what is there.
struct CanvasWindow {
  glm::vec4 open;  // left, bottom, right, top in units: nothing shows outside
  float alpha = 1;
};
void DrawOnCanvas(const SceneObject& object, glm::vec2 canvas, glm::ivec2 pixels,
                  const CanvasWindow& window);

struct PictureQuality {
  int samples = 0;    // a pixel; the CPU renderer is better off without
  bool lens = false;  // the soft upper and lower edge
  // 500: a weak device, which gets none of it and no shadows; 550 middling, 600 strong.
  int detailLimit = 600;
  bool effects = true;  // off: the player wants it as plain as a weak device's
  float scale = 1;      // below 1 the world is drawn smaller and stretched, not the interface
  int strain = 0;       // how far the machine falls behind now: each level leaves out a little
};
inline PictureQuality pictureQuality;
