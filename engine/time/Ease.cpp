/*
 * Maps a share of time to a share of the way, with a formula for each kind of ease, and finds a
 * kind by the word that clips use for it. The formulas expect t within 0 to 1 and do not clamp it;
 * the back and elastic kinds return values outside that range on the way.
 */
#include "engine/time/Ease.h"

#include <cmath>
#include <utility>

namespace {

constexpr float kPi = 3.14159265f;

// Four pieces of one parabola: the first rises from 0 to 1, the later ones start and end at 1 and
// dip to 0.75, 0.9375 and 0.984375.
float OutBounced(float t) {
  if (t < 1 / 2.75f) return 7.5625f * t * t;
  if (t < 2 / 2.75f) return t -= 1.5f / 2.75f, 7.5625f * t * t + .75f;
  if (t < 2.5f / 2.75f) return t -= 2.25f / 2.75f, 7.5625f * t * t + .9375f;
  return t -= 2.625f / 2.75f, 7.5625f * t * t + .984375f;
}

}  // namespace

float Eased(EaseKind ease, float t) {
  constexpr float back = 1.70158f;
  const float u = 1 - t;
  switch (ease) {
    case Linear:
      return t;
    case Smooth:
      return t * t * (3 - 2 * t);
    case InQuadratic:
      return t * t;
    case OutQuadratic:
      return 1 - u * u;
    case InOutQuadratic:
      return t < .5f ? 2 * t * t : 1 - 2 * u * u;
    case OutQuartic:
      return 1 - u * u * u * u;
    case OutExponential:
      // The power alone would end at 1 - 1/1024, so the end is set exactly.
      return t >= 1 ? 1 : 1 - std::exp2(-10 * t);
    case OutCircular:
      return std::sqrt(1 - u * u);
    case InBack:
      return t * t * ((back + 1) * t - back);
    case OutBack:
      // Passes the goal by a tenth near t = 0.58 and comes back.
      return 1 - u * u * ((back + 1) * u - back);
    case InOutBack: {
      constexpr float more = back * 1.525f;
      const float d = 2 * t, e = 2 * t - 2;
      return t < .5f ? .5f * d * d * ((more + 1) * d - more)
                     : .5f * (e * e * ((more + 1) * e + more) + 2);
    }
    case OutElastic:
      if (t <= 0 || t >= 1) return t <= 0 ? 0 : 1;
      // The shift of .075 is a quarter of the .3 period, so the curve starts from 0.
      return std::exp2(-10 * t) * std::sin((t - .075f) * 2 * kPi / .3f) + 1;
    case InOutElastic: {
      if (t <= 0 || t >= 1) return t <= 0 ? 0 : 1;
      const float d = 2 * t - 1, wave = std::sin((d - .1125f) * 2 * kPi / .45f);
      return d < 0 ? -.5f * std::exp2(10 * d) * wave : .5f * std::exp2(-10 * d) * wave + 1;
    }
    case InOutSine:
      return .5f * (1 - std::cos(t * kPi));
    case OutBounce:
      return OutBounced(t);
    case Hold:
      return t >= 1 ? 1 : 0;
  }
  return t;
}

std::optional<EaseKind> EaseNamed(std::string_view word) {
  static constexpr std::pair<std::string_view, EaseKind> kNames[] = {
      {"smooth", Smooth},      {"line", Linear},      {"in", InQuadratic},
      {"out", OutQuadratic},   {"back", OutBack},     {"bounce", OutBounce},
      {"elastic", OutElastic}, {"quart", OutQuartic}, {"hold", Hold}};
  for (const auto& [name, ease] : kNames)
    if (name == word) return ease;
  return std::nullopt;
}
