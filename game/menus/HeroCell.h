// A hero as a small card: head, level, rank, quality. Grey while he is not owned.
#pragma once
#include "engine/object/Event.h"
#include "game/foundation/ReadRolesData.h"

class Image;
class Text;

class HeroCell : public Component {
 public:
  // set in the template
  Ref<Image> window, head, rarity;
  Ref<Text> level;
  Ref<SceneObject> card;    // all of it; what lies under it shows in an empty place
  Ref<SceneObject> tick;    // chosen
  Ref<SceneObject> locked;  // under the card: this place cannot be used
  FIELDS(window, head, rarity, level, card, tick, locked)
  OPERATIONS(Choose)

  Event<DataStruct::RoleType> chosen;
  DataStruct::RoleType hero{};  // None: an empty place

  void Show(DataStruct::RoleType type);
  void Empty(bool usable);
  void Tick(bool on);
  void Choose() {
    if (hero != DataStruct::RoleType{}) chosen(hero);
  }
};
