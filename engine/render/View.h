// Everything one picture shows, as plain values: who calls the renderer fills a View, keeps it, and
// clears and fills it again for the next frame, so that no frame takes memory.
#pragma once
#include <cmath>
#include <glm/glm.hpp>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/Palette.h"

namespace gpu {
class Texture;
}
struct Pixels;

// Where a picture is seen from. Depth counts along the view, so it is negative behind the camera.
struct ViewPoint {
  glm::vec3 eye{0, 40, -27}, target{0};
  glm::vec3 up{0, 1, 0};
  float fieldOfView = 50;  // degrees, from the lower to the upper edge
  float height = 0;        // above 0: no perspective, so many units from edge to edge
  float nearest = 1, farthest = 400;

  glm::mat4 Matrix(float aspect) const;  // aspect: width / height
  // x and y from 0 (left, bottom) to 1; z: depth
  glm::vec3 ToViewport(glm::vec3 point, float aspect) const;
  struct Ray {
    glm::vec3 from, direction;
  };
  Ray Through(glm::vec2 viewport, float aspect) const;
};

// What a camera or the sun may see. Only a sphere wholly outside one side is left out.
class Frustum {
 public:
  Frustum() = default;
  explicit Frustum(const glm::mat4& view);
  bool MaySee(glm::vec3 centre, float radius) const;
  bool MaySee(const glm::mat4& place, glm::vec3 centre, glm::vec3 half) const;  // a box at a place

 private:
  glm::vec4 planes_[6];
};

// How a figure shows beyond its model.
struct FigureLook {
  glm::vec3 dye{.604f, .478f, .659f};  // coats, doors, cars
  float flash = 0;                     // just hit. 1: white, -1: red
  glm::vec3 color{1};                  // multiplies everything
  float saturation = 1, brightness = 1, contrast = 1;
  float alpha = 1;         // below 1 what stands behind shows through
  float snow = 0;          // on all that looks up
  float bare = 0;          // 1: unpainted plastic; no snow then
  glm::vec3 bareColor{1};  // of the plastic

  bool IsPlain() const {
    return color == glm::vec3(1) && saturation == 1 && brightness == 1 && contrast == 1 &&
           snow == 0 && bare == 0;
  }
};

struct ShownFigure {
  const Model* model;
  const glm::mat4* bones;  // one a bone, from PlaceBones; must live until the view is drawn
  FigureLook look;
  bool shadow = true;
  bool still = false;    // one of the view's StillThings: its shadow is there already
  bool inFront = false;  // no figure and no light before it hides it
};

// All that stands in a place and never moves, in sight or not.
struct StillThings {
  std::vector<ShownFigure> figures;
  int version = 0;  // another one after every change; no two places have the same
};

// Flat things without a mesh: soft light and dirt on the ground, beams, trails, bars over heads.
struct Quad {
  enum class Kind {
    Soft,    // a disc that fades outwards; value: how much of it is full
    Ring,    // value: width of the band, 0 to 1
    Scorch,  // a ragged dark disc; value: any number, makes another shape
    Beam,    // along `up`, white-hot in the middle; value: how far its pattern has run
    Streak,  // along `up`, thin and clear at its lower end; value: what of the upper end is full
    Spark,   // a star of four points
    Bar,     // a rounded trough filled from the left; value: how full
    Zone,  // a sector of a disc around `up`, or all of it, with a rim; value: how far it is filled,
           // from 1 to 2: how much of its colour it has
    Picture,  // the texture, its alpha multiplied in; without one: flat colour
  };
  glm::vec3 centre, right, up;  // the two half sides
  Kind kind = Kind::Soft;
  float value = 0;
  glm::vec4 color{1};  // as on the screen, with alpha
  // Bar: the trough. Ring: x, the part that is missing. Zone: half the sector in radians, 0: a box;
  // width of the rim, of half `up`; radius of its hole, likewise; above 0: heat of embers
  glm::vec4 second{0, 0, 0, .6f};
  float glow = 0;  // 1: adds light, 0: covers
  const gpu::Texture* texture = nullptr;

  bool Lies() const { return std::abs(right.y) + std::abs(up.y) < .01f; }
  bool IsDirt() const {  // embers too: signs on the ground lie over it
    return kind == Kind::Soft || kind == Kind::Scorch || (kind == Kind::Zone && second.w > 0);
  }
};

// The floor of a place, painted where it comes into sight: colour, and in its alpha the light left
// by what stands there.
class FloorPaint {
 public:
  virtual ~FloorPaint() = default;
  // Parts of it, as x, z, width, depth; each becomes so many texels wide.
  virtual std::vector<Pixels> Paint(const std::vector<glm::vec4>& parts, int size) const = 0;
  virtual const gpu::Texture& Whole() const = 0;  // for pictures that show too much of it

  const int number = ++made_;

 private:
  static inline int made_ = 0;
};

struct GroundPaint {
  const FloorPaint* floor = nullptr;
  const gpu::Texture* whole = nullptr;  // in place of `floor`
  glm::vec4 area{-64, -64, 128, 128};   // x, z, width, depth
  FigureLook look;                      // colour, saturation, brightness and snow count
  const StillThings* still = nullptr;

  const gpu::Texture* Whole() const { return floor ? &floor->Whole() : whole; }
};

struct View {
  ViewPoint camera;
  LightSet light;
  Detail detail = Detail::Battle;
  float unit = 1;  // how large one unit of the models is here: menus count in pixels
  glm::vec3 shadowCentre{0, 0, 9};
  glm::vec2 shadowReach{23, 33};  // half of what the shadow map covers: across, along
  GroundPaint ground;
  bool shadows = true;
  glm::vec3 snowColor{.93f, .95f, 1};
  // Fills the area first; below zero: what was drawn there stays and the view goes on top.
  glm::vec4 background{-1};
  glm::vec4 open{0, 0, 1, 1};  // left, bottom, right, top: only this part of the picture is touched
  std::vector<ShownFigure> figures;
  std::vector<Quad> quads;   // in the world, in this order over all figures but those in front
  std::vector<Quad> labels;  // the same, but nothing hides them
  float softTop = 0,
        softBottom = 0;  // parts of the height that are out of focus; needs a background
  int samples = 0;       // a pixel, for smooth edges

  void Clear() { figures.clear(), quads.clear(), labels.clear(); }
};
