#include "game/menus/Activity.h"

#include "engine/object/World.h"
#include "game/foundation/BattleEnd.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/start/LoadingScene.h"
#include "game/services/ServiceCards.h"

// A battle that is paused, asks something or shows its result waits for the player like a menu.
Program::Activity ActivityOfGame() {
  const UIDatamManager* menu = UIDatamManager::_instance;
  const LoadingScene* title = LoadingScene::_instance;
  if (IsAskedByService() || (title && title->IsAsking())) return Program::Activity::Waiting;
  const bool isTitle = World::SceneName().empty() || World::SceneName() == "Loding";
  if (isTitle || !menu || menu->IsLoading()) return Program::Activity::Loading;
  return menu->gameState == GameState::Gaming && Time::scale > 0 && !isBattleOver
             ? Program::Activity::Battle
             : Program::Activity::Waiting;
}
