/*
 * Reads world/palette.xml once, at the first lookup, into two maps by name, and answers all later
 * lookups from them. A paint that has no entry may still be given as hexadecimal digits; a name
 * that fits nothing is complained about and then answered with a default. The lights also work out
 * what a floor colour becomes on the screen.
 */
#include "engine/render/Palette.h"

#include <functional>
#include <map>
#include <string>

#include "engine/content/Reading.h"
#include "engine/content/Recipe.h"
#include "engine/platform/Files.h"
#include "engine/platform/ParseNumber.h"

namespace {

struct Palette {
  std::map<std::string, Paint, std::less<>> paints;
  std::map<std::string, LightSet, std::less<>> lights;

  Palette() {
    const pugi::xml_node root = recipe::ReadRoot(ContentPath("world/palette.xml"));
    const recipe::Reading file(root, {.elements = "color light"});
    // Entries are assigned, so of two nodes with the same name the later one counts.
    for (const pugi::xml_node node : root.children("color")) {
      const recipe::Reading here(node, {"name rgb look"});
      const std::string name = node.attribute("name").value();
      paints[name] = {recipe::ColorFromHex(node.attribute("rgb").value()),
                      LeadingNumber<float>(node.attribute("look").value()), name == "dye"};
    }
    for (const pugi::xml_node node : root.children("light"))
      lights[node.attribute("name").value()] = Light(node);
  }

  static LightSet Light(const pugi::xml_node& node) {
    const recipe::Reading here(node,
                               {"name from sun sky earth fog range exposure saturation vignette"});
    LightSet light;
    const recipe::Parameters none;
    light.towardsSun = recipe::Vector(node, "from", none, light.towardsSun);
    light.sun = recipe::Vector(node, "sun", none, light.sun);
    light.sky = recipe::Vector(node, "sky", none, light.sky);
    light.earth = recipe::Vector(node, "earth", none, light.earth);
    light.fog = recipe::Vector(node, "fog", none, light.fog);
    // The two fog depths travel as one vector; its z is a filler and is dropped.
    const glm::vec3 range = recipe::Vector(node, "range", none, {light.fogStart, light.fogEnd, 0});
    light.fogStart = range.x;
    light.fogEnd = range.y;
    light.exposure = recipe::Number(node, "exposure", none, light.exposure);
    light.saturation = recipe::Number(node, "saturation", none, light.saturation);
    light.vignette = recipe::Number(node, "vignette", none, light.vignette);
    return light;
  }

  static const Palette& Get() {
    // Built at the first call and never again: a change to the file afterwards is not seen.
    static const Palette palette;
    return palette;
  }
};

}  // namespace

Paint Paint::Named(std::string_view name) {
  const auto& paints = Palette::Get().paints;
  if (const auto found = paints.find(name); found != paints.end()) return found->second;
  // Capital digits do not pass: "fbf7ee" is a colour, "FBF7EE" is complained about.
  if (name.size() == 6 && name.find_first_not_of("0123456789abcdef") == std::string_view::npos)
    return {recipe::ColorFromHex(name)};
  recipe::Complain(
      "the palette has no colour '{}': expected a name in palette.xml or six digits such as fbf7ee",
      name);
  return {};
}

const LightSet& LightSet::Named(std::string_view name) {
  const auto& lights = Palette::Get().lights;
  if (const auto found = lights.find(name); found != lights.end()) return found->second;
  recipe::Complain("the palette has no light '{}'", name);
  // Static because a reference to it is handed out.
  static const LightSet plain;
  return plain;
}

glm::vec3 LightSet::Floor(glm::vec3 rgb) const {
  // Squaring takes the screen colour roughly to linear light. A level floor faces straight up, so
  // its share of the sun is the y of the unit direction.
  glm::vec3 lit = rgb * rgb * (sky + sun * glm::normalize(towardsSun).y);
  lit = glm::mix(glm::vec3(glm::dot(lit, glm::vec3(.3f, .59f, .11f))), lit, saturation) * exposure;
  // The curve presses bright light together: 1 becomes 1.12 / 1.55 = .72, and .85 after the root.
  // A saturation above 1 can push a channel below zero, which the root could not take.
  return glm::sqrt(glm::max(lit * (1.f + lit * .12f) / (1.f + lit * .55f), 0.f));
}
