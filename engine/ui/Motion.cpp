/*
 * Builds tweens for the size, place, colour and fill of interface objects, and strings such tweens
 * into ready gestures. Animate gets a mask of the parts that a tween drives, 1 for x, 2 for y, 8
 * for w and 15 for all four, with a getter, a setter, the target and the seconds. The lambdas hold
 * plain pointers to what they change.
 */
#include "engine/ui/Motion.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sight.h"
#include "engine/ui/Text.h"

namespace {

Color Shown(const Graphic& graphic) {
  const auto* text = dynamic_cast<const Text*>(&graphic);
  return text ? text->ShownColor() : graphic.color;
}

Tween Resize(SceneObject* object, int axes, vec2 size, float seconds) {
  // A pointer, because [=] copies what a reference stands for, and the tween would work on a copy
  // of the Rect.
  Rect* rect = &RectOf(*object);
  return Animate({object, kSize, axes, [=] { return vec4(rect->size, 0, 0); },
                  [=](vec4 v) {
                    // The side that is not driven is read anew at each step, so a width and a
                    // height tween can run together.
                    rect->SetSize({axes & 1 ? v.x : rect->size.x, axes & 2 ? v.y : rect->size.y});
                  }},
                 vec4(size, 0, 0), seconds);
}

}  // namespace

Tween PlaceTo(SceneObject* object, vec2 anchoredPosition, float seconds) {
  const Rect& rect = RectOf(*object);
  // Adds the way still to go to the local position: from anchored 10 to 50 is 40 more. It is
  // measured at the call, not when a sequence gets there.
  return MoveTo(object,
                object->LocalPosition() + vec3(anchoredPosition - rect.AnchoredPosition(), 0),
                seconds);
}
Tween WidthTo(SceneObject* object, float width, float seconds) {
  return Resize(object, 1, {width, 0}, seconds);
}
Tween HeightTo(SceneObject* object, float height, float seconds) {
  return Resize(object, 2, {0, height}, seconds);
}

Tween ColorTo(Graphic* graphic, Color color, float seconds) {
  return Animate({graphic, kColor, 15,
                  [=] {
                    const Color c = Shown(*graphic);
                    return vec4(c.r, c.g, c.b, c.a);
                  },
                  [=](vec4 v) {
                    graphic->color = {v.x, v.y, v.z, v.w};
                  }},
                 {color.r, color.g, color.b, color.a}, seconds);
}
// Drives w alone, so red, green and blue stay as they are.
Tween FadeTo(Graphic* graphic, float alpha, float seconds) {
  return Animate({graphic, kColor, 8, [=] { return vec4(0, 0, 0, graphic->color.a); },
                  [=](vec4 v) { graphic->color.a = v.w; }},
                 {0, 0, 0, alpha}, seconds);
}
Tween FadeTo(CanvasGroup* group, float alpha, float seconds) {
  return Animate(
      {group, kAlpha, 1, [=] { return vec4(group->alpha); }, [=](vec4 v) { group->alpha = v.x; }},
      vec4(alpha), seconds);
}
Tween FillTo(Image* image, float fill, float seconds) {
  return Animate(
      {image, kFill, 1, [=] { return vec4(image->fill); }, [=](vec4 v) { image->fill = v.x; }},
      vec4(fill), seconds);
}

Sequence Pulse(SceneObject* object, float peak, float swells, float settles, float rest) {
  return Sequence().Append(ScaleTo(object, peak, swells)).Append(ScaleTo(object, rest, settles));
}

TweenHandle Swing(SceneObject* card, float delay, float degrees) {
  Sequence swing;
  // With 10 degrees it turns to 10, -6, 3.5 and back to 0, in 4 * 0.12 = 0.48 seconds after the
  // delay.
  for (const float part : {1.f, -0.6f, 0.35f, 0.f})
    swing.Append(TurnZTo(card, part * degrees, 0.12f).Ease(InOutSine));
  return swing.Unscaled().Delay(delay);
}
TweenHandle PopIn(SceneObject* reward) {
  // At once, so that the reward is not seen in full size before the pulse begins.
  reward->SetScale(0);
  return Pulse(reward, 1.15f, 0.23f, 0.12f).Unscaled();
}
TweenHandle PopOut(SceneObject* object) {
  constexpr float kSwells = 0.12f, kShrinks = 0.23f;
  ui::Moves(*object, kSwells + kShrinks);
  // Ends hidden and at scale 0, so whoever shows it again must set a scale too.
  return Pulse(object, 1.15f, kSwells, kShrinks, 0).Unscaled().Then(object, [=] {
    object->Show(false);
  });
}
void Breathe(SceneObject* object, bool isReady) {
  // Stopped and set back first, so that repeated calls neither pile up nor start from a swollen
  // scale.
  StopTweens(object);
  object->SetScale(1);
  if (isReady) ScaleTo(object, 1.06f, 0.6f).Ease(InOutSine).PingPong().Unscaled();
}
void RiseAndSink(SceneObject* notice, float rest, float top, float seconds) {
  // Otherwise the end of an earlier run would hide the notice in the middle of this one.
  StopTweens(notice);
  notice->Show(true);
  Sequence()
      .Append(MoveYTo(notice, top, 0.2f))
      .Wait(seconds)
      .Append(MoveYTo(notice, rest, 0.2f))
      .Call(notice, [=] { notice->Show(false); });
}
