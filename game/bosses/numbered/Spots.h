// Where bosses and what they throw go: free places, clear lines, flights through the air.
#pragma once
#include <vector>

#include "engine/object/Math.h"

class SceneObject;

inline constexpr vec3 kEyes{0, 2, 0};  // above the feet

// No house between two who stand there, nor `farther` behind the second.
bool IsClear(vec3 from, vec3 to, float farther);

// A place 2 to 7 units from the centre that `seenFrom` can see. Walled in: the centre itself.
vec3 SpotAround(vec3 centre, vec3 seenFrom, float farther);

// A flight along a curve, a point for each frame of the game at its usual 55 a second.
class ArcFlight {
 public:
  static constexpr int kPoints = 40;  // of most

  // `bend`: how far the curve's control point is from the middle. It waits a moment first and
  // arrives at point `last`.
  void Begin(vec3 from, vec3 to, vec3 bend, int count, int last, float waits = .03f);
  bool Fly(SceneObject& flier);  // every frame; true: it has arrived
  float Seconds() const;         // from its beginning to its end
  bool IsFlying() const { return !points_.empty(); }
  void Drop(SceneObject& flier);  // it falls down where it is

 private:
  std::vector<vec3> points_;
  float waits_ = 0, flown_ = 0;
  int last_ = 0;
  float ground_ = 0;
};
