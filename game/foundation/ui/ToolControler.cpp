#include "game/foundation/ui/ToolControler.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/content/Load.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"

REGISTER(ToolControler, Component)

namespace {
constexpr float pressSeconds = 0.1f;

// Presses only the first child: the plate stays, its picture gives.
class GivingChild : public Touchable {
 public:
  bool Accepts() const override {
    const Button* button = object->Get<Button>();
    return !button || button->interactable;
  }
  void Pressed(const Pointer&) override { Scale(0.8f); }
  void Released(const Pointer&) override { Scale(1); }

 private:
  void Scale(float scale) {
    if (SceneObject* child = object->Child(0)) ScaleTo(child, scale, pressSeconds).Unscaled();
  }
};
REGISTER(GivingChild, Touchable)

template <class T>
T& GetOrAdd(SceneObject& object) {
  T* found = object.Get<T>();
  return found ? *found : *object.Add<T>();
}

void SetPressEffect(SceneObject& object, ButtonDown style, float pressed, float rest) {
  ButtonLight& effect = GetOrAdd<ButtonLight>(object);
  effect._buttonDown = style;
  effect.SetScale(pressed, rest);
}
}  // namespace

std::string ToolControler::UnitConversion(float n, int digits) {
  const std::string whole = fmt::format("{:.0f}", std::round(n) + 0.f);  // no "-0"
  if (n <= 1000) return whole;
  const struct {
    float size;
    const char* sign;
  } units[] = {{1e12f, "T"}, {1e9f, "B"}, {1e6f, "M"}, {1e3f, "K"}};
  const auto* unit = units;
  while (n < unit->size) ++unit;
  const float amount = n / unit->size;
  std::string text = amount < 1e7f ? fmt::format("{:.7g}", amount) : fmt::format("{:.0f}", amount);
  const size_t point = std::min(text.find('.'), text.size());
  text.resize(std::min(text.size(), std::max(point, static_cast<size_t>(digits))));
  if (text.back() == '.') text.pop_back();
  text += unit->sign;
  return text.size() > whole.size() ? whole : text;  // "2022", not "2.022K"
}

std::string DecimalText(float value) {
  return fmt::format("{:.7g}", std::round(value * 100) / 100);
}

std::string ToolControler::TextColor(const std::string& color, const std::string& text,
                                     Text* shownBy) {
  if (shownBy) shownBy->richText = true;
  return "<color=#" + color + ">" + text + "</color>";
}

std::string ToolControler::SecondToTimeStr(int64_t seconds) {
  return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

void ToolControler::AddTriggersListener(SceneObject* object, bool is_Light, bool, bool is_Scale) {
  const ButtonDown style = is_Light && is_Scale ? ButtonDown::ScaleAndLiget
                           : is_Light           ? ButtonDown::Light
                           : is_Scale           ? ButtonDown::Scale
                                                : ButtonDown::None;
  SetPressEffect(*object, style, 1.05f, 1);
}

void ToolControler::AddButtonScaleAndLiget(Button* button, ButtonDown style, float pressed,
                                           float rest) {
  SetPressEffect(*button->object, style, pressed, rest);
}

void ToolControler::AddTriggerListenerDowenButton(Button* button) {
  GetOrAdd<GivingChild>(*button->object);
}

void ToolControler::ButtonDownLight(SceneObject* object) {
  Image* image = object->Get<Image>();
  if (!image) return;
  if (image->HasDefaultMaterial())
    image->SetMaterial(Load<Material>("UI/sharderMesh/Shader Forge_IconClickShader"));
  image->OwnMaterial().SetFloat("_Click", 1);
}

void ToolControler::ButtonUp(SceneObject* object) {
  if (Image* image = object->Get<Image>()) image->OwnMaterial().SetFloat("_Click", 0);
}

void ToolControler::ButtonScale(SceneObject* object) {
  Pulse(object, 1.1f, pressSeconds, pressSeconds);
}

bool ToolControler::IsFullScreen() { return ui::IsTall(); }
void ToolControler::FullScreenMove(SceneObject* object, float height) {
  object->SetLocalPosition(object->LocalPosition() - vec3(0, height, 0));
}

void ToolControler::SetUIWH(SceneObject* object, int type, float w, float h) {
  Rect& rect = RectOf(*object);
  if (type == 1 || type == 3) rect.SetWidth(w);
  if (type == 2 || type == 3) rect.SetHeight(h);
}

void ToolControler::SetTtrSibling(SceneObject* object, int index) {
  if (index >= 0) object->SetPlace(index >= 100 ? INT32_MAX : index);
}

vec3 ToolControler::LocalPositonToLocalPosition(SceneObject* object, SceneObject* target) {
  return object->Parent() ? target->ToLocal(object->Position()) : vec3(0);
}
vec3 ToolControler::PlaceInSight(SceneObject* object) {
  vec3 place = object->Position();
  for (SceneObject* above = object; above; above = above->Parent()) {
    if (!above->Get<Mask>()) continue;
    const Rect& window = RectOf(*above);
    const vec3 inside = above->ToLocal(place);
    const vec2 seen = glm::clamp(vec2(inside), window.Low(), window.Low() + window.size);
    place = above->ToWorld(vec3(seen, inside.z));
  }
  return place;
}
vec3 ToolControler::LocalPositionToLocalPositionTwo(SceneObject* object, SceneObject* target) {
  return object->Parent() ? target->ToLocal(object->Parent()->Position()) : vec3(0);
}

void ToolControler::BesselMove(SceneObject* object, vec2 start, vec2 control, vec2 target,
                               float time, std::function<void()> end) {
  CountTo(object, 1, 0, time, [=](float x) {
    const vec2 place = x * x * start + 2 * x * (1 - x) * control + (1 - x) * (1 - x) * target;
    object->SetLocalPosition(vec3(place, object->LocalPosition().z));
  }).Then(object, std::move(end));
}
