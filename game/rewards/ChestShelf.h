// The chests that the player owns, as they stand on the chest tab.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class ChestShelf : public Component {
 public:
  Ref<SceneObject> place;  // template of a cell
  FIELDS(place)
  void Enabled() override;

 private:
  std::vector<Ref<SceneObject>> places_;
};
