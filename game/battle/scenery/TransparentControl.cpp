#include "game/battle/scenery/TransparentControl.h"

#include <algorithm>

#include "engine/physics/Physics.h"
#include "engine/render/PostProcess.h"
#include "engine/render/Visual.h"
#include "game/battle/scenery/GlobalConfig.h"

REGISTER(TransparentControl, Component)

namespace {
constexpr float kBeside = 1.4f;     // one look alone slips between two houses
constexpr float kSeeThrough = .5f;  // what is left of a house
constexpr float kReturn = .2f;      // as fast as it faded
}  // namespace

void TransparentControl::UpdatePostPrecessController() {
  const GlobalConfig* config = GlobalConfig::_instance;
  if (auto post = Get<PostProcess>(); post && config) post->Enable(config->bOpenPerformanceMode);
}

std::vector<Visual*> TransparentControl::Hiding() const {
  std::vector<Visual*> hiding;
  const GlobalConfig* config = GlobalConfig::_instance;
  if (!targetObject || (config && config->bShowBuilding)) return hiding;
  const vec3 from = object->Position(), aim = targetObject->Position() + kUp * height;
  for (const float side : {-kBeside, 0.f, kBeside}) {
    const vec3 way = aim + object->Right() * side - from;
    for (const RayHit& hit : Physics::RayAll(from, glm::normalize(way), glm::length(way),
                                             MaskOf(Layer::TransparentObj, Layer::SceneBounds)))
      if (Visual* visual = hit.object ? hit.object->Below<Visual>() : nullptr)
        hiding.push_back(visual);
  }
  return hiding;
}

void TransparentControl::LateUpdate() {
  const std::vector<Visual*> hiding = Hiding();
  for (Visual* visual : hiding)
    if (std::none_of(faded_.begin(), faded_.end(),
                     [visual](const auto& one) { return one.first == visual; }))
      faded_.emplace_back(visual, 0.f);
  const float step = Time::delta / fadeTime;
  for (auto& [visual, part] : faded_) {
    if (!visual) continue;
    const bool hides = std::find(hiding.begin(), hiding.end(), visual.get()) != hiding.end();
    part = Clamp01(part + (hides ? step : -step * kReturn));
    vec4 color = visual->Value("_MainColor", vec4(1));
    color.a = Lerp(1.f, kSeeThrough, part);
    visual->SetValue("_MainColor", color);
  }
  std::erase_if(faded_, [](const auto& one) { return !one.first || one.second <= 0; });
}
