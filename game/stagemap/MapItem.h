// One tile of the map. Locked tiles are unpainted plastic, open ones glow, cleared ones can be dug
// for treasure. The board adds this component to a bare tile; all that stands on it is made here.
//   MapItem.cpp       what it shows, what a tap does, how it changes after a battle
//   MapItem_Dig.cpp   digging
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/PlayType.h"
#include "game/foundation/tables/RewardData.h"
#include "game/stagemap/StageStruct.h"

class Figure;
class UIBossItem;

class MapItem : public Component {
 public:
  // Its stage
  int chpter_ID = 0, map_ID = 0;
  int map_BossPoint = 0, map_BossID = 0;
  StagePoint Coordinate;
  int _type = 0;
  int Last_ID = 0;  // the stage before it on its line
  std::vector<int> _line_id;
  DataStruct::PlayScene _index{};
  DataStruct::PlayType scence_pattern{};
  int _road_index = 0;  // on its sign; of a boss: which one of the line

  // Its state
  bool is_Unlock = false;
  bool is_clearance = false;      // a dig site
  bool is_supermap = false;       // survival
  bool is_passstage = false;      // whoever passes it has passed the chapter
  bool is_cliking = false;        // chosen
  bool is_click_mappalne = true;  // the tutorial lets it be tapped
  bool is_mapboss_color = false;  // off: one sees from afar, in full colour, who waits there

  // What stands on it
  Ref<Figure> temp_MapProp_UP, temp_MapProp_Down;
  Ref<SceneObject> temp_MapProp_RoadSign;
  Ref<UIBossItem> temp_MapBoss_Down, temp_OldBoss;
  Ref<SceneObject> temp_MapClickEffect, temp_MapSurroundEffect;
  Ref<SceneObject> temp_MiningEffect, temp_Mining_Eq_Effect, temp_Mining_Gift_Effect;
  Ref<SceneObject> temp_MiningBox;

  void SetData(const StageStruct& stage, const MapPreferStruct& art, const StageMode& mode);
  void UpdateMapState();  // the profile has changed under it
  void WriteRoadSign();
  void SurperMapCoinDisplay();  // on a survival tile, while today's sweep waits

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
  void ReadState();
  SceneObject* Attach(const SceneObject* source, float height, float turn = 0);
  void GetEffects();
  void PostGuard();
  void GetRoadSign();
  void GetMapModel(const StageMode& mode);
  Figure* GetProp(const std::vector<std::string>& models, int index);
  static int ArrayCrossover(int index, int count);
  UIBossItem* GetMapBossModel(int boss);
  void GetHighestPoint() const;

  std::vector<Figure*> Painted() const;
  void UpdataMapState(bool unlocked, bool cleared, bool survival);
  void MapTwinkle(bool off);
  void Blend(float transition);
  Routine Excessive();

  void ClickAnimal();
  void OfferCloudBackup() const;
  void Mark(bool chosen);

  void GetOldBossMode(int stage);
  void BossDieAnimal();
  void BossDropAnimal();

  void BeginDig();
  void Strike();
  Routine MiningAnimal();
  Routine TenMiningAnimal();
  static std::vector<DataStruct::RewardData> DrawFinds(int shovels);
  static DataStruct::RewardData GetMiningData();
  SceneObject* GetMiningBox(const DataStruct::RewardData& find);
  static void PlayMiningSound(const DataStruct::RewardData& find);
  static void OpenRewardPlane(const DataStruct::RewardData& find);
  void DestroyMiningBox();

  MapPreferStruct _this_MapPreferStruct;
  vec3 scale_{1};          // at rest
  bool temp_same = false;  // offers the same as the tile chosen before
};
