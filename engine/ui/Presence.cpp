#include "engine/ui/Presence.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/object/SceneObject.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"

namespace {
constexpr float kFadeSeconds = .16f;
// A widget that was on the move when it was hidden may differ so much from its last frame. Beyond
// that, code has moved it or uses it for something else.
constexpr float kMoved = 40, kScaled = .3f, kFaded = .3f;  // units, times its size, opacity
double thisFrame = 0, lastFrame = 0;                       // seconds of real time
}  // namespace

void Presence::BeginFrame() {
  const double now = Time::unscaledNow;
  if (now != thisFrame) lastFrame = std::min(std::exchange(thisFrame, now), now);
}

Presence::Looks Presence::LooksOf(const SceneObject& widget) {
  const CanvasGroup* group = widget.Get<CanvasGroup>();
  const Graphic* graphic = widget.Get<Graphic>();
  return {widget.LocalPosition(), widget.Scale(),
          (group ? group->alpha : 1) * (graphic ? graphic->color.a : 1)};
}

bool Presence::Looks::IsLike(const Looks& other) const {
  return glm::distance(place, other.place) < kMoved &&
         glm::distance(scale, other.scale) < kScaled && std::abs(alpha - other.alpha) < kFaded;
}

float Presence::Opacity(const SceneObject& widget, bool isParentNew) {
  const bool isShown = widget.IsOn() && widget.Scale() != vec3(0);
  const bool isKnown = drawnAt_ >= 0, wasInLastFrame = drawnAt_ >= lastFrame;
  if (!wasInLastFrame) part_ = isShown && (isKnown || isParentNew) ? 1 : 0;
  isNew_ = part_ < 1 || !wasInLastFrame;
  part_ = Clamp01(part_ + (isShown ? 1 : -1) * float(thisFrame - lastFrame) / kFadeSeconds);
  drawnAt_ = thisFrame;
  if (isShown) looks_ = LooksOf(widget);
  if (!isShown && part_ > 0 && !looks_.IsLike(LooksOf(widget))) part_ = 0;
  // A plate that goes stays opaque for half of the fade, until the new one covers it. A page, a
  // list or a text is gone after a third: nobody should read the next one through it.
  const Image* plate = widget.Get<Image>();
  const bool isPlate = plate && plate->color.a > 0;
  return Clamp01(isShown || isPlate ? part_ * 2 : part_ * 3 - 2);
}

// Only plates fade into each other. Pictures change at once: two faces over each other are neither.
const Sprite* Presence::Former(const Sprite* sprite, float& part) {
  if (sprite && !sprite->FitsAnySize()) sprite = nullptr;
  if (sprite != plate_) {
    former_ = isNew_ || !sprite ? nullptr : plate_;
    plate_ = sprite;
    changedAt_ = lastFrame;
  }
  part = static_cast<float>(thisFrame - changedAt_) / kFadeSeconds;
  if (part >= 1) former_ = nullptr;
  return former_;
}
