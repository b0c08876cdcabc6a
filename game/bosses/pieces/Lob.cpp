/*
 * Bends a throw into an arc with two equal steps a frame: the lead moves towards the target, and
 * the thrown thing towards the lead.
 */
#include "game/bosses/pieces/Lob.h"

#include "engine/time/Time.h"

namespace BossNew {

namespace {
constexpr float kArrived = .2f;
constexpr float kLongest = 5;  // seconds
}  // namespace

vec3 Lob::Next(vec3 place, float seconds) {
  lead = MoveTowards(lead, target, speed * seconds);
  return MoveTowards(place, lead, speed * seconds);
}

bool Lob::IsThere(vec3 place, float seconds) const {
  return glm::distance(place, target) <= speed * seconds + kArrived;
}

float Lob::Seconds(vec3 from) const {
  // Plays the flight on a copy, so the real lead stays where it is; gives up after five seconds.
  Lob flight = *this;
  float flown = 0;
  for (; flown < kLongest && !flight.IsThere(from, Time::kFrame); flown += Time::kFrame)
    from = flight.Next(from, Time::kFrame);
  return flown;
}

}  // namespace BossNew
