/*
 * Sends a plane across the display while a battle is played and this object is visible.
 * AirPlaneAnimal picks a way at random, clones the template and moves it; at the end of the way,
 * or when this is disabled, DestroyAirPlane removes what the list holds.
 */
#include "game/battle/hud/AirDropControl.h"

#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "engine/time/Tween.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/UIDatamManager.h"

REGISTER(AirDropControl, Component)

namespace {

constexpr float kFlight = 12;  // seconds

struct Way {
  vec3 from, to;
  float turn;  // degrees
};
// The drawing heads for 45 degrees, so turn is the way's own direction less 45: from left to right
// 0 - 45 = -45, from right to left 180 - 45 = 135.
const std::vector<Way> kWays = {{{-2000, -2000, 0}, {2000, 2000, 0}, 0},
                                {{2000, 2000, 0}, {-2000, -2000, 0}, 180},
                                {{2000, -2000, 0}, {-2000, 2000, 0}, 90},
                                {{-2000, 0, 0}, {2000, 0, 0}, -45},
                                {{2000, 0, 0}, {-2000, 0, 0}, 135}};

}  // namespace

void AirDropControl::AirPlaneAnimal() {
  const UIDatamManager* menu = UIDatamManager::_instance;
  if (!menu || menu->gameState != GameState::Gaming || !object->IsVisible()) return;
  EffectSoundManager::PlaySingleMusic(EffectSoundType::运输机);
  const Way& way = Chance::Pick(kWays);
  SceneObject* plane = World::Instantiate(airplane_animal_obj, airplane_animal_parent);
  plane->SetScale(1);
  plane->SetLocalPosition(way.from);
  plane->SetLocalEuler({0, 0, way.turn});
  plane->Show(true);
  airplane_animal_list.push_back(plane);
  MoveTo(plane, way.to, kFlight).Then(this, [this] { DestroyAirPlane(); });
}

void AirDropControl::DestroyAirPlane() {
  for (SceneObject* plane : airplane_animal_list)
    if (plane) World::Destroy(plane);
  airplane_animal_list.clear();
}
