#include "game/heroes/Formation.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/navigation/Navigation.h"
#include "engine/time/Chance.h"

namespace {

vec3 InColumns(int index, int columns) {
  columns = std::max(columns, 1);
  return vec3(index % columns, 0, index / columns);
}

// What may become of a way of one unit ahead, the smallest change first: turned and longer.
std::vector<vec2> Detours() {
  constexpr int kTurns = 12;
  constexpr float kLonger = .3f, kLongest = 4;
  std::vector<vec2> ways;
  for (float length = 1; length < kLongest; length += kLonger)
    for (int turn = 0; turn < kTurns; turn++) {
      const float angle = glm::radians(360.f * turn / kTurns);
      ways.push_back(vec2(std::cos(angle), std::sin(angle)) * length);
    }
  std::ranges::stable_sort(ways, {}, [](vec2 way) { return glm::distance(way, vec2(1, 0)); });
  return ways;
}

// 0: he has all his room; below, he stands in somebody else's.
float Gap(vec3 place, float room, const std::vector<Standing>& others) {
  float gap = 0;
  for (const Standing& other : others)
    gap = std::min(gap, glm::length(vec2(place.x - other.place.x, place.z - other.place.z)) - room -
                            other.room);
  return gap;
}

}  // namespace

vec3 Formation::Compute(int index, int squadSize, FormationType type) {
  switch (type) {
    case FormationType::Will: {
      const float x = Chance::Float(-1, 1);
      return {x, 0, Chance::Float(-1, 1)};
    }
    case FormationType::Square:
      return InColumns(index, static_cast<int>(std::sqrt(static_cast<float>(squadSize))));
    case FormationType::Rank:
      return InColumns(index, Col);
    case FormationType::Surround: {
      const int degrees = squadSize == 1 ? 0 : (index + 1) * 360 / (squadSize - 1);
      return AngleAxis(static_cast<float>(degrees), kUp) * kRight;
    }
    default:
      return vec3(0, 0, index);
  }
}

vec3 FreePlace(vec3 captain, vec3 way, float room, const std::vector<Standing>& others) {
  static const std::vector<vec2> detours = Detours();
  const vec3 aside(way.z, 0, -way.x);
  vec3 best = captain;
  float widest = -std::numeric_limits<float>::max();
  for (const vec2 detour : detours) {
    const vec3 wish = captain + way * detour.x + aside * detour.y;
    if (Gap(wish, room, others) < 0) continue;  // cheaper to know than how far he gets
    const vec3 place = Navigation::StraightOn(captain, wish);
    const float gap = Gap(place, room, others);
    if (gap > widest) widest = gap, best = place;
    if (gap == 0) break;
  }
  return best;
}

vec3 WayAmong(const std::vector<Passing>& others, vec3 here, vec3 goal, float speed, vec3 last) {
  constexpr float kAhead = .5f, kThere = .05f;              // seconds; units
  constexpr float kKeepsOff = 6, kTurns = 1, kStays = .3f;  // what counts how much
  constexpr int kWays = 16;
  const vec3 flat(1, 0, 1), way = (goal - here) * flat;
  const float length = glm::length(way);
  if (length < kThere) return goal;
  vec3 best = goal;
  float least = std::numeric_limits<float>::max();
  for (int i = 0; i < kWays; i++) {  // straight on, then more and more to either side
    const float turn = 360.f / kWays * static_cast<float>(i % 2 ? (i + 1) / 2 : -i / 2);
    const vec3 ahead = AngleAxis(turn, kUp) * way / length;
    const vec3 pace = ahead * (i ? speed : std::min(speed, length / kAhead));
    float cost = std::abs(turn) / 180 * kTurns + (1 - glm::dot(ahead, last)) * kStays;
    for (const Passing& other : others) {
      const vec3 apart = (other.place - here) * flat, closing = (other.pace - pace) * flat;
      const float speed2 = glm::dot(closing, closing);
      const float when =
          speed2 > 0 ? glm::clamp(-glm::dot(apart, closing) / speed2, 0.f, kAhead) : 0;
      const float nearest = glm::length(apart + closing * when);
      cost += std::max(0.f, 1 - nearest / other.room) * kKeepsOff;
    }
    if (cost < least) least = cost, best = i ? here + ahead * (speed * kAhead) : goal;
  }
  return best;
}
