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
constexpr float kFades = .16f;  // seconds
double thisPicture = 0, lastPicture = 0;
}  // namespace

void Presence::BeginPicture() {
  const double now = Time::unscaledNow;
  if (now != thisPicture) lastPicture = std::min(std::exchange(thisPicture, now), now);
}

Presence::Looks Presence::LooksOf(const SceneObject& object) {
  const CanvasGroup* group = object.Get<CanvasGroup>();
  const Graphic* graphic = object.Get<Graphic>();
  return {object.LocalPosition(), object.Scale(),
          (group ? group->alpha : 1) * (graphic ? graphic->color.a : 1)};
}

bool Presence::Looks::IsLike(const Looks& other) const {
  return glm::distance(place, other.place) < 40 && glm::distance(scale, other.scale) < .3f &&
         std::abs(alpha - other.alpha) < .3f;
}

float Presence::Of(const SceneObject& object, bool isNewAround) {
  const bool on = object.IsOn() && object.Scale() != vec3(0);
  const bool isKnown = lookedAt_ >= 0, wasThere = lookedAt_ >= lastPicture;
  if (!wasThere) part_ = on && (isKnown || isNewAround) ? 1 : 0;
  isNew_ = part_ < 1 || !wasThere;
  part_ = Clamp01(part_ + (on ? 1 : -1) * float(thisPicture - lastPicture) / kFades);
  lookedAt_ = thisPicture;
  if (on) looks_ = LooksOf(object);
  if (!on && part_ > 0 && !looks_.IsLike(LooksOf(object))) part_ = 0;
  // A plate holds until the new one covers it. A page, a list or a text has gone before one can
  // read the next through it.
  const Image* plate = object.Get<Image>();
  return Clamp01(on || (plate && plate->color.a > 0) ? part_ * 2 : part_ * 3 - 2);
}

// Pictures change at once: two faces over each other are neither.
const Sprite* Presence::Former(const Sprite* plate, float& part) {
  if (plate && !plate->FitsAnySize()) plate = nullptr;
  if (plate != plate_) {
    former_ = isNew_ || !plate ? nullptr : plate_;
    plate_ = plate;
    changedAt_ = lastPicture;
  }
  part = static_cast<float>(thisPicture - changedAt_) / kFades;
  if (part >= 1) former_ = nullptr;
  return former_;
}
