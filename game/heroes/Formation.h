// Where the squad stands round its captain.
#pragma once
#include <vector>

#include "engine/object/Math.h"

enum class FormationType { Will, Line, Square, Rank, Surround, FormatrionCount };

struct Formation {
  static inline int Col = 3;  // columns of Rank

  // A member's place, in steps from the captain, before the squad's turn and spacing.
  static vec3 Compute(int index, int squadSize, FormationType type);
};

// Who stands somewhere, and how far the others keep from there.
struct Standing {
  vec3 place;
  float room;
};

// Where somebody stands who wants to be `way` from his captain: there, or at the nearest place that
// he reaches straight on and that nobody else needs.
vec3 FreePlace(vec3 captain, vec3 way, float room, const std::vector<Standing>& others);

// Somebody who stands or goes there, as far as others keep from him.
struct Passing {
  vec3 place, pace;  // units a second
  float room;
};

// Where to walk now from `here` to `goal`, so that nobody runs through anybody. `last` is the way
// that he takes: he does not change his mind in every frame.
vec3 WayAmong(const std::vector<Passing>& others, vec3 here, vec3 goal, float speed, vec3 last);
