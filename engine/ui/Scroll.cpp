#include "engine/ui/Scroll.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Register.h"
#include "engine/ui/Rect.h"

REGISTER(ScrollView, Touchable)
REGISTER(ScrollBar, Touchable)
REGISTER(LongList, Component)

namespace {
constexpr float kLeft = 0.135f;  // of the speed after a second
constexpr float kStill = 5;      // units a second
constexpr float kFlies = 300;    // so fast that nobody aims at a row
}  // namespace

// ---------------------------------------------------------------- ScrollView
float ScrollView::ViewportHeight() const { return RectOf(viewport ? *viewport : *object).size.y; }

// Along each axis the content covers the viewport; a shorter one keeps to its upper left.
vec2 ScrollView::Low() const {
  const Rect& inner = RectOf(*content);
  const Rect& window = RectOf(viewport ? *viewport : *object);
  const vec2 size = inner.size * vec2(content->Scale()), pivot = inner.pivot * size;
  const vec2 top =
      window.Low() + window.size - size + pivot;  // its upper right corner on the window's
  return {std::min(top.x, window.Low().x + pivot.x), top.y};
}

vec2 ScrollView::High() const {
  const Rect& inner = RectOf(*content);
  const Rect& window = RectOf(viewport ? *viewport : *object);
  const vec2 size = inner.size * vec2(content->Scale()), pivot = inner.pivot * size;
  return {window.Low().x + pivot.x, std::max(window.Low().y + pivot.y, Low().y)};
}

float ScrollView::Part() const {
  if (!content) return 1;
  const vec2 at(content->LocalPosition()), low = Low(), way = High() - low;
  if (!vertical) return way.x > 0 ? Clamp01(1 - (at.x - low.x) / way.x) : 0;
  return way.y > 0 ? Clamp01(1 - (at.y - low.y) / way.y) : 1;
}

void ScrollView::SetPart(float part) {
  if (!content) return;
  vec3 at = content->LocalPosition();
  const vec2 low = Low(), way = High() - low;
  if (vertical)
    at.y = low.y + (1 - part) * way.y;
  else
    at.x = low.x + (1 - part) * way.x;
  content->SetLocalPosition(at);
}

void ScrollView::ScrollTo(SceneObject& row) {
  const Rect& window = RectOf(viewport ? *viewport : *object);
  const vec2 gap = vec2(window.object->ToWorld(vec3(window.Low() + window.size * 0.5f, 0))) -
                   RectOf(row).Middle();
  const vec2 aim = vec2(content->LocalPosition()) + gap * vec2(horizontal, vertical);
  content->SetLocalPosition(vec3(glm::clamp(aim, Low(), High()), content->LocalPosition().z));
}

Touchable::Drags ScrollView::TakesDrag(vec2 way) const {
  const bool across = std::abs(way.x) > std::abs(way.y);
  return (across ? horizontal : vertical) ? Drags::Later : Drags::None;
}

void ScrollView::Moved(const Pointer& pointer) {
  if (!content) return;
  const vec2 scale(object->WorldScale());
  const vec2 from(content->LocalPosition());
  const vec2 wanted = from + pointer.delta / scale * vec2(horizontal, vertical);
  const vec2 to = glm::clamp(wanted, glm::min(Low(), from), glm::max(High(), from));
  content->SetLocalPosition(vec3(to, content->LocalPosition().z));
  dragged_ += to - from;
}

bool ScrollView::Catch() {
  const bool flew = !held_ && glm::length(speed_) > kFlies;
  if (!held_) StopMovement();
  return flew;
}

void ScrollView::Enabled() {
  StopMovement();
  if (content) last_ = vec2(content->LocalPosition());
}

void ScrollView::LateUpdate() {
  if (!content) return;
  const float dt = std::max(Time::unscaledDelta, 0.001f);
  if (held_ || dragged_ != vec2(0)) {
    speed_ = glm::mix(speed_, dragged_ / dt, 0.5f);
    dragged_ = vec2(0);
  } else if (inertia && glm::length(speed_) > kStill) {
    speed_ *= std::pow(kLeft, dt);
    const vec3 at = content->LocalPosition();
    const vec2 to = glm::clamp(vec2(at) + speed_ * dt, Low(), High());
    if (to == vec2(at)) speed_ = vec2(0);
    content->SetLocalPosition(vec3(to, at.z));
  }
  if (ScrollBar* shown = bar.get()) shown->Follow(Part());
  const vec2 now(content->LocalPosition());
  if (now == last_) return;
  last_ = now;
  changed(now);
}

// ---------------------------------------------------------------- ScrollBar
void ScrollBar::Set(float newValue) {
  if (view) view->StopMovement(), view->SetPart(newValue);
  Follow(newValue);
}

float ScrollBar::Room() const { return RectOf(*object).size.y - (knob ? RectOf(*knob).size.y : 0); }

void ScrollBar::Moved(const Pointer& pointer) {
  const float y = object->ToLocal(vec3(pointer.position, object->Position().z)).y;
  if (Room() > 0) Set(Clamp01(y / Room() + 0.5f));
}

void ScrollBar::Follow(float newValue) {
  if (SceneObject* handle = knob.get())
    handle->SetLocalPosition({handle->LocalPosition().x, (Clamp01(newValue) - 0.5f) * Room(), 0});
  if (value == newValue) return;
  value = newValue;
  changed(value);
}

// ---------------------------------------------------------------- LongList
void LongList::SetCount(int count) {
  count_ = count;
  Rect& content = RectOf(*view->content);
  const float top = view->content->LocalPosition().y + (1 - content.pivot.y) * content.size.y;
  content.SetHeight(above + rowHeight * float(count) + below);
  vec3 at = view->content->LocalPosition();
  at.y = top - (1 - content.pivot.y) * content.size.y;
  view->content->SetLocalPosition(at);
  Refresh();
}

void LongList::Refresh() {
  shown_.assign(views_.size(), -1);
  LateUpdate();
}

void LongList::ScrollToRow(float index, float depth) {
  const float way = RectOf(*view->content).size.y - view->ViewportHeight();
  view->StopMovement();
  view->SetPart(way > 0 ? 1 - Clamp01((above + rowHeight * index - depth) / way) : 1);
  LateUpdate();
}

int LongList::RowAt(float depth) const {
  const float way = RectOf(*view->content).size.y - view->ViewportHeight();
  const float hidden = (1 - view->Part()) * std::max(0.f, way);
  return int(std::floor((hidden + depth - above) / rowHeight));
}

void LongList::LateUpdate() {
  if (!view || !view->content || !row) return;
  const size_t needed = kept > 0 ? size_t(kept) : size_t(view->ViewportHeight() / rowHeight) + 2;
  while (views_.size() < std::min(needed, size_t(count_))) {
    views_.emplace_back(World::Instantiate(row, view->content));
    shown_.push_back(-1);
  }
  const int count = int(views_.size());
  const int first = std::clamp(RowAt(-lead), 0, std::max(0, count_ - count));
  for (int i = 0; i < count; i++) {
    // each view keeps its row as long as it shows
    const int index = first + ((i - first) % count + count) % count;
    views_[size_t(i)]->Show(index < count_);
    if (index >= count_ || shown_[size_t(i)] == index) continue;
    shown_[size_t(i)] = index;
    SceneObject* shown = views_[size_t(i)];
    const Rect& content = RectOf(*view->content);
    const Rect& rect = RectOf(*shown);
    const float top = content.Low().y + content.size.y - above - rowHeight * float(index);
    shown->SetLocalPosition({shown->LocalPosition().x, top - (1 - rect.pivot.y) * rect.size.y, 0});
    fill(shown, index);
  }
}
