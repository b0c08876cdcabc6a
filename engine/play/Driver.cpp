#include "engine/play/Driver.h"

#include <cmath>
#include <memory>

#include "engine/platform/AtQuit.h"
#include "engine/platform/Controls.h"
#include "engine/platform/Log.h"
#include "engine/render/Gpu.h"
#include "engine/render/WorldPicture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"

AT_QUIT(drive::Stick(0, 0))

namespace drive {

namespace {
SceneObject* FindAnywhere(const std::vector<SceneObject*>& among, std::string_view name,
                          std::string_view rest) {
  for (SceneObject* object : among) {
    if (object->name == name)
      if (SceneObject* found = object->Child(rest)) return found;
    if (SceneObject* found = FindAnywhere(object->Children(), name, rest)) return found;
  }
  return nullptr;
}

constexpr float kAlmostNone = .01f;
constexpr float kLongestLook = 2;  // seconds
void Step() { stutter ? World::Step(stutter()) : World::Step(); }
float LastStep() { return Time::unscaledDelta / Time::kFrame; }  // shorter while the game runs fast
}  // namespace

void Load(const std::string& scene) {
  World::LoadScene(scene);
  Step();
  Step();
}

void Frames(int count) {
  while (count-- > 0) Step();
}

void Seconds(float seconds) {
  for (float left = std::ceil(seconds / Time::kFrame); left > kAlmostNone; left -= LastStep())
    Step();
}

bool Until(const std::function<bool()>& done, float atMostSeconds) {
  for (float left = std::floor(atMostSeconds / Time::kFrame) + 1; left > kAlmostNone;
       left -= LastStep()) {
    if (done()) return true;
    Step();
  }
  return false;
}

SceneObject* At(std::string_view path) {
  if (SceneObject* visible = World::Find(path)) return visible;
  const size_t slash = path.find('/');
  return FindAnywhere(World::Roots(), path.substr(0, slash),
                      slash == path.npos ? "" : path.substr(slash + 1));
}

bool IsShown(std::string_view path) {
  SceneObject* object = World::Find(path);
  if (!object) return false;
  for (SceneObject* above = object; above; above = above->Parent())
    if (const CanvasGroup* group = above->Get<CanvasGroup>(); group && group->alpha <= 0.01f)
      return false;
  return true;
}

std::string TextAt(std::string_view path) {
  SceneObject* object = At(path);
  const Text* text = object ? object->Below<Text>(true) : nullptr;
  return text ? text->Shown() : "";
}

bool Tap(SceneObject* object) {
  const Ref<SceneObject> target = object;
  Until([&] { return !target || !ui::IsNews(*target); }, kLongestLook);
  return target && ui::Tap(*target);
}

bool Tap(std::string_view path) {
  SceneObject* object = At(path);
  if (!object) Warn("driver", "there is no '{}' to tap", path);
  return Tap(object);
}

void Drag(vec2 from, vec2 to, int frames, int rests) {
  ui::Press(from);
  Step();
  for (int i = 1; i <= frames; i++) {
    ui::MoveTo(from + (to - from) * (static_cast<float>(i) / static_cast<float>(frames)));
    Step();
  }
  Frames(rests);
  ui::Release();
  Step();
}

void ScrollTo(SceneObject& object) {
  constexpr float kRim = 100, kLongest = 300;
  constexpr int kRests = 10;
  const ScrollView* view = object.Above<ScrollView>();
  if (!view) return;
  const Ref<SceneObject> target = &object;  // its scene may end meanwhile
  const Rect& window = RectOf(view->viewport ? *view->viewport : *view->object);
  const vec2 axes(view->horizontal, view->vertical), reach = window.size / 2.f - kRim;
  vec2 last(0);
  for (int drags = 0; target && drags < 20; drags++) {
    const vec2 way = (window.Middle() - RectOf(object).Middle()) * axes;
    if (way == last || glm::all(glm::lessThan(glm::abs(way), reach))) return;  // or at its end
    last = way;
    Drag(window.Middle(), window.Middle() + glm::clamp(way, -kLongest, kLongest), 6, kRests);
    Until([&] { return !target || !view->IsBeyond(); }, 1);
  }
}

void Stick(float x, float y) { ui::Take({{InputEvent::Stick, x, y}}, ui::ScreenSize()); }

void PressBack() {
  ui::Take({{InputEvent::KeyDown, 0, 0, 0, Key::Escape}, {InputEvent::KeyUp, 0, 0, 0, Key::Escape}},
           ui::ScreenSize());
}

Pixels Screenshot(glm::ivec2 pixels, int samples) {
  struct Taken {
    std::unique_ptr<gpu::Canvas> canvas;
  };
  auto& canvas = gpu::Own<Taken>().canvas;
  if (!canvas || canvas->Width() != pixels.x || canvas->Height() != pixels.y ||
      canvas->Samples() != samples)
    canvas = std::make_unique<gpu::Canvas>(pixels.x, pixels.y, samples);
  canvas->Bind();
  DrawFrame(pixels);
  return canvas->Read();
}

}  // namespace drive
