/*
 * Reads the effects folder into a map from name to Effect, which Find and Names share. The reading
 * happens at the first call of either and its result stays until the program ends, so the pointers
 * that Find hands out remain valid. Each emit node becomes one Emitter, with defaults for what the
 * node leaves out, and the effect gathers its length and core flag from them.
 */
#include "engine/render/Effect.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/content/Reading.h"
#include "engine/platform/Files.h"

namespace {

using glm::vec2, glm::vec3;
using recipe::kNone;

// One number serves as both ends, so 3 gives 3 to 3, while 2 and 5 give 2 to 5. Without any, both
// ends are the default.
vec2 Between(const pugi::xml_node& node, const char* name, float otherwise) {
  const auto v = kNone.Numbers(node.attribute(name).value());
  return v.empty() ? vec2(otherwise) : vec2(v.front(), v.back());
}

Quad::Kind MarkNamed(const std::string& name) {
  static const std::map<std::string, Quad::Kind> marks = {{"soft", Quad::Kind::Soft},
                                                          {"ring", Quad::Kind::Ring},
                                                          {"scorch", Quad::Kind::Scorch},
                                                          {"spark", Quad::Kind::Spark},
                                                          {"streak", Quad::Kind::Streak}};
  const auto found = marks.find(name);
  if (found != marks.end()) return found->second;
  // A wrong name is reported and still gives a usable mark, so the rest of the recipe is read.
  recipe::Complain("'{}' is no mark: expected soft, ring, scorch, spark or streak", name);
  return Quad::Kind::Soft;
}

Emitter ReadEmitter(const pugi::xml_node& node) {
  // The list names the attributes read below; keep the two in step.
  const recipe::Reading here(
      node,
      {"toy mark color lies glow alpha value rate count delay at spread around direction cone "
       "speed life size spin up gravity drag rests follows turned core grow fade"});
  Emitter e;
  std::vector<std::string> colors = recipe::Words(node.attribute("color").as_string("hot"));
  // Every toy comes in every color: two toys and three colors make six models. Only their
  // addresses are kept, so the emitter relies on Model::Get for models that last.
  for (const std::string& toy : recipe::Words(node.attribute("toy").value()))
    for (const std::string& color : colors) e.toys.push_back(&Model::Get(toy, {{"color", color}}));
  for (const std::string& color : colors) e.colors.push_back(Paint::Named(color));
  if (e.toys.empty()) e.mark = MarkNamed(node.attribute("mark").value());
  e.lies = node.attribute("lies").as_bool();
  e.glow = recipe::Number(node, "glow", kNone, e.glow);
  e.alpha = recipe::Number(node, "alpha", kNone, e.alpha);
  e.value = recipe::Number(node, "value", kNone, e.value);
  e.rate = recipe::Number(node, "rate", kNone, 0);
  // With a rate, nothing is added at once unless count says so; without one, a single piece is the
  // default.
  e.count = node.attribute("count").as_int(e.rate > 0 ? 0 : 1);
  e.delay = recipe::Number(node, "delay", kNone, 0);
  e.at = recipe::Vector(node, "at", kNone, e.at);
  e.spread = recipe::Vector(node, "spread", kNone, e.spread);
  e.around = recipe::Number(node, "around", kNone, 0);
  e.direction = recipe::Vector(node, "direction", kNone, e.direction);
  e.cone = recipe::Number(node, "cone", kNone, e.cone);
  e.speed = Between(node, "speed", 0);
  e.life = Between(node, "life", 1);
  e.size = Between(node, "size", 1);
  e.spin = Between(node, "spin", 0);
  e.up = recipe::Number(node, "up", kNone, 0);
  e.gravity = recipe::Number(node, "gravity", kNone, 0);
  e.drag = recipe::Number(node, "drag", kNone, 0);
  e.rests = node.attribute("rests").as_bool();
  e.follows = node.attribute("follows").as_bool();
  // Toys turn by default and marks do not, so this has to come after the toys are read.
  e.turned = node.attribute("turned").as_bool(!e.toys.empty());
  e.core = node.attribute("core").as_bool();
  e.grow = ReadKeys(node.attribute("grow").as_string("0 1; 70 1; 100 0"));
  e.fade = ReadKeys(node.attribute("fade").as_string("0 1; 100 0 in"));
  return e;
}

const std::map<std::string, Effect>& AllEffects() {
  static const std::map<std::string, Effect> effects = [] {
    std::map<std::string, Effect> read;
    recipe::ReadFolder(ContentPath("effects"), [&](pugi::xml_node node) {
      const recipe::Reading here(node, {"name loop length", "emit"});
      Effect effect;
      effect.name = node.attribute("name").value();
      effect.loop = node.attribute("loop").as_bool();
      float longest = 0;
      for (const pugi::xml_node emit : node.children("emit")) {
        effect.emitters.push_back(ReadEmitter(emit));
        const Emitter& e = effect.emitters.back();
        // The upper end of life counts: a delay of 0.5 and a life of 1 to 2 need 2.5. The largest
        // such sum is the effect's length unless the recipe gives its own.
        longest = std::max(longest, e.delay + e.life.y);
        effect.hasCore |= e.core;
      }
      effect.length = recipe::Number(node, "length", kNone, longest);
      // Of two effects with the same name, the one read later replaces the earlier.
      if (read.contains(effect.name)) recipe::Complain("'{}' stands twice", effect.name);
      read[effect.name] = std::move(effect);
    });
    return read;
  }();
  return effects;
}

}  // namespace

// Null for an unknown name, so callers have to check.
const Effect* Effect::Find(const std::string& name) {
  const auto found = AllEffects().find(name);
  if (found != AllEffects().end()) return &found->second;
  static std::map<std::string, bool> told;
  // A name not yet in told starts as false and is set to true here, so an effect asked for again
  // and again is reported once.
  if (!std::exchange(told[name], true)) recipe::Complain("there is no effect '{}'", name);
  return nullptr;
}

std::vector<std::string> Effect::Names() {
  std::vector<std::string> names;
  for (const auto& [name, effect] : AllEffects()) names.push_back(name);
  return names;
}
