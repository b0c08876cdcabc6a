// Tweens of what only interface objects have. They take each other over like all tweens do.
#pragma once
#include "engine/time/Tween.h"

class CanvasGroup;
class Graphic;
class Image;

Tween PlaceTo(SceneObject* object, vec2 anchoredPosition, float seconds);
Tween WidthTo(SceneObject* object, float width, float seconds);
Tween HeightTo(SceneObject* object, float height, float seconds);  // may pass below 0
Tween ColorTo(Graphic* graphic, Color color, float seconds);
Tween FadeTo(Graphic* graphic, float alpha, float seconds);
Tween FadeTo(CanvasGroup* group, float alpha, float seconds);
Tween FillTo(Image* image, float fill, float seconds);

// Swells to its peak and settles at its rest.
Sequence Pulse(SceneObject* object, float peak, float swells, float settles, float rest = 1);

// The shop's own motions, in real time.
TweenHandle Swing(SceneObject* card, float delay = 0, float degrees = 8);  // it was just hung
TweenHandle PopIn(SceneObject* reward);                                    // 0 to 1.15 to 1
TweenHandle PopOut(SceneObject* object);                                   // back, then hidden
void Breathe(SceneObject* object, bool isReady);  // while there is something to take
void RiseAndSink(SceneObject* notice, float rest, float top,
                 float seconds = 0.5f);  // shown meanwhile
