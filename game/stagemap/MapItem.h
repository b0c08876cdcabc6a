// One tile of the map. Locked tiles are unpainted plastic, cleared ones can be dug for treasure.
//   MapItem.cpp       what it shows, what a tap does
//   MapItem_Dig.cpp   digging
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/RewardData.h"
#include "game/stagemap/StageStruct.h"

class Figure;
class Particles;
class UIBossItem;

class MapItem : public Component {
 public:
  // set in the template
  Ref<Figure> tile, up, down, sign;
  Ref<SceneObject> marker, glow;  // chosen; open
  Ref<SceneObject> coin;          // survival: today's rewards wait
  Ref<Particles> digging, treasure;
  FIELDS(tile, up, down, sign, marker, glow, coin, digging, treasure)

  StageStruct stage;
  int _road_index = 0;  // on its sign
  bool is_Unlock = false;
  bool is_clearance = false;      // a dig site
  bool is_supermap = false;       // survival
  bool is_passstage = false;      // whoever passes it has passed the chapter
  bool is_cliking = false;        // chosen
  bool is_click_mappalne = true;  // the tutorial lets it be tapped

  void SetData(const StageStruct& data, const MapPreferStruct& art, const StageMode& mode);
  void Number(int index);  // writes the sign
  void Click();
  void Select();     // with its marker, and the panel's offer
  void ClickData();  // it is the one that the begin panel offers
  void UpdataClickState();

  void MapExcessiveAnimtion();  // newly opened: gets its colours
  void BossReplaceAnimal();     // its boss was beaten

  // A dig of one or ten shovels, which are spent already
  void InitMiningAnimal();
  void InitTenMiningAnimal();

 private:
  void ShowState();
  void Wash(float gray, Color tint);
  void Paint(const char* value, vec4 to);
  void MapTwinkle(bool off);
  void OfferCloudBackup();
  UIBossItem* MakeBoss(int boss);
  void GetOldBossMode(int stageId);
  void BossDieAnimal();
  void BossDropAnimal();
  void BeginDig(void (MapItem::*unearth)());
  void Shake();
  void MiningAnimal();
  void TenMiningAnimal();
  SceneObject* GetMiningBox(const DataStruct::RewardData& find);
  void OpenRewardPlane(const DataStruct::RewardData& find);

  MapPreferStruct art_;
  Ref<UIBossItem> boss_, oldBoss_;
  Ref<SceneObject> box_;
  vec3 scale_{1};
};
