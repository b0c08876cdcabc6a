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
const recipe::Parameters kNone;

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

float Noise(vec2 p) {
  const vec2 cell = glm::floor(p);
  vec2 f = p - cell;
  f = f * f * (3.f - 2.f * f);
  const auto at = [&](float x, float y) {
    uint32_t h = uint32_t(int(cell.x + x)) * 0x8da6b343u + uint32_t(int(cell.y + y)) * 0xd8163841u;
    h = (h ^ h >> 13) * 0x9e3779b1u;
    return float((h ^ h >> 15) & 0xffffff) / 0x1000000;
  };
  return glm::mix(glm::mix(at(0, 0), at(1, 0), f.x), glm::mix(at(0, 1), at(1, 1), f.x), f.y);
}

struct Spot {
  vec2 centre, half;
  float turn = 0, soft = 1;
  float rough = 0;  // size of the rags at its edge
  bool round = false;
};

class PaintedGround {
 public:
  PaintedGround(vec4 area, int size, vec3 color)
      : area_(area), size_(size), pixels_(size_t(size) * size, vec4(color, 1)) {}

  // Calls act(pixel, cover 0 to 1, place) for everything the spot touches.
  template <class Act>
  void Touch(const Spot& spot, Act&& act) {
    const float angle = glm::radians(spot.turn), c = std::cos(angle), s = std::sin(angle),
                scale = size_ / area_.z;
    const vec2 reach = vec2(std::abs(c) * spot.half.x + std::abs(s) * spot.half.y,
                            std::abs(s) * spot.half.x + std::abs(c) * spot.half.y) +
                       spot.soft + spot.rough;
    const vec2 low = (spot.centre - reach - vec2(area_)) * scale;
    const vec2 high = (spot.centre + reach - vec2(area_)) * scale;
    const int x0 = std::max(0, int(low.x)), x1 = std::min(size_ - 1, int(high.x) + 1);
    const int y0 = std::max(0, int(low.y)), y1 = std::min(size_ - 1, int(high.y) + 1);
    for (int y = y0; y <= y1; y++)
      for (int x = x0; x <= x1; x++) {
        const vec2 place = vec2(area_) + (vec2(x, y) + .5f) / scale, d = place - spot.centre;
        float inside = Inside(spot, {d.x * c - d.y * s, d.x * s + d.y * c});
        if (spot.rough && inside > -2 * spot.rough && inside < 2 * spot.rough)
          inside += (Noise(place / spot.rough) + Noise(place * 2.3f / spot.rough) * .5f - .75f) *
                    spot.rough * 1.4f;
        const float cover =
            spot.soft > 0 ? std::clamp(inside / spot.soft + .5f, 0.f, 1.f) : float(inside > 0);
        if (cover > 0) act(pixels_[size_t(y) * size_ + x], cover * cover * (3 - 2 * cover), place);
      }
  }

  Pixels Finish() const {
    Pixels result(size_, size_);
    for (size_t i = 0; i < pixels_.size(); i++)
      for (int k = 0; k < 4; k++)
        result.rgba[i * 4 + k] = uint8_t(std::clamp(pixels_[i][k], 0.f, 1.f) * 255);
    return result;
  }

 private:
  static float Inside(const Spot& spot, vec2 d) {  // how far from the edge; negative: outside
    if (spot.round) return (1 - glm::length(d / spot.half)) * std::min(spot.half.x, spot.half.y);
    const vec2 q = glm::abs(d) - spot.half;
    return q.x > 0 && q.y > 0 ? -glm::length(q) : -std::max(q.x, q.y);
  }

  vec4 area_;
  int size_;
  std::vector<vec4> pixels_;
};

class SceneReader {
 public:
  SceneReader(Scenery& scenery, PaintedGround& canvas) : scenery_(scenery), canvas_(canvas) {}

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
    float Between(float a, float b) { return a + (b - a) * (random() % 10000) / 10000.f; }
    vec3 Scattered(vec3 reach) {
      const float z = Between(-1, 1), x = Between(-1, 1);
      return {x * reach.x, 0, z * reach.y};
    }
    template <class T>
    const T& Pick(const std::vector<T>& from) {
      return from[random() % from.size()];
    }
  };

  void Paint(const pugi::xml_node& node, Dice& dice, const mat4& place, float turn) {
    const recipe::Reading here(
        node, {"color at size turn soft rough round amount noise spares count step scatter"});
    const vec3 color = Paint::Named(node.attribute("color").value()).rgb;
    const auto size = kNone.Numbers(node.attribute("size").value());
    const vec2 half = size.empty() ? vec2(2) : vec2(size[0], size.back()) / 2.f;
    const vec3 scatter = recipe::Vector(node, "scatter", kNone, vec3(0));
    const float amount = recipe::Number(node, "amount", kNone, 1);
    const float noise = recipe::Number(node, "noise", kNone, 0);
    const std::string_view spares =
        node.attribute("spares").value();  // the rim of a path stays off other paths
    const vec3 spared = spares.empty() ? vec3(-1) : Paint::Named(spares).rgb;
    const vec3 at = recipe::GroundPoint(node, "at", kNone);
    const vec3 step = recipe::GroundPoint(node, "step", kNone);
    Spot spot{.soft = recipe::Number(node, "soft", kNone, 1),
              .rough = recipe::Number(node, "rough", kNone, 0),
              .round = node.attribute("round").as_bool()};
    for (int i = 0; i < node.attribute("count").as_int(1); i++) {
      const vec3 p(place * vec4(at + step * float(i) + dice.Scattered(scatter), 1));
      const bool scattered = scatter.x != 0;
      spot.centre = {p.x, p.z};
      spot.turn =
          recipe::Number(node, "turn", kNone, 0) + turn + (scattered ? dice.Between(0, 180) : 0);
      spot.half = half * (scattered ? dice.Between(.6f, 1.4f) : 1);
      canvas_.Touch(spot, [&](vec4& pixel, float cover, vec2 where) {
        if (glm::distance(vec3(pixel), spared) < .03f) return;
        float much = amount * cover;
        if (noise) {
          const float n = Noise(where / noise) * .65f + Noise(where / noise * 2.7f) * .35f;
          much *= std::clamp((n - .38f) * 5, 0.f, 1.f);
        }
        pixel = vec4(glm::mix(vec3(pixel), color, much), pixel.w);
      });
    }
  }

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
      prop.size = size.empty() ? 1 : size.size() == 1 ? size[0] : dice.Between(size[0], size[1]);
      prop.model = &Model::Get(dice.Pick(models));
      prop.at = vec3(place * vec4(p, 1));
      prop.turn = recipe::Number(node, "turn", kNone, 0) + turn + dice.Between(-sway, sway);
      prop.dye = dyes.empty() ? vec3(1) : recipe::ColorFromHex(dice.Pick(dyes));
      scenery_.props.push_back(prop);
    }
  }

  Scenery& scenery_;
  PaintedGround& canvas_;
  int depth_ = 0;
};

// What stands on the ground keeps the sky's light from it: this binds props to the floor.
void ShadeUnder(const Prop& prop, PaintedGround& canvas) {
  if (!prop.model->onGround) return;
  Pose rest;
  std::vector<mat4> bones;
  rest.Rest(prop.model->skeleton);
  PlaceBones(prop.model->skeleton, rest, prop.Place(), bones);
  for (const ModelPart& part : prop.model->parts) {
    const mat4 m = bones[part.bone] * part.place;
    const float low = m[3].y - std::fabs((mat3(m) * vec3(0, part.size.y / 2, 0)).y);
    if (low > 2.5f || part.paint.look > .9f) continue;
    const vec3 x = mat3(m) * vec3(part.size.x / 2, 0, 0), z = mat3(m) * vec3(0, 0, part.size.z / 2);
    const float dark = .55f * std::clamp(1 - low / 2.5f, 0.f, 1.f);
    const Spot spot{.centre = {m[3].x, m[3].z},
                    .half = vec2(glm::length(vec2(x.x, x.z)), glm::length(vec2(z.x, z.z))) + .25f,
                    .turn = glm::degrees(std::atan2(-x.z, x.x)),
                    .soft = std::min(1.6f, .5f + low + part.size.y),
                    .round = part.shape != Shape::Box};
    canvas.Touch(spot, [&](vec4& pixel, float cover, vec2) {
      pixel.w = std::min(pixel.w, glm::mix(1.f, 1 - dark, cover));
    });
  }
}

}  // namespace

glm::mat4 Prop::Place() const {
  return glm::scale(glm::translate(mat4(1), at) * Turned({0, turn, 0}), vec3(size));
}

std::optional<Bulk> BulkOf(const Model& model) {
  constexpr float kKnee = .5f,
                  kHat = 2.2f;  // lower things are stepped over, higher ones pass overhead
  if (!model.onGround || model.bends) return {};
  Pose rest;
  std::vector<mat4> bones;
  rest.Rest(model.skeleton);
  PlaceBones(model.skeleton, rest, mat4(1), bones);
  vec3 low(1e9f), high(-1e9f);
  float top = 0;
  bool round = true;
  for (const ModelPart& part : model.parts) {
    const mat4 m = bones[part.bone] * part.place;
    const mat3 axes(m);
    const vec3 reach = (glm::abs(axes[0]) * part.size.x + glm::abs(axes[1]) * part.size.y +
                        glm::abs(axes[2]) * part.size.z) /
                       2.f;
    const vec3 centre(m[3]);
    top = std::max(top, centre.y + reach.y);
    if (centre.y - reach.y > kHat || centre.y + reach.y < kKnee) continue;
    low = glm::min(low, centre - reach);
    high = glm::max(high, centre + reach);
    round = round && part.shape != Shape::Box;
  }
  if (low.x > high.x) return {};
  Bulk bulk{(low + high) / 2.f, high - low};
  bulk.centre.y = top / 2, bulk.size.y = top;
  bulk.round =
      round && std::max(bulk.size.x, bulk.size.z) < 1.3f * std::min(bulk.size.x, bulk.size.z);
  return bulk;
}

namespace {

Scenery Read(const std::string& name, int pixels, const std::vector<Prop>& others) {
  Scenery scenery;
  const pugi::xml_node* scene = FindRecipe(name);
  if (!scene) return scenery;
  const recipe::Reading here(*scene);
  scenery.light = scene->attribute("light").value();
  if (const auto field = kNone.Numbers(scene->attribute("field").value()); !field.empty())
    scenery.field = {field[0], field.back()};
  PaintedGround canvas(scenery.area, pixels, Paint::Named(scene->attribute("ground").value()).rgb);
  SceneReader(scenery, canvas).Read(*scene, vec3(0), 0);
  if (!pixels) return scenery;
  for (const std::vector<Prop>* props : {&std::as_const(scenery.props), &others})
    for (const Prop& prop : *props) ShadeUnder(prop, canvas);
  scenery.ground = canvas.Finish();
  return scenery;
}

}  // namespace

Scenery Scenery::Load(const std::string& name, const std::vector<Prop>& others) {
  return Read(name, 2048, others);
}
Scenery Scenery::Layout(const std::string& name) { return Read(name, 0, {}); }
Pixels Scenery::Pattern(const std::string& name) { return Read(name, 256, {}).ground; }
