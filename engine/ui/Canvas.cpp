#include "engine/ui/Canvas.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/object/Register.h"
#include "engine/object/World.h"
#include "engine/render/Gpu.h"
#include "engine/render/Visual.h"
#include "engine/render/WorldPicture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Sprite.h"

REGISTER(Canvas, Component)
REGISTER(CanvasGroup, Component)
REGISTER(Mask, Component)

namespace {

constexpr vec2 kAuthored{720, 1280};
vec2 screen = kAuthored;

// Where an object's rectangle lies on the canvas.
Place PlaceOf(const SceneObject& object, const Rect& rect) {
  const mat4& matrix = object.Matrix();
  const vec2 right(matrix[0]), up(matrix[1]);
  const vec2 corner{rect.Low().x, rect.Low().y + rect.size.y};
  return {right, -up, vec2(matrix[3]) + right * corner.x + up * corner.y};
}

// Draws a branch from below to above.
class Drawing {
 public:
  Drawing(Painter& painter, glm::ivec2 pixels) : painter_(painter), pixels_(pixels) {}

  void Branch(SceneObject& object, Graphic::Context context, vec2 shift, bool isParentNew) {
    Rect* rect = object.Get<Rect>();
    if (!rect && !object.IsOn()) return;
    if (rect) {
      context.alpha *= rect->presence.Opacity(object, isParentNew);
      isParentNew = rect->presence.IsNew();
    }
    if (const auto group = object.Get<CanvasGroup>(); group && group->IsEnabled())
      context.alpha *= group->alpha;
    if (context.alpha <= 0) return;
    const bool outermost = !inFigures_ && object.Get<Visual>();
    if (outermost) Figures(object, context.alpha);
    const vec4 window = window_;
    const Mask* mask = nullptr;
    if (rect) {
      Place place = PlaceOf(object, *rect);
      place.origin += shift;
      const auto button = object.Get<Button>();
      if (button) context.sink = button->Sink() * (rect->size.y < 76 ? 5 : 7);
      for (Component* component : object.Components())
        if (auto* graphic = component->IsEnabled() ? dynamic_cast<Graphic*>(component) : nullptr) {
          Own(*graphic, place, *rect, context, button && !button->interactable && button->greys);
        }
      if (context.sink != 0) shift += place.down * context.sink, context.sink = 0;
      mask = object.Get<Mask>();
      if (mask && mask->IsEnabled()) {
        const vec4 more = mask->beyond;
        const Place wider = place.Moved({-more.x, -more.y});
        const vec2 size = rect->size + vec2(more.x + more.z, more.y + more.w);
        painter_.PushClip(wider, size, mask->radius);
        const vec2 a = wider.At({0, 0}), b = wider.At(size);
        window_ = vec4(glm::max(vec2(window_), glm::min(a, b)),
                       glm::min(vec2(window_.z, window_.w), glm::max(a, b)));
      } else {
        mask = nullptr;
      }
    }
    const bool isList =
        object.ChildCount() > kShortList && (object.Get<Layout>() || object.Get<LongList>());
    for (int i = 0; i < object.ChildCount(); i++)
      if (!isList || !IsScrolledAway(*object.Child(i)))
        Branch(*object.Child(i), context, shift, isParentNew);
    if (mask) painter_.PopClip();
    window_ = window;
    if (outermost) inFigures_ = false;
  }

 private:
  static constexpr int kShortList = 8;     // rows
  static constexpr float kOverhang = 150;  // units that a hat or a badge may look out of its row

  bool IsScrolledAway(const SceneObject& row) const {
    const Rect* rect = row.Get<Rect>();
    if (!rect) return false;
    const float middle = rect->Middle().y,
                reach = rect->size.y * row.WorldScale().y / 2 + kOverhang;
    return middle + reach < window_.y || middle - reach > window_.w;
  }
  void Own(Graphic& graphic, const Place& place, Rect& rect, Graphic::Context& context, bool off) {
    auto* image = dynamic_cast<Image*>(&graphic);
    const Sprite* painted = image ? image->sprite : nullptr;
    if (painted && off) image->sprite = painted->WhenOff();
    Graphic::Context covers = context;
    float part = 1;
    if (const Sprite* former = image ? rect.presence.Former(image->sprite, part) : nullptr) {
      const Sprite* now = std::exchange(image->sprite, former);
      image->Draw(painter_, place, rect.size, context);
      image->sprite = now;
      covers.alpha *= part;
    }
    graphic.Draw(painter_, place, rect.size, covers);
    if (image && image->sprite && image->sprite->letters)
      context.surface = image->sprite->letters.get();
    if (painted) image->sprite = painted;
  }
  void Figures(const SceneObject& object, float alpha) {
    painter_.End();
    DrawOnCanvas(object, screen, pixels_, {window_, alpha});
    painter_.Begin(pixels_, screen);
    inFigures_ = true;
  }

  Painter& painter_;
  glm::ivec2 pixels_;
  vec4 window_{vec2(0), screen};  // left, bottom, right, top of what the masks leave open
  bool inFigures_ = false;        // what stands below a figure was drawn with it
};

}  // namespace

void Canvas::Loaded() {
  RectOf(*object).size = kAuthored;
  object->SetLocalPosition(vec3(kAuthored * 0.5f, 0));
}

void Canvas::Created() {
  Rect& rect = RectOf(*object);
  if (rect.size == vec2(100)) rect.size = kAuthored;  // made by code
  rect.SetSize(screen);
  object->SetLocalPosition(vec3(screen * rect.pivot, 0));
}

namespace ui {

vec2 ScreenSize() { return screen; }
bool IsTall() { return screen.y >= 2 * screen.x; }
vec2 SizeFor(vec2 pixels) { return pixels.y >= 2 * pixels.x ? vec2(720, 1560) : kAuthored; }
void SetScreenSize(vec2 pixels) {
  isOutgrown = false;
  const vec2 size = SizeFor(pixels);
  if (std::exchange(screen, size) == size) return;
  for (Canvas* canvas : World::All<Canvas>(true)) canvas->Created();
}

void Draw(glm::ivec2 pixels, int first, int last) {
  Presence::BeginFrame();
  Sprite::MakeRoom();
  Layout::ArrangeAll();
  std::vector<Canvas*> canvases = World::All<Canvas>();
  std::erase_if(canvases, [&](Canvas* canvas) {
    const SceneObject* parent = canvas->object->Parent();
    return !canvas->IsEnabled() || canvas->order < first || canvas->order > last ||
           (parent && parent->Above<Canvas>());
  });
  std::stable_sort(canvases.begin(), canvases.end(),
                   [](Canvas* a, Canvas* b) { return a->order < b->order; });
  auto& painter = gpu::Own<Painter>();
  painter.Begin(pixels, screen);
  for (Canvas* canvas : canvases)
    Drawing(painter, pixels).Branch(*canvas->object, {}, vec2(0), true);
  painter.End();
}

}  // namespace ui
