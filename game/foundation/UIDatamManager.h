// What menu and battle share across scenes: the chosen tile, whether a battle runs, scene names,
// and the loading screen. It also answers what many screens ask alike about heroes, chests and
// rewards.
#pragma once
#include <memory>

#include "engine/object/Component.h"
#include "game/foundation/ReadDefenseRelateData.h"
#include "game/foundation/ReadRolesData.h"
#include "game/stagemap/SelectMapData.h"

class Image;
class Sprite;

enum class GameState { Waiting, Gaming };

// What a reward shows and how it is granted.
enum class AllResouresIcon {
  Diamond,
  Gold,
  Mattock,
  TacGuide,
  Box,
  Role,
  RoleFrag,
  RoleEq,
  Vip,
  GiftPack1
};

class UIDatamManager : public Component {
 public:
  using RoleType = DataStruct::RoleType;
  static inline Ref<UIDatamManager> _instance;

  std::shared_ptr<SelectMapData> Now_Select_Map =
      std::make_shared<SelectMapData>();  // one record once a battle began
  std::shared_ptr<SelectMapData> Last_Select_Map = std::make_shared<SelectMapData>();
  std::vector<int> Now_Location_Coordinate;  // the map's scroll place
  Ref<SceneObject> mapitem_root;             // where unused tiles wait
  GameState gameState = GameState::Waiting;
  bool is_restart = false;                // from the result screen into the same battle
  bool isShowChallenge = false;           // the menu opens the epic challenge again
  int passStage = 0;                      // when "rate us" was last offered
  bool is_entergame = false;              // a scene was entered through the loading screen
  std::vector<vec3> downFiveButtonImage;  // places of the menu's bars

  // set in the scene file
  FIELDS(mapitem_root)

  void Created() override;

  static std::string GetScenesName(DataStruct::PlayScene scene);
  static std::string GetDefenseScenesName(int index);
  void OpenLoad(const std::string& scene);
  void CloseLoad();
  void TriggerActivty();

  // Heroes, chests, stages
  const Sprite* GetRoleIcon(RoleType hero, int kind) const;  // 1 head, 2 and 3 by rank
  const Sprite* GetSkillEqIcon(int piece) const;
  const Sprite* GetSpriteByChestID(int chest) const;
  static std::string GetRoleName(RoleType hero);
  static std::string GetRoleOccupation(RoleType hero);
  void PlayRoleUp(RoleType hero);
  bool MapIsComplete(int stage) const;

  // The one place where a shown reward is granted and flies to its counter
  void GetRewardInter(AllResouresIcon kind, int id, int64_t number, bool isLimitPack);
  void RewardAnimMove(Image* icon, AllResouresIcon kind, int id, int64_t number, bool isLimitPack);
  static std::vector<DataStruct::DefenseStrengthData> RandomAttribute();  // one card of each kind

  static std::string ToDate(double seconds, int type);
  static std::string FormatDayTime(int seconds);
  static Color TurnColor(const std::string& html) { return ColorFrom(html); }
};
