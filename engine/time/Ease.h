// How a value gets from one place to the next: for tweens, and for the keys of every clip.
#pragma once
#include <optional>
#include <string_view>

enum EaseKind {
  Linear,
  Smooth,
  InQuadratic,
  OutQuadratic,
  InOutQuadratic,
  OutQuartic,
  OutExponential,
  OutCircular,
  InBack,
  OutBack,
  InOutBack,
  OutElastic,
  InOutElastic,
  InOutSine,
  OutBounce,
  Hold  // stays where it is and jumps at the end
};
float Eased(EaseKind ease, float t);

// As clips write it: smooth line in out back ...
std::optional<EaseKind> EaseNamed(std::string_view word);
