#include "game/stagemap/UIBossItem.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"

REGISTER(UIBossItem, Component)

void UIBossItem::SetValue(const char* name, vec4 value) {
  for (Figure* figure : object->AllBelow<Figure>(true)) figure->SetValue(name, value);
}

// It falls from the sky, the tile gives way under it and both come to rest.
void UIBossItem::BossDropAnimal() {
  object->SetLocalPosition({0, 30, 0});
  CallLater(&UIBossItem::BossDropEffect, 0.9f);
  const vec3 tile = map_obj->LocalPosition();
  Sequence()
      .Append(MoveTo(object, vec3(0), 1))
      .Insert(0.9f, MoveTo(map_obj, {tile.x, -5, tile.z}, 0.3f))
      .Append(MoveTo(object, vec3(0), 0.2f))
      .Append(MoveTo(map_obj, {tile.x, 0, tile.z}, 0.2f))
      .Ease(InOutBack);
  CallLater([this] { Get<Animator>()->Play("Idle"); }, 1.55f);
}

void UIBossItem::BossDropEffect() {
  Get<Animator>()->Play("Drop");
  if (bossdrop_effect) bossdrop_effect->Play();
}

Routine UIBossItem::BossDieAnimal() {
  Get<Animator>()->Play("Death");
  co_await Seconds(1.4f);
  StartRoutine(&UIBossItem::BossTwinkle);
  co_await Seconds(0.5f);
  World::Destroy(object);
}

Routine UIBossItem::BossTwinkle() {
  for (bool shown = false;; shown = !shown) {
    for (Figure* figure : object->AllBelow<Figure>(true)) figure->Enable(shown);
    co_await Seconds(0.03f);
  }
}
