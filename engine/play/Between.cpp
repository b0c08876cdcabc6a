#include "engine/play/Between.h"

#include "engine/time/Time.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rect.h"

namespace {
// Who goes further in one step was put there.
constexpr float kLeap = 6, kLeapOnScreen = 500;  // the menu slides past five pages by 463
}  // namespace

void Between::BeforeStep() {
  SceneObject::before_.clear();
  SceneObject::step_++;
}

bool Between::HasJumped(const SceneObject& object, vec3 before) {
  const float leap = object.Get<Rect>() ? kLeapOnScreen : kLeap;
  return glm::distance(object.position_, before) > leap;
}

Between::Between(float part)
    : moved_([]() -> std::vector<Now>& {
        static std::vector<Now> kept;  // no picture takes memory
        kept.clear();
        return kept;
      }()),
      now_(Time::now),
      unscaledNow_(Time::unscaledNow) {
  if (part >= 1) return;
  Layout::ArrangeAll();  // drawing would do it: here it still finds everything in its place
  for (const SceneObject::Before& before : SceneObject::before_) {
    SceneObject* object = before.object;
    if (!object || !object->visible_ || object->shownIn_ == SceneObject::step_ ||
        HasJumped(*object, before.position))
      continue;
    moved_.push_back({object, object->position_, object->scale_, object->rotation_});
  }
  size_t next = 0;
  for (const SceneObject::Before& before : SceneObject::before_) {
    if (next == moved_.size()) break;
    SceneObject* object = moved_[next].object;
    if (before.object.get() != object) continue;
    next++;
    quat to = object->rotation_;
    const float same = glm::dot(before.rotation, to);
    if (same < 0) to = -to;
    const bool turns = std::abs(same) > .7f;  // more than a quarter turn was no turn
    object->Place(glm::mix(before.position, object->position_, part),
                  turns ? glm::normalize(glm::lerp(before.rotation, to, part)) : object->rotation_,
                  glm::mix(before.scale, object->scale_, part));
  }
  Time::now -= Time::delta * (1 - part);
  Time::unscaledNow -= Time::unscaledDelta * (1 - part);
}

Between::~Between() {
  for (const Now& now : moved_) now.object->Place(now.position, now.rotation, now.scale);
  for (const Now& now : moved_) now.object->RefreshAll();
  Time::now = now_, Time::unscaledNow = unscaledNow_;
}
