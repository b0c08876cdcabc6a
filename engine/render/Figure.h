// A toy that stands in the world or on a menu: a model, what it wears, and the pose that an
// Animator or ClipPlayer on its object or the one above gives it. Rules ask it where a muzzle is,
// with or without a window.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/animation/Momentum.h"
#include "engine/animation/Pose.h"
#include "engine/render/Model.h"
#include "engine/render/Visual.h"

class Figure : public Visual {
 public:
  std::string model;  // a recipe of content/world/models
  std::string with;   // its parameters: "level=7 rank=1"
  std::string wear;   // costume pieces: "vest cape"
  // Plays by itself while nobody else animates it; "roar:40": held at 40 %.
  std::string clips = "idle hold";
  Color dye{.604f, .478f, .659f, 1};
  bool shadow = true;
  bool still = false;    // part of the scenery: never moves, shades the painted ground
  bool inFront = false;  // shows through whatever covers it
  bool heavy = false;    // drawn with Momentum
  FIELDS(model, with, wear, clips, dye, shadow, still, inFront, heavy)

  const Model& Toy() const;                     // with all that it wears now
  void Redress();                               // after a change of model, with or wear
  void LookLike(const Figure& other);           // with all that he wears now
  void FlyFrom(vec3 place);                     // who was put here at once is seen on his way
  vec3 Flight() const;                          // ... so far from his place
  void Reel(vec3 way) { momentum_.Push(way); }  // from a blow

  // From now on this hand is at an object and turns with it, as far as the arm reaches and whatever
  // the clips say. hand: its named point, "hand" or "hand.L". Without an object it is free again.
  void Reach(const std::string& hand, SceneObject* target) { reached_[hand] = target; }

  // A named point of the model (muzzle, hand, aim, bar, camera) in the world, as it stands now.
  // Without such a point: the object's own place.
  mat4 PointPlace(std::string_view name) const;
  vec3 PointAt(std::string_view name) const { return vec3(PointPlace(name)[3]); }

  void Show(View& view, const Frustum& seen) override;
  void Enabled() override;
  void Disabled() override;
  void Destroyed() override;

  static inline int stillChanges = 0;  // grows when scenery comes or goes
  bool StandsStill() const { return still && Toy().skeleton.bones.size() == 1; }

 private:
  // Lays them; answers which ones they are. Backwards: those that walk.
  uint64_t Layers(Pose* pose, bool backwards = false) const;
  void Stand();  // the pose that is drawn
  void ReachOut(Pose& pose, const mat4& place) const;
  mat4 DrawnPlace();

  mutable const Model* toy_ = nullptr;
  mutable Pose pose_;
  Pose shown_, before_;  // blending from one clip to the next is looks only
  std::vector<mat4> drawn_;
  uint64_t shownLayers_ = 0;
  double changed_ = -1;
  float legs_ = 0;  // as Momentum has turned them
  Momentum momentum_;
  vec3 flewFrom_{0};
  double flew_ = -1;
  std::map<std::string, Ref<SceneObject>, std::less<>> reached_;  // by which hand
};

// On a canvas: all figures below it stand in one space and are drawn at once, where it stands among
// the interface. Without one every figure is a picture of its own.
class Stage : public Visual {
 public:
  std::string light = "studio";  // of the palette
  FIELDS(light)
  void Show(View&, const Frustum&) override {}
};

// A costume piece: the figure above it wears it for as long as this object is on. Pieces of other
// figures can be moved here, as a hero changes clothes.
class Dress : public Component {
 public:
  std::string wear, with;  // as in Figure
  FIELDS(wear, with)
  void Enabled() override;
  void Disabled() override;
};

// Keeps its object at a named point of the figure above: weapons' muzzles, hands, bars.
class AtPoint : public Component {
 public:
  std::string point = "muzzle";
  bool turns = true;  // with the bone
  FIELDS(point, turns)
  void LateUpdate() override;
};
