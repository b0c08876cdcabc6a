#include "engine/render/Visual.h"

#include <vector>

#include "engine/object/Register.h"
#include "engine/ui/Canvas.h"

REGISTER(Visual, Component)

namespace {
std::vector<Visual*> visuals;
}

const std::vector<Visual*>& Visual::All() { return visuals; }

void Visual::Enabled() { visuals.push_back(this); }

// The others keep their order: marks on the ground lie over each other.
void Visual::Disabled() { std::erase(visuals, this); }

bool Visual::IsOnCanvas() const { return object->Above<Canvas>() != nullptr; }

Material& Visual::OwnMaterial() {
  if (!own_) own_ = look ? std::make_unique<Material>(*look) : std::make_unique<Material>();
  return *own_;
}

Material& Visual::SharedMaterial() {
  // Assets are handed out as constant so that nobody changes them unawares; here it is the purpose.
  return look && !own_ ? const_cast<Material&>(*look) : OwnMaterial();
}

void Visual::SetMaterial(const Material* material) {
  own_ = material ? std::make_unique<Material>(*material) : nullptr;
}

vec4 Visual::Value(std::string_view name, vec4 otherwise) const {
  if (values_.Has(name)) return values_.Vector(name);
  const Material* shown = Shown();
  return shown ? shown->Vector(name, otherwise) : otherwise;
}

float Visual::Value(std::string_view name, float otherwise) const {
  return Value(name, vec4(otherwise, 0, 0, 0)).x;
}

FigureLook LookOf(const Visual& visual) {
  FigureLook result;
  if (!visual.Shown() && !visual.HasValues()) return result;
  const vec4 color = visual.Value("_MainColor", vec4(1)),
             light = visual.Value("_LightCol", vec4(1));
  result.color = vec3(color) * vec3(light);
  result.alpha = color.a;
  result.saturation = visual.Value("_Saturation", 1.f);
  result.brightness = visual.Value("_Brightness", 1.f);
  result.contrast = visual.Value("_Contrast", 1.f);
  result.snow = visual.Value("_Snow", 0.f);
  // Good news is white, bad news red: in a crowd the colour tells who was hit.
  result.flash = visual.Value("_HitBoss", 0.f) * .55f - visual.Value("_HitRole", 0.f) * .06f;
  // What is not open yet is unpainted plastic; what is only planned is a pale sketch. `_Transition`
  // leads from there to the painted toy.
  const float there = 1 - visual.Value("_Transition", 0.f);
  const auto wash = [&](float much, vec4 paint, float brighter,
                        float flat) {  // alpha: how much of the paint
    much *= paint.a;
    const vec3 tint(paint);
    if (much <= 0) return;
    result.saturation = glm::mix(result.saturation, 0.f, much);
    result.brightness *= glm::mix(1.f, brighter, much);
    result.contrast *= glm::mix(1.f, flat, much);
    result.color *= glm::mix(vec3(1), tint, much);
  };
  const vec4 plastic = visual.Value("_GrayColor", vec4(.8f, .94f, .95f, 1));
  result.bare = visual.Value("_Gray", 0.f) * there * plastic.a;
  result.bareColor = vec3(plastic);
  wash(visual.Value("_Sketch", 0.f) * there, visual.Value("_SketchColor", vec4(1, .97f, .88f, 1)),
       1.25f, .75f);
  return result;
}
