#include "engine/ui/Scroll.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/object/Register.h"
#include "engine/ui/Rect.h"

REGISTER(ScrollView, Touchable)
REGISTER(ScrollBar, Touchable)
REGISTER(LongList, Component)

namespace {
constexpr float kLeft = 0.135f;     // of the speed after a second
constexpr float kStill = 5;         // units a second
constexpr float kShortest = .001f;  // seconds
constexpr float kFlies = 300;       // so fast that nobody aims at a row
constexpr float kGives = 90;        // units that it gives way beyond its ends
constexpr float kReturns = 16;      // the larger, the sooner it is back

// Along one axis. Beyond an end it follows the finger less and less, in however many steps.
float Follow(float from, float way, float low, float high, bool mayGive) {
  const float to = from + way;
  const float within = std::clamp(to, std::min(low, from), std::max(high, from));
  if (!mayGive || low >= high) return within;
  const float left = kGives - std::abs(within - std::clamp(within, low, high));
  const float gives = std::max(left, 0.f) * (1 - std::exp(-std::abs(to - within) / (2 * kGives)));
  return within + std::copysign(gives, to - within);
}
}  // namespace

// ---------------------------------------------------------------- ScrollView
float ScrollView::ViewportHeight() const { return RectOf(viewport ? *viewport : *object).size.y; }

// Along each axis that it scrolls the content covers the viewport; a shorter one keeps to its upper
// left.
vec2 ScrollView::Low() const {
  const Rect& inner = RectOf(*content);
  const Rect& window = RectOf(viewport ? *viewport : *object);
  const vec2 size = inner.size * vec2(content->Scale()), pivot = inner.pivot * size;
  // Its upper right corner on the window's.
  const vec2 top = window.Low() + window.size - size + pivot;
  return Scrolled({std::min(top.x, window.Low().x + pivot.x), top.y});
}

vec2 ScrollView::High() const {
  const Rect& inner = RectOf(*content);
  const Rect& window = RectOf(viewport ? *viewport : *object);
  const vec2 size = inner.size * vec2(content->Scale()), pivot = inner.pivot * size;
  return Scrolled({window.Low().x + pivot.x, std::max(window.Low().y + pivot.y, Low().y)});
}

vec2 ScrollView::Scrolled(vec2 place) const {
  const vec2 here(content->LocalPosition());
  return {horizontal ? place.x : here.x, vertical ? place.y : here.y};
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
  if (!content || !IsRunning()) return;  // a finger may hold what was closed or locked meanwhile
  const vec2 scale(object->WorldScale());
  const vec2 from(content->LocalPosition());
  const vec2 way = pointer.delta / scale * vec2(horizontal, vertical), low = Low(), high = High();
  const vec2 to(Follow(from.x, way.x, low.x, high.x, held_),
                Follow(from.y, way.y, low.y, high.y, held_));
  content->SetLocalPosition(vec3(to, content->LocalPosition().z));
  dragged_ += to - from;
  isBeyond_ |= held_ && to != glm::clamp(to, low, high);
}

bool ScrollView::Catch() {
  const bool flew = !held_ && !isBeyond_ && glm::length(speed_) > kFlies;
  if (!held_) StopMovement();
  return flew;
}

void ScrollView::Enabled() {
  StopMovement();
  if (content) last_ = vec2(content->LocalPosition());
}

void ScrollView::Disabled() {
  if (!content || !std::exchange(isBeyond_, false)) return;
  const vec3 at = content->LocalPosition();
  content->SetLocalPosition(vec3(glm::clamp(vec2(at), Low(), High()), at.z));
}

// It glides on, a little way beyond its end, and comes back from there.
void ScrollView::Glide(float dt) {
  const vec2 at(content->LocalPosition()), low = Low(), high = High();
  vec2 to = at;
  speed_ *= std::pow(kLeft, dt);
  for (int axis : {0, 1}) {
    const float over = at[axis] - std::clamp(at[axis], low[axis], high[axis]);
    if (over != 0) speed_[axis] -= kReturns * (kReturns * over + 2 * speed_[axis]) * dt;
    to[axis] += speed_[axis] * dt;
    const float end = std::clamp(to[axis], low[axis], high[axis]), left = to[axis] - end;
    const bool isBack = over != 0 && (left * over <= 0 || std::abs(left) < 0.5f);
    if (!isBack && (left == 0 || low[axis] < high[axis])) continue;
    to[axis] = end;
    speed_[axis] = 0;
  }
  isBeyond_ = to != glm::clamp(to, low, high);
  content->SetLocalPosition(vec3(to, content->LocalPosition().z));
}

void ScrollView::LateUpdate() {
  if (!content) return;
  if (held_ || dragged_ != vec2(0)) {
    const float seconds = std::max(ui::TouchSeconds(), kShortest);
    speed_ = glm::mix(dragged_ / seconds, speed_, std::pow(0.5f, seconds / Time::kFrame));
    dragged_ = vec2(0);
  } else if (isBeyond_ || (inertia && glm::length(speed_) > kStill)) {
    Glide(std::max(Time::unscaledDelta, kShortest));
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
