/*
 * Builds a Scenery from a named XML scene. FindRecipe supplies the node, and SceneReader walks it
 * and its nested parts, adding props and closed places to the Scenery and brush strokes to a
 * PaintedGround. Shade is laid under the props once all of them are read, and the strokes become
 * pixels last. Layout stops before the shade, Plan keeps the strokes unpainted, and Load paints
 * them too. BulkOf stands apart and measures the room a model takes up.
 */
#include "engine/render/Scenery.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>
#include <map>
#include <random>
#include <utility>

#include "engine/content/Reading.h"
#include "engine/platform/Files.h"

namespace {

using glm::mat3, glm::mat4, glm::vec2, glm::vec3, glm::vec4;
using recipe::kNone;

// The folder is read at the first call and the map never changes afterwards, so the returned
// pointers stay valid. Of two scenes with one name, the one read later wins.
const pugi::xml_node* FindRecipe(const std::string& name) {
  static const std::map<std::string, pugi::xml_node> recipes = [] {
    std::map<std::string, pugi::xml_node> found;
    recipe::ReadFolder(ContentPath("world/scenes"),
                       [&](pugi::xml_node node) { found[node.attribute("name").value()] = node; });
    return found;
  }();
  const auto found = recipes.find(name);
  if (found != recipes.end()) return &found->second;
  recipe::Complain("there is no place '{}'", name);
  return nullptr;
}

class SceneReader {
 public:
  SceneReader(Scenery& scenery, PaintedGround& ground) : scenery_(scenery), ground_(ground) {}

  // Each scene rolls dice from its own seed, so a part scatters alike wherever it is put and
  // leaves its parent's rolls alone. Within one scene the children share the dice in document
  // order: a new paint or put shifts the scatter of those after it.
  void Read(const pugi::xml_node& scene, vec3 at, float turn) {
    const recipe::Reading whole(scene, {"name light ground field seed", "paint put closed part"});
    Dice dice{std::mt19937(scene.attribute("seed").as_int(1))};
    const mat4 place = glm::translate(mat4(1), at) * Turned({0, turn, 0});
    for (const pugi::xml_node node : scene.children()) {
      const std::string_view kind = node.name();
      if (kind == "paint") Paint(node, dice, place, turn);
      if (kind == "put") Put(node, dice, place, turn);
      if (kind == "closed") Close(node, place, turn);
      if (kind != "part") continue;
      const recipe::Reading here(node, {"scene at turn"});
      const vec3 there(place * vec4(recipe::GroundPoint(node, "at", kNone), 1));
      // Eight levels of parts are read below the first scene, then deeper ones are dropped
      // silently. This ends a scene that contains itself.
      if (const auto* part = FindRecipe(node.attribute("scene").value()); part && depth_ < 8) {
        depth_++;
        Read(*part, there, turn + recipe::Number(node, "turn", kNone, 0));
        depth_--;
      }
    }
  }

 private:
  struct Dice {
    std::mt19937 random;
    // Steps of a ten-thousandth that stop short of b: 0 to 180 gives at most 179.982. A roll is
    // used up even when a equals b.
    float Between(float a, float b) { return a + (b - a) * (random() % 10000) / 10000.f; }
    vec3 Scattered(vec3 reach) {
      // The depth along z comes from reach.y, so a reach of (3, 1, 0) spreads 3 along x and 1
      // along z. Swapping the two rolls would rearrange scattered scenes.
      const float z = Between(-1, 1), x = Between(-1, 1);
      return {x * reach.x, 0, z * reach.y};
    }
    template <class T>
    const T& Pick(const std::vector<T>& from) {
      // The list must not be empty, or the remainder divides by zero.
      return from[random() % from.size()];
    }
  };

  void Paint(const pugi::xml_node& node, Dice& dice, const mat4& place, float turn) {
    const recipe::Reading here(
        node, {"color at size turn soft rough round amount noise spares count step scatter"});
    const auto size = kNone.Numbers(node.attribute("size").value());
    // Strokes keep half extents: sizes 6 and 4 give 3 and 2, one number gives a square, none gives
    // 4 by 4.
    const vec2 half = size.empty() ? vec2(2) : vec2(size[0], size.back()) / 2.f;
    const vec3 scatter = recipe::Vector(node, "scatter", kNone, vec3(0));
    const vec3 at = recipe::GroundPoint(node, "at", kNone);
    const vec3 step = recipe::GroundPoint(node, "step", kNone);
    Stroke stroke{.soft = recipe::Number(node, "soft", kNone, 1),
                  .rough = recipe::Number(node, "rough", kNone, 0),
                  .round = node.attribute("round").as_bool(),
                  .color = Paint::Named(node.attribute("color").value()).rgb,
                  .amount = recipe::Number(node, "amount", kNone, 1),
                  .noise = recipe::Number(node, "noise", kNone, 0)};
    // the rim of a path stays off other paths
    if (const char* spares = node.attribute("spares").value(); *spares)
      stroke.spared = Paint::Named(spares).rgb;
    for (int i = 0; i < node.attribute("count").as_int(1); i++) {
      // Step and scatter are added before the scene's own placement, so a row of copies turns
      // along with its scene.
      const vec3 p(place * vec4(at + step * float(i) + dice.Scattered(scatter), 1));
      const bool scattered = scatter.x != 0;
      stroke.centre = {p.x, p.z};
      stroke.turn =
          recipe::Number(node, "turn", kNone, 0) + turn + (scattered ? dice.Between(0, 180) : 0);
      stroke.half = half * (scattered ? dice.Between(.6f, 1.4f) : 1);
      ground_.Add(stroke);
    }
  }

  // Takes no dice, so adding a closed place leaves the scatter as it was. Unlike a stroke, it
  // keeps the full size.
  void Close(const pugi::xml_node& node, const mat4& place, float turn) {
    const recipe::Reading here(node, {"at size turn"});
    const auto size = kNone.Numbers(node.attribute("size").value());
    if (size.empty()) return recipe::Complain("needs a size");
    const vec3 at(place * vec4(recipe::GroundPoint(node, "at", kNone), 1));
    scenery_.closed.push_back(
        {at, recipe::Number(node, "turn", kNone, 0) + turn, {size[0], size.back()}});
  }

  void Put(const pugi::xml_node& node, Dice& dice, const mat4& place, float turn) {
    const recipe::Reading here(node, {"model at turn size dye sway count step scatter"});
    const auto models = recipe::Words(node.attribute("model").value());
    const auto dyes = recipe::Words(node.attribute("dye").value());
    const auto size = kNone.Numbers(node.attribute("size").value());
    const vec3 scatter = recipe::Vector(node, "scatter", kNone, vec3(0));
    const float sway = recipe::Number(node, "sway", kNone, 0);
    const vec3 at = recipe::GroundPoint(node, "at", kNone);
    const vec3 step = recipe::GroundPoint(node, "step", kNone);
    if (models.empty()) return recipe::Complain("needs a model");
    for (int i = 0; i < node.attribute("count").as_int(1); i++) {
      const vec3 p = at + step * float(i) + dice.Scattered(scatter);
      Prop prop;
      // Two numbers are a range rolled for each copy. One number or none costs no roll, so
      // changing to a range shifts the later rolls.
      prop.size = size.empty() ? 1 : size.size() == 1 ? size[0] : dice.Between(size[0], size[1]);
      prop.model = &Model::Get(dice.Pick(models));
      prop.at = vec3(place * vec4(p, 1));
      // A turn of 90 with a sway of 10 ends between 80 and 100, on top of the scene's turn.
      prop.turn = recipe::Number(node, "turn", kNone, 0) + turn + dice.Between(-sway, sway);
      prop.dye = dyes.empty() ? vec3(1) : recipe::ColorFromHex(dice.Pick(dyes));
      scenery_.props.push_back(prop);
    }
  }

  Scenery& scenery_;
  PaintedGround& ground_;
  int depth_ = 0;
};

// What stands on the ground keeps the sky's light from it: this binds props to the floor.
void ShadeUnder(const Prop& prop, PaintedGround& ground) {
  if (!prop.model->onGround) return;
  Pose rest;
  std::vector<mat4> bones;
  rest.Rest(prop.model->skeleton);
  PlaceBones(prop.model->skeleton, rest, prop.Place(), bones);
  for (const ModelPart& part : prop.model->parts) {
    const mat4 m = bones[part.bone] * part.place;
    // Lowest height of the part, taken from its centre and its own upright axis. A centre at 1.5
    // with a height of 2 gives 0.5 when upright.
    const float low = m[3].y - std::fabs((mat3(m) * vec3(0, part.size.y / 2, 0)).y);
    if (low >= 2.5f || part.paint.look > .9f) continue;
    const vec3 x = mat3(m) * vec3(part.size.x / 2, 0, 0), z = mat3(m) * vec3(0, 0, part.size.z / 2);
    // Shade fades with height: 0.55 at the ground or below it, 0.44 at 0.5, none from 2.5 up.
    const float dark = .55f * std::clamp(1 - low / 2.5f, 0.f, 1.f);
    // The part's half axes are flattened onto the ground and widened by a rim of 0.25. The minus
    // sign follows the sense of turning about y: an x axis pointing to -z means 90 degrees.
    ground.Add({.centre = {m[3].x, m[3].z},
                .half = vec2(glm::length(vec2(x.x, x.z)), glm::length(vec2(z.x, z.z))) + .25f,
                .turn = glm::degrees(std::atan2(-x.z, x.x)),
                .soft = std::min(1.6f, .5f + low + part.size.y),
                .round = part.shape != Shape::Box,
                .dark = dark});
  }
}

}  // namespace

// Size applies first, about the model's own origin, then the turn, then the move, so size never
// shifts the position.
glm::mat4 Prop::Place() const {
  return glm::scale(glm::translate(mat4(1), at) * Turned({0, turn, 0}), vec3(size));
}

// Measures the rest pose in the model's own space, without any prop's size or turn. The result is
// empty for models that bend or do not stand on the ground, and when no part lies between knee and
// hat.
std::optional<Bulk> BulkOf(const Model& model) {
  constexpr float kKnee = .5f,
                  kHat = 2.2f;  // lower things are stepped over, higher ones pass overhead
  if (!model.onGround || model.bends) return {};
  Pose rest;
  std::vector<mat4> bones;
  rest.Rest(model.skeleton);
  PlaceBones(model.skeleton, rest, mat4(1), bones);
  // Bounds start inside out, so the first part sets them, and low above high later means that no
  // part counted.
  vec3 low(1e9f), high(-1e9f);
  float top = 0;
  bool round = true;
  for (const ModelPart& part : model.parts) {
    const mat4 m = bones[part.bone] * part.place;
    const mat3 axes(m);
    // Half extents along the main axes of a turned box: a square of 2 by 2 turned by 45 degrees
    // reaches 1.41 each way.
    const vec3 reach = (glm::abs(axes[0]) * part.size.x + glm::abs(axes[1]) * part.size.y +
                        glm::abs(axes[2]) * part.size.z) /
                       2.f;
    const vec3 centre(m[3]);
    // Height counts before the skip below. A trunk up to 3 under a crown from 3 to 6 is as wide as
    // the trunk but 6 high.
    top = std::max(top, centre.y + reach.y);
    if (centre.y - reach.y > kHat || centre.y + reach.y < kKnee) continue;
    low = glm::min(low, centre - reach);
    high = glm::max(high, centre + reach);
    round = round && part.shape != Shape::Box;
  }
  if (low.x > high.x) return {};
  Bulk bulk{(low + high) / 2.f, high - low};
  // Replaces the measured height span with one from the ground to the top.
  bulk.centre.y = top / 2, bulk.size.y = top;
  bulk.round =
      round && std::max(bulk.size.x, bulk.size.z) < 1.3f * std::min(bulk.size.x, bulk.size.z);
  return bulk;
}

namespace {

// An unknown name gives a default Scenery without strokes, which Load and Pattern check for.
Scenery Read(const std::string& name, bool painted, const std::vector<Prop>& others) {
  Scenery scenery;
  const pugi::xml_node* scene = FindRecipe(name);
  if (!scene) return scenery;
  const recipe::Reading here(*scene);
  scenery.light = scene->attribute("light").value();
  if (const auto field = kNone.Numbers(scene->attribute("field").value()); !field.empty())
    scenery.field = {field[0], field.back()};
  PaintedGround ground(scenery.area, Paint::Named(scene->attribute("ground").value()).rgb);
  SceneReader(scenery, ground).Read(*scene, vec3(0), 0);
  if (!painted) return scenery;
  // The others cast shade but do not join the props. This waits for the whole scene, so shade is
  // added after all its painted strokes.
  for (const std::vector<Prop>* props : {&std::as_const(scenery.props), &others})
    for (const Prop& prop : *props) ShadeUnder(prop, ground);
  scenery.strokes = std::make_shared<const PaintedGround>(std::move(ground));
  return scenery;
}

}  // namespace

Scenery Scenery::Load(const std::string& name, const std::vector<Prop>& others) {
  Scenery scenery = Plan(name, others);
  if (scenery.strokes) scenery.ground = scenery.strokes->Paint(kPixels);
  return scenery;
}
Scenery Scenery::Layout(const std::string& name) { return Read(name, false, {}); }
Scenery Scenery::Plan(const std::string& name, const std::vector<Prop>& others) {
  return Read(name, true, others);
}
// Shows the ground alone, shade included, and gives empty Pixels for an unknown name.
Pixels Scenery::Pattern(const std::string& name) {
  const Scenery pattern = Plan(name);
  return pattern.strokes ? pattern.strokes->Paint(256) : Pixels();
}
