/*
 * Translates a profile and a spotlight into changes of a LightSet; no pixel is touched here. Read
 * fills a profile from materials.xml, its Apply changes the light by whatever is overridden, and
 * the component's Apply lays the spotlight over that.
 */
#include "engine/render/PostProcess.h"

#include <algorithm>

#include "engine/content/Reading.h"
#include "engine/content/Recipe.h"
#include "engine/object/Register.h"
#include "engine/platform/Files.h"
#include "engine/platform/ParseNumber.h"
#include "engine/render/Camera.h"

REGISTER(PostProcess, Component)

namespace {
constexpr float kSpreads = 10;  // at full smoothness little more than the middle is left
}

void PostProcessProfile::Apply(LightSet& light) const {
  if (vignette) {
    // Without overrides the light's own strength stays. A smoothness of .5 multiplies it by 6: .35
    // becomes 2.1.
    light.vignette =
        vignette->intensity.Or(light.vignette) * (1 + kSpreads * vignette->smoothness.Or(0));
    const Color c = vignette->color.Or({0, 0, 0, 1});
    light.vignetteColor = {c.r, c.g, c.b};
  }
  if (grading) {
    // Percent become a factor: -100 gives 0, 50 gives 1.5.
    light.saturation *= 1 + grading->saturation.Or(0) / 100;
    light.exposure *= 1 + grading->brightness.Or(0) / 100;
    const Color f = grading->filter.Or({});
    light.sun *= vec3(f.r, f.g, f.b);
    light.sky *= vec3(f.r, f.g, f.b);
  }
}

void PostProcess::Apply(LightSet& light) const {
  constexpr float kNarrow = 5, kDark = .6f;
  // First, since the spotlight blends from the values that the profile leaves. `profile` must be
  // set by now.
  profile->Apply(light);
  const Camera* camera = spotlight > 0 ? Get<Camera>() : nullptr;
  if (!camera) return;
  // The larger of the two, so that a profile with a stronger vignette is not weakened.
  light.vignette = Lerp(light.vignette, std::max(light.vignette, kNarrow), spotlight);
  light.darkest = Lerp(light.darkest, kDark, spotlight);
  // Viewport places run from 0 to 1; less .5 they count from the middle. The factor lets the
  // bright place slide out of the middle as the spotlight grows.
  light.brightest = (vec2(camera->WorldToViewport(lit)) - .5f) * spotlight;
}

// content/materials.xml: <profile path="..." vignette=".5" color="#201030"/>
std::unique_ptr<PostProcessProfile> PostProcessProfile::Read(const std::string& path) {
  const pugi::xml_node root = recipe::ReadRoot(ContentPath("materials.xml"));
  for (const pugi::xml_node node : root.children("profile")) {
    // The first profile with this path counts; without one the result is null.
    if (node.attribute("path").value() != path) continue;
    const recipe::Reading here(node, {"path vignette color saturation brightness"});
    auto profile = std::make_unique<PostProcessProfile>();
    // Attributes that are missing override nothing, so the light set keeps its say there.
    if (const auto v = node.attribute("vignette"))
      profile->vignette->intensity.Override(LeadingNumber<float>(v.value()));
    if (const auto c = node.attribute("color"))
      profile->vignette->color.Override(recipe::ColorOf(c.value()));
    if (const auto s = node.attribute("saturation"))
      profile->grading->saturation.Override(LeadingNumber<float>(s.value()));
    if (const auto b = node.attribute("brightness"))
      profile->grading->brightness.Override(LeadingNumber<float>(b.value()));
    return profile;
  }
  return nullptr;
}
