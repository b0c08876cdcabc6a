// An effect as its recipe tells it (content/effects): small toys and flat lights that fly off, grow
// and vanish. Figures of a recipe are "a b": one between the two at random.
//
//   <effect name="boom" length="1">
//     <emit toy="bit_ball" color="fire hot" count="8" speed="4 7" up="3" life=".3 .5" size=".6 1"
//           grow="0 .3; 20 1; 100 0"/>
//     <emit mark="ring" color="hot" life=".3" size="1" grow="0 .5; 100 4 out" fade="0 1; 100 0"/>
//   </effect>
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/render/View.h"

struct Emitter {
  std::vector<const Model*> toys;  // one of them at random; none: a mark
  Quad::Kind mark = Quad::Kind::Soft;
  bool lies = false;          // the mark: flat on the ground; else it faces the camera
  std::vector<Paint> colors;  // of marks
  float glow = 0, alpha = 1, value = 0;

  int count = 0;               // at once, `delay` seconds after the start
  float rate = 0, delay = 0;   // each second, as long as the effect runs
  glm::vec3 at{0}, spread{0};  // where they start; half sizes of a box around it
  float around = 0;            // ... on a circle of this radius
  glm::vec3 direction{0, 1, 0};
  float cone = 180;                               // degrees from the direction
  glm::vec2 speed{0}, life{1}, size{1}, spin{0};  // units, seconds, units, degrees a second
  float up = 0, gravity = 0, drag = 0;
  bool rests = false;               // stops on the ground
  bool follows = false;             // stays with the object that has the effect
  bool turned = false;              // begins turned at random
  bool core = false;                // left out where another of its kind burst just now
  std::vector<ClipKey> grow, fade;  // over its life: size, alpha
};

struct Effect {
  std::string name;
  float length = 1;  // seconds until everything has vanished
  bool loop = false;
  bool hasCore = false;
  std::vector<Emitter> emitters;

  static const Effect* Find(const std::string& name);  // none, logged once
  static std::vector<std::string> Names();
};
