#include "game/battle/escape/EscapeRide.h"

#include <string>

#include "engine/render/Figure.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/heroes/RoleAnimatorController.h"

REGISTER(EscapeRide, Component)

namespace {
constexpr float kLeaps = .4f, kLeapsHigh = 2;  // seconds, units
constexpr float kStands = .4f;                 // seconds
constexpr float kDrives = 6, kFar = 60;        // the same; ever faster
}  // namespace

void EscapeRide::Call() {
  smoke->Show(true);
  PlaySoundNamed("all_aboard");
}

TweenHandle EscapeRide::Board(SceneObject& hero) {
  if (boarded_++ == 0) Leave();
  const std::string seat = "seat" + std::to_string(boarded_);
  const Ref<RoleAnimatorController> body = hero.Below<RoleAnimatorController>();
  if (!Get<Figure>()->Toy().Point(seat)) {
    body->PlayAnimation(RoleAnimationType::Upgrade);
    return Sequence().Wait(kStands);
  }
  body->PlayAnimation(RoleAnimationType::StartParachute);  // arms up
  const auto leap = [this, seat, who = Ref(&hero), from = hero.Position()](float way) {
    if (!who) return;
    const vec3 to = Get<Figure>()->PointAt(seat);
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
  MoveWorldTo(object, object->Position() + object->Forward() * kFar, kDrives).Ease(InQuadratic);
}
