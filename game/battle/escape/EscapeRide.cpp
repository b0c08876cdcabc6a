/*
 * Puts a squad onto the roof of a vehicle and drives it off. A number from TakeSeat leads to both
 * Beside, the spot to leap from, and Board, whose sequence hangs the hero under the vehicle's
 * object when he lands; Leave then moves that object and him with it.
 */
#include "game/battle/escape/EscapeRide.h"

#include <string>
#include <utility>

#include "engine/render/Figure.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/heroes/RoleAnimatorController.h"

REGISTER(EscapeRide, Component)

namespace {
constexpr int kSeats = 8;                      // of content/world/models/rides.xml
constexpr float kShoulders = 2;                // units above his feet
constexpr float kBeside = 3;                   // units
constexpr float kLeaps = .4f, kLeapsHigh = 2;  // seconds, units
constexpr float kStands = .4f;                 // seconds
constexpr float kDrives = 2.5f, kFar = 60;     // the same; ever faster
}  // namespace

void EscapeRide::Call() {
  smoke->Show(true);
  PlaySoundNamed("all_aboard");
}

// Number 8 is seat8 in row 0; number 9 is seat1 again in row 1, two units higher.
vec3 EscapeRide::Seat(int number) const {
  const int row = (number - 1) / kSeats, place = (number - 1) % kSeats + 1;
  return Get<Figure>()->PointAt("seat" + std::to_string(place)) +
         kUp * (kShoulders * static_cast<float>(row));
}

// The last factor drops the height, so he stands at y 0.
vec3 EscapeRide::Beside(int seat) const {
  return (Seat(seat) + object->Right() * kBeside) * vec3(1, 0, 1);
}

TweenHandle EscapeRide::Board(SceneObject& hero, int seat) {
  const Ref<RoleAnimatorController> body = hero.Below<RoleAnimatorController>();
  body->PlayAnimation(RoleAnimationType::StartParachute);  // arms up
  // Seat is asked at each step, so the leap follows the ride. The arc adds nothing at either end
  // and 2 units halfway: 4 * 2 * .5 * .5.
  const auto leap = [this, seat, who = Ref(&hero), from = hero.Position()](float way) {
    if (!who) return;
    who->SetPosition(Lerp(from, Seat(seat), way) + kUp * (4 * kLeapsHigh * way * (1 - way)));
  };
  const auto land = [this, body] {
    body->object->SetParent(object);
    body->PlayAnimation(RoleAnimationType::StopParachute);
    body->PlayAnimation(RoleAnimationType::Upgrade);
  };
  return Sequence()
      .Append(CountTo(this, 0, 1, kLeaps, leap).Ease(Linear))
      .Call(body, land)
      .Wait(kStands);
}

void EscapeRide::Leave() {
  // A second call neither sounds nor moves it again.
  if (std::exchange(leaves_, true)) return;
  PlaySoundNamed("ride_leaves");
  MoveWorldTo(object, object->Position() + object->Forward() * kFar, kDrives).Ease(InQuadratic);
}
