// Nothing flat blinks out: the marks, beams and trails of whatever has gone since the last picture
// fade where they were. Rules know nothing of it.
#pragma once
#include <vector>

#include "engine/render/View.h"

class Visual;

class Fading {
 public:
  // For every visual of a picture, in their order: what it adds begins at this place.
  void Begins(const Visual* who, size_t quads) { shown_.push_back({who, quads}); }
  void Finish(View& view);  // adds what fades

 private:
  struct Shown {
    const Visual* who;  // only compared: it may be gone
    size_t first;       // of its quads
  };
  struct Gone {
    Quad quad;
    double when;
  };
  std::vector<Shown> shown_, before_;
  std::vector<Quad> quads_;  // of the last picture
  std::vector<Gone> gone_;
  double then_ = 0;
};
