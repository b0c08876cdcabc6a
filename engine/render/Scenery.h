// A place as its recipe tells it (content/world/scenes): a painted ground and the props that stand
// on it. The same recipe always gives the same place.
//
//   <scene name="pond" light="forest" ground="forest.felt" field="80 60" seed="3">
//     <paint color="forest.path" at="0 0" size="9 40" turn="8" soft=".3" rough="1.6"/>
//     <put model="fir tree" at="-20 5" count="9" scatter="7 5" size=".9 1.3" sway="180"/>
//     <part scene="jetty" at="3 8" turn="90"/>      another recipe within it
//     <closed at="0 12" size="14 9"/>               nobody walks here: water, a bed of flowers
//   </scene>
//
// What stands in the way needs no word here: every model brings its own bulk along.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/render/Model.h"
#include "engine/render/PaintedGround.h"
#include "engine/render/Pixels.h"

struct Prop {
  const Model* model;
  glm::vec3 at;
  float turn, size;
  glm::vec3 dye;

  glm::mat4 Place() const;
};

// What one bumps into: an upright box, or a pillar as wide as it is deep.
struct Bulk {
  glm::vec3 centre, size;
  bool round = false;
};
// That of a model, in its own space: all its parts that begin below a hat's height. None: it lies
// flat, or there is nothing but a roof.
std::optional<Bulk> BulkOf(const Model& model);

struct Scenery {
  // Paints, which takes a moment. `others` stand there too and shade the ground.
  static Scenery Load(const std::string& name, const std::vector<Prop>& others = {});
  // The same with its paint still to be done: strokes->Paint(kPixels), by any thread.
  static Scenery Plan(const std::string& name, const std::vector<Prop>& others = {});
  static Scenery Layout(const std::string& name);  // without the paint
  static Pixels Pattern(const std::string& name);  // the paint alone, coarse

  struct Closed {
    glm::vec3 at;
    float turn;
    glm::vec2 size;
  };

  std::string light;
  glm::vec2 field{0};  // width and depth of what can be walked on, around the middle
  std::vector<Prop> props;
  std::vector<Closed> closed;
  static constexpr int kPixels = 2048;
  std::shared_ptr<const PaintedGround> strokes;
  Pixels ground;                       // colour; alpha: the light left by what stands there
  glm::vec4 area{-64, -64, 128, 128};  // x, z, width, depth in units
};
