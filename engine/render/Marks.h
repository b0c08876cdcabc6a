// Flat things in the world: beams, trails, bars over heads, rings and shadows on the ground.
#pragma once
#include <string>
#include <vector>

#include "engine/render/Visual.h"

// A beam through points of the world, always broad side to the camera. "_MainTex" of its material
// moves its pattern.
class Line : public Visual {
 public:
  std::vector<vec3> points;
  float width = .3f;
  float zigzag = 0;   // above 0 it flickers like lightning, so far to the side
  float seconds = 0;  // above 0 it is a flash: thinner and thinner, then gone
  Color color{.56f, .96f, 1, 1};
  bool glows = true;
  FIELDS(points, width, zigzag, seconds, color, glows)

  void SetPoint(size_t i, vec3 world);  // grows the line when needed
  void Enabled() override;
  void Show(View& view, const Frustum& seen) override;

 private:
  double began_ = 0;
};

// What flies leaves it behind for a moment.
class Trail : public Visual {
 public:
  float seconds = .2f;
  float width = .25f, widthFactor = 1;
  Color color{1, .95f, .66f, 1};
  FIELDS(seconds, width, widthFactor, color)

  void Enabled() override;  // begins anew, also when taken from a pool
  void LateUpdate() override;
  void Show(View& view, const Frustum& seen) override;

 private:
  struct Past {
    vec3 at;
    double when;
  };
  std::vector<Past> past_;
};

// A bar that turns to the camera; its material's "_BloodValue" tells how full it is. By "_Fade" its
// colour goes over to `low`: nobody has to read the length to see who is in danger.
class WorldBar : public Visual {
 public:
  vec2 size{2.2f, .34f};
  Color color{.56f, 1, .03f, 1}, low{1, .19f, .14f, 1}, trough{.07f, .13f, .17f, .85f};
  FIELDS(size, color, low, trough)
  void Show(View& view, const Frustum& seen) override;
};

// Printed letters: the number on a street sign. It faces as its object does, +z away from the
// reader.
class WorldText : public Visual {
 public:
  std::string text;
  float height = .5f;  // units
  Color color{.18f, .145f, .21f, 1};
  FIELDS(text, height, color)
  void Show(View& view, const Frustum& seen) override;
};

// A part of the ground with a rim, which fills from its object outwards: before it as far as
// `reach`, `angle` degrees to either side, but not nearer than `hole`; or, with a `width`, a lane.
// It is drawn opening, in a moment. A warning is pale until just before the blow, then all of it
// takes its colour: of many, the next stands out.
class Zone : public Visual {
 public:
  float reach = 1, angle = 180, hole = 0, width = 0;
  float filled = 0;
  // Seconds from its opening: until the blow; until embers have died down.
  float fills = 0, burns = 0;
  Color color{1, .23f, .14f, 1};
  FIELDS(reach, angle, hole, width, filled, fills, burns, color)
  float Depth(vec3 place) const;  // units to its edge; outside of it 0 or less
  void Show(View& view, const Frustum& seen) override;
  void Enabled() override;

 private:
  double opened_ = 0;
};

// Lies in its object's own x-z plane: ranges, markers of heroes, scorched earth, soft shadows. Of a
// ring, its material's "_BloodValue" tells what part is there, clockwise.
class Decal : public Visual {
 public:
  enum class Kind { Soft, Ring, Scorch, Spark };
  Kind kind = Kind::Soft;
  float radius = 1;
  float value = 0;  // as in Quad
  Color color{.1f, .06f, .16f, .35f};
  bool glows = false;
  float through = 0;  // this part of it is also seen through whatever stands before it
  FIELDS(kind, radius, value, color, glows, through)
  void Show(View& view, const Frustum& seen) override;
};
