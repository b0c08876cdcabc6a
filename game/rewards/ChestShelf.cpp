#include "game/rewards/ChestShelf.h"

#include <map>

#include "engine/object/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/rewards/ChestDataManage.h"

REGISTER(ChestShelf, Component)

void ChestShelf::Enabled() {
  std::map<int, int> owned;  // how many of each kind
  for (const ChestSaveData& chest : ChestDataManage::_instance->_save_data) owned[chest._chest_id]++;
  for (const Ref<SceneObject>& cell : places_) World::Destroy(cell);
  places_.clear();
  for (const auto& [chest, count] : owned) {
    SceneObject* cell = World::Instantiate(place, object);
    cell->Show(true);
    cell->Child("Picture")->Get<Image>()->SetSprite("UI/公用/宝箱/" + std::to_string(chest));
    cell->Child("Amount")->Get<Text>()->SetText("X" + std::to_string(count));
    places_.push_back(cell);
  }
}
