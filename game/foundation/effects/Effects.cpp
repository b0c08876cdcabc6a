#include "game/foundation/effects/Effects.h"

#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "engine/time/Tween.h"
#include "game/foundation/BattleEnd.h"

namespace {
SceneObject* ShowFor(float seconds, SceneObject* effect) {
  // Also where the template is a hidden part of its owner, but not behind a result.
  effect->Show(!isBattleOver);
  World::Destroy(effect, seconds);
  return effect;
}
}  // namespace

SceneObject* ShowEffect(const SceneObject* source, vec3 place, float seconds, const quat& turn) {
  return source ? ShowFor(seconds, World::Instantiate(source, place, turn)) : nullptr;
}

SceneObject* ShowEffectOn(SceneObject& wearer, const SceneObject* source, float seconds,
                          vec3 above) {
  if (!source) return nullptr;
  return ShowFor(seconds, World::Instantiate(source, wearer.Position() + above, kNoTurn, &wearer));
}

void Unfold(SceneObject* sign) {
  if (!sign) return;
  StopTweens(sign);  // it may be folding up, and would hide at the end
  sign->Show(true);
  sign->SetScale(0);
  ScaleTo(sign, 1, .35f).Ease(OutBack);
}

void FoldUp(SceneObject* sign) {
  if (!sign || !sign->IsVisible()) return;
  ScaleTo(sign, 0, .2f).Ease(InBack).Then(sign, [sign] { sign->Show(false); });
}

void ShowFlight(SceneObject* who, vec3 from) {
  Figure* figure = who ? who->Below<Figure>(true) : nullptr;
  if (figure) figure->FlyFrom(from);
}

void ShrinkBefore(SceneObject* body, float seconds) {
  // Heavy figures are drawn shrinking later than that, and at 0 not at all.
  constexpr float kShrinks = .6f, kTiny = .01f;
  ScaleTo(body, kTiny, kShrinks).Ease(Smooth).Delay(seconds - kVanishes);
}

SceneObject* AllBullet() { return World::Find("AllBullet"); }
