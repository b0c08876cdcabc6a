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
constexpr float kLeaps = .4f, kLeapsHigh = 2;  // seconds, units
constexpr float kStands = .4f;                 // seconds
constexpr float kDrives = 6, kFar = 60;        // the same; ever faster
}  // namespace

void EscapeRide::Call() {
  smoke->Show(true);
  PlaySoundNamed("all_aboard");
}

TweenHandle EscapeRide::Board(SceneObject& hero) {
  const std::string seat = "seat" + std::to_string(boarded_ % kSeats + 1);
  const vec3 above = kUp * (kShoulders * static_cast<float>(boarded_ / kSeats));
  boarded_++;
  const Ref<RoleAnimatorController> body = hero.Below<RoleAnimatorController>();
  body->PlayAnimation(RoleAnimationType::StartParachute);  // arms up
  const auto leap = [this, seat, above, who = Ref(&hero), from = hero.Position()](float way) {
    if (!who) return;
    const vec3 to = Get<Figure>()->PointAt(seat) + above;
    who->SetPosition(Lerp(from, to, way) + kUp * (4 * kLeapsHigh * way * (1 - way)));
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
  if (std::exchange(leaves_, true)) return;
  PlaySoundNamed("ride_leaves");
  MoveWorldTo(object, object->Position() + object->Forward() * kFar, kDrives).Ease(InQuadratic);
}
