#include "engine/render/Effect.h"

#include <algorithm>
#include <map>
#include <pugixml.hpp>
#include <utility>

#include "engine/platform/Log.h"

namespace {

using glm::vec2, glm::vec3;
const recipe::Parameters kNone;

vec2 Between(const pugi::xml_node& node, const char* name, float otherwise) {
  const auto v = kNone.Numbers(node.attribute(name).value());
  return v.empty() ? vec2(otherwise) : vec2(v.front(), v.back());
}

Quad::Kind MarkNamed(const std::string& name, const std::string& effect) {
  static const std::map<std::string, Quad::Kind> marks = {{"soft", Quad::Kind::Soft},
                                                          {"ring", Quad::Kind::Ring},
                                                          {"scorch", Quad::Kind::Scorch},
                                                          {"spark", Quad::Kind::Spark},
                                                          {"streak", Quad::Kind::Streak}};
  const auto found = marks.find(name);
  if (found != marks.end()) return found->second;
  Warn("effects", "{}: no mark '{}'", effect, name);
  return Quad::Kind::Soft;
}

Emitter ReadEmitter(const pugi::xml_node& node, const std::string& effect) {
  Emitter e;
  std::vector<std::string> colors = recipe::Words(node.attribute("color").as_string("hot"));
  for (const std::string& toy : recipe::Words(node.attribute("toy").value()))
    for (const std::string& color : colors) e.toys.push_back(&Model::Get(toy, {{"color", color}}));
  for (const std::string& color : colors) e.colors.push_back(Paint::Named(color).rgb);
  if (e.toys.empty()) e.mark = MarkNamed(node.attribute("mark").value(), effect);
  e.lies = node.attribute("lies").as_bool();
  e.glow = node.attribute("glow").as_float(e.glow);
  e.alpha = node.attribute("alpha").as_float(e.alpha);
  e.value = node.attribute("value").as_float(e.value);
  e.rate = node.attribute("rate").as_float();
  e.count = node.attribute("count").as_int(e.rate > 0 ? 0 : 1);
  e.delay = node.attribute("delay").as_float();
  e.at = recipe::Vector(node, "at", kNone, e.at);
  e.spread = recipe::Vector(node, "spread", kNone, e.spread);
  e.around = node.attribute("around").as_float();
  e.direction = recipe::Vector(node, "direction", kNone, e.direction);
  e.cone = node.attribute("cone").as_float(e.cone);
  e.speed = Between(node, "speed", 0);
  e.life = Between(node, "life", 1);
  e.size = Between(node, "size", 1);
  e.spin = Between(node, "spin", 0);
  e.up = node.attribute("up").as_float();
  e.gravity = node.attribute("gravity").as_float();
  e.drag = node.attribute("drag").as_float();
  e.rests = node.attribute("rests").as_bool();
  e.follows = node.attribute("follows").as_bool();
  e.turned = node.attribute("turned").as_bool(!e.toys.empty());
  e.grow = ReadKeys(node.attribute("grow").as_string("0 1; 70 1; 100 0"));
  e.fade = ReadKeys(node.attribute("fade").as_string("0 1; 100 0 in"));
  return e;
}

const std::map<std::string, Effect>& Effects() {
  static const std::map<std::string, Effect> effects = [] {
    std::map<std::string, Effect> read;
    recipe::ReadFolder(SOURCE_FOLDER "/content/effects", [&](pugi::xml_node node) {
      Effect effect;
      effect.name = node.attribute("name").value();
      effect.loop = node.attribute("loop").as_bool();
      float longest = 0;
      for (const pugi::xml_node emit : node.children("emit")) {
        effect.emitters.push_back(ReadEmitter(emit, effect.name));
        const Emitter& e = effect.emitters.back();
        longest = std::max(longest, e.delay + e.life.y);
      }
      effect.length = node.attribute("length").as_float(longest);
      read[effect.name] = std::move(effect);
    });
    return read;
  }();
  return effects;
}

}  // namespace

const Effect* Effect::Find(const std::string& name) {
  const auto found = Effects().find(name);
  if (found != Effects().end()) return &found->second;
  static std::map<std::string, bool> told;
  if (!std::exchange(told[name], true)) Warn("effects", "no effect '{}'", name);
  return nullptr;
}

std::vector<std::string> Effect::Names() {
  std::vector<std::string> names;
  for (const auto& [name, effect] : Effects()) names.push_back(name);
  return names;
}
