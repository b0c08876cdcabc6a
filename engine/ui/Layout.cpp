/*
 * Places children in columns, rows and grids, and once in each Layouts phase does so again for the
 * layouts that changed, deepest first. A layout is in the shared list while it is enabled;
 * HasChanged measures before it compares, and Settle arranges and then remembers the state it
 * arranged for. The three kinds work alike: add up the content, let Begin fit the own size and
 * find the start, then Put each item, counted from the upper left with y down.
 */
#include "engine/ui/Layout.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Register.h"
#include "engine/object/World.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"

REGISTER(Layout, Component)
REGISTER(VerticalLayout, Layout)
REGISTER(HorizontalLayout, Layout)
REGISTER(GridLayout, Layout)

namespace {

constexpr float kFillsUp = 1;  // seconds in which a steady grid still sorts those that come

// Puts a child's upper left corner at a point counted from the parent's upper left, y down.
void Put(Rect& child, const Rect& parent, vec2 corner, vec2 scale) {
  // Turns y down into y up: in a parent 200 high, a child 50 high at corner y 10 has its lower
  // edge at 140. The pivot's share is added next, as the local position is that of the pivot.
  const vec2 low{corner.x, parent.size.y - corner.y - child.size.y * scale.y};
  const vec2 place = parent.Low() + low + child.pivot * child.size * scale;
  child.object->SetLocalPosition(vec3(place, child.object->LocalPosition().z));
}

float WidthOfWords(const Rect& item) {  // below 0: it is no text
  const Text* text = item.object->Get<Text>();
  return text ? std::ceil(text->PreferredWidth()) : -1;
}

int Depth(const SceneObject* object) {
  int depth = 0;
  while ((object = object->Parent())) depth++;
  return depth;
}

std::vector<Ref<Layout>>& Active() {
  static auto* active = new std::vector<Ref<Layout>>;
  return *active;
}

void Turn() { Layout::ArrangeAll(); }
[[maybe_unused]] const bool hasTurn = World::AtPhase(Phase::Layouts, Turn);

}  // namespace

void Layout::Enabled() {
  std::erase_if(Active(), [&](const Ref<Layout>& one) { return !one || one == this; });
  Active().push_back(this);
  Measure();
  Settle();
}

void Layout::Disabled() {
  std::erase_if(Active(), [&](const Ref<Layout>& one) { return !one || one == this; });
}

void Layout::Settle() {
  Arrange();
  // Cleared after Arrange, so that the moves and sizes it gives the children do not count as new
  // changes.
  object->childrenChanged = false;
  settledPadding_ = padding;
  settledSpacing_ = spacing;
}

bool Layout::HasChanged() {
  // Goes first, so that a text whose words grew has its new width before the flag is read.
  Measure();
  return object->childrenChanged || padding != settledPadding_ || spacing != settledSpacing_;
}

void Layout::ArrangeAll() {
  if (std::ranges::none_of(Active(), [](const auto& one) { return one && one->HasChanged(); }))
    return;
  // One that fits its content changes what the one around it has to arrange.
  std::vector<std::pair<int, Layout*>> order;
  // The depth is negated so that an ascending sort puts the deepest first: 1, 3, 2 become -3, -2,
  // -1.
  for (const Ref<Layout>& layout : Active())
    if (layout) order.emplace_back(-Depth(layout->object), layout);
  std::stable_sort(order.begin(), order.end(), [](auto& a, auto& b) { return a.first < b.first; });
  // Asked again at its turn, because an inner layout settled earlier in this loop may just have
  // resized a child of this one.
  for (auto& [depth, layout] : order)
    if (layout->HasChanged()) layout->Settle();
}

Rect* Layout::Item(int child) const {
  const SceneObject& one = *object->Child(child);
  return one.IsOn() ? one.Get<Rect>() : nullptr;
}

std::vector<Rect*> Layout::Items() const {
  std::vector<Rect*> items;
  for (int i = 0; i < object->ChildCount(); i++)
    if (Rect* item = Item(i)) items.push_back(item);
  return items;
}

vec2 Layout::Begin(vec2 content) {
  Rect& rect = RectOf(*object);
  const vec2 edges{padding.x + padding.z, padding.y + padding.w};
  if (fits)
    rect.SetSize(glm::max(vec2(FitsX() ? content.x + edges.x : rect.size.x,
                               FitsY() ? content.y + edges.y : rect.size.y),
                          vec2(0)));
  // Spare room is shared out by align: 300 wide with edges of 10 and content of 100 leaves 180, so
  // 0.5 starts at 10 + 90 = 100.
  return vec2(padding.x, padding.y) + (rect.size - edges - content) * align;
}

void VerticalLayout::Arrange() {
  const Rect& rect = RectOf(*object);
  const std::vector<Rect*> items = Items();
  // Without items, size() - 1 would wrap around to a huge number.
  float height = items.empty() ? 0 : spacing.y * float(items.size() - 1);
  for (const Rect* item : items) height += item->size.y * item->object->Scale().y;
  // Begin may change the height of rect, from which Put counts, so it comes before the first Put.
  float y = Begin({0, height}).y;
  const float room = rect.size.x - padding.x - padding.z;
  for (Rect* item : items) {
    const vec2 size = item->size * vec2(item->object->Scale());
    Put(*item, rect, {padding.x + (room - size.x) * align.x, y}, vec2(item->object->Scale()));
    y += size.y + spacing.y;
  }
}

void HorizontalLayout::Arrange() {
  const Rect& rect = RectOf(*object);
  const std::vector<Rect*> items = Items();
  float width = items.empty() ? 0 : spacing.x * float(items.size() - 1);
  for (const Rect* item : items) width += item->size.x * item->object->Scale().x;
  float x = Begin({width, 0}).x;
  const float room = rect.size.y - padding.y - padding.w;
  for (Rect* item : items) {
    const vec2 size = item->size * vec2(item->object->Scale());
    Put(*item, rect, {x, padding.y + (room - size.y) * align.y}, vec2(item->object->Scale()));
    x += size.x + spacing.x;
  }
}

void HorizontalLayout::Measure() {
  if (!words) return;
  // One spacing is taken off ahead, as the loop adds one for each item: two of 50 with spacing 10
  // make -10 + 60 + 60 = 110.
  float all = padding.x + padding.z - spacing.x;
  const Rect* widest = nullptr;
  float widestWords = 0;
  for (int i = 0; i < object->ChildCount(); i++) {
    const Rect* item = Item(i);
    if (!item) continue;
    const float width = WidthOfWords(*item);
    if (width > widestWords) widest = item, widestWords = width;
    all += (width < 0 ? item->Width() : width) + spacing.x;
  }
  const float tooMuch = most > 0 ? std::max(all - most, 0.f) : 0;
  for (int i = 0; i < object->ChildCount(); i++) {
    Rect* item = Item(i);
    const float width = item ? WidthOfWords(*item) : -1;
    // The widest text alone gives way, but not below 1: at most 300, texts of 200 and 150 without
    // gaps become 150 and 150.
    if (width >= 0) item->SetWidth(item == widest ? std::max(width - tooMuch, 1.f) : width);
  }
}

void GridLayout::Enabled() {
  // Set before the base arranges, which already asks how long the grid has been shown.
  shown_ = Time::unscaledNow;
  Layout::Enabled();
}

std::vector<Rect*> GridLayout::InTheirCells() {
  std::vector<Rect*> items = Items();
  if (!steady) return items;
  if (Time::unscaledNow < shown_ + kFillsUp) cells_.clear();
  // Those that left become gaps; erasing them would shift the cells behind.
  for (Ref<SceneObject>& taken : cells_)
    if (!taken || !taken->IsOn() || taken->Parent() != object) taken = nullptr;
  for (const Rect* item : items) {
    const auto cellOf = [&](const SceneObject* owner) {
      return std::ranges::find_if(cells_, [=](const auto& cell) { return cell.get() == owner; });
    };
    if (cellOf(item->object) != cells_.end()) continue;
    // A newcomer takes the first gap, and only without one a new cell at the end: after A, gap, C
    // a new D stands between them.
    if (const auto free = cellOf(nullptr); free != cells_.end())
      *free = item->object;
    else
      cells_.emplace_back(item->object);
  }
  items.clear();
  for (const Ref<SceneObject>& taken : cells_)
    items.push_back(taken ? taken->Get<Rect>() : nullptr);
  return items;
}

void GridLayout::Arrange() {
  const Rect& rect = RectOf(*object);
  const std::vector<Rect*> items = InTheirCells();
  const float room = rect.size.x - padding.x - padding.z;
  // n cells have n - 1 gaps, so one spacing is added to the room: 320 with cells of 100 and
  // spacing 10 gives 330 / 110 = 3. The 0.01 keeps rounding from losing a column that just fits.
  int across =
      columns > 0 ? columns : std::max(1, int((room + spacing.x + 0.01f) / (cell.x + spacing.x)));
  if (columns <= 0) across = std::min(across, std::max(1, int(items.size())));
  const int rows = (int(items.size()) + across - 1) / across;
  // The spacing after the last cell is taken off; with no rows there is none in y, and the height
  // stays 0.
  const vec2 start =
      Begin(vec2(across, rows) * (cell + spacing) - (rows ? spacing : vec2(spacing.x, 0)));
  for (size_t i = 0; i < items.size(); i++) {
    if (!items[i]) continue;
    items[i]->SetSize(cell);
    vec2 place(int(i) % across, int(i) / across);
    // The empty places times align.x, counted in cells: 5 items in 3 columns leave 1, so 0.5 moves
    // the last row by half a cell.
    if (alignsLastRow && int(i) / across == rows - 1)
      place.x += align.x * float(rows * across - int(items.size()));
    Put(*items[i], rect, start + place * (cell + spacing),
        vec2(1));  // a cell that just grows too
  }
}
