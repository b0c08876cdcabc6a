// Where the squad stands round its captain.
#pragma once
#include "engine/object/Math.h"

enum class FormationType { Will, Line, Square, Rank, Surround, FormatrionCount };

struct Formation {
  static inline int Col = 3;  // columns of Rank

  // A member's place, in steps from the captain, before the squad's turn and spacing.
  static vec3 Compute(int index, int squadSize, FormationType type);
};
