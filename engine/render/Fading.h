// Fades out the quads (ground marks, beams, trails) of objects that were destroyed or hidden since
// the last frame, in the place where they were. Only drawing knows of it.
#pragma once
#include <vector>

#include "engine/render/View.h"

class Visual;

class Fading {
 public:
  // Call it for each Visual before it adds its quads to the view; `quads`: how many that has so
  // far.
  void Begins(const Visual* who, size_t quads) { shown_.push_back({who, quads}); }
  void Finish(View& view);  // after the last one: adds the quads that fade out

 private:
  struct Shown {
    const Visual* who;  // only compared: it may be gone
    size_t first;       // index of its first quad
  };
  struct Gone {
    Quad quad;
    double when;
  };
  std::vector<Shown> shown_, before_;
  std::vector<Quad> quads_;  // of the last frame
  std::vector<Gone> gone_;
  double then_ = 0;
};
