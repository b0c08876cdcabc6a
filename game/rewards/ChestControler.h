// The chest tab: gear chests cost gems, gold and gem chests are free, card chests need time or
// gems. Four card chests open at a time, eight for VIPs.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/foundation/tables/ReadChestData.h"

class Button;
class Image;
class Text;
struct ChestSaveData;

class ChestUnit : public Component {  // one chest on its shelf
 public:
  // set in the template
  Ref<Image> chest;
  Ref<Text> text;  // what is in it, or how long it takes
  Ref<Button> open;
  Ref<SceneObject> price, waiting;  // of card chests: gems to open it now; its turn has not come
  FIELDS(chest, text, open, Optional(price), Optional(waiting))
  OPERATIONS(Open)

  int64_t once_id = 0;
  int goldDimonsNumber = 0;  // what a gold or gem chest will give

  void SetData(const ChestSaveData& data, bool active);
  void SetTime();
  void Open();

 private:
  void OpenMoney(DataStruct::ChestType kind);
  void OpenCards(const ChestSaveData& data);
  bool is_active_ = false;
};

class ChestControler : public Component {
 public:
  static inline Ref<ChestControler> _instence;
  static constexpr int kGearPrice = 50;

  struct Section {
    Ref<SceneObject> place;  // parent of its chests
    Ref<SceneObject> unit;   // their template
    Ref<SceneObject> none;
    FIELDS(place, unit, none)
  };
  // set in the scene file
  Section gold, gems, cards;
  Ref<SceneObject> gear;
  Ref<Text> gearCount, goldDescription, gemDescription;
  FIELDS(gold, gems, cards, gear, gearCount, goldDescription, gemDescription)
  OPERATIONS(OnPropButton)

  void Created() override { _instence = this; }
  void Update() override;
  bool RefreshRedPoint();  // a chest can be opened
  void SetData();
  void OnPropButton();  // the first gear chest
  void OpenEquipChestQuit() { SetData(); }
  static void CountOpened();

 private:
  void Fill(const Section& section, DataStruct::ChestType kind);
  static std::vector<const ChestSaveData*> Held(DataStruct::ChestType kind);
  static std::string UntilMidnight();
  std::vector<Ref<ChestUnit>> units_;
};
