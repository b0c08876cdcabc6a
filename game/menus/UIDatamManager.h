// What menu and battle share across scenes: the chosen tile, whether a battle runs, scene names,
// and the loading screen. It also answers what many screens ask alike about heroes, chests and
// rewards.
#pragma once
#include <memory>

#include "engine/object/Component.h"
#include "game/foundation/tables/PlayType.h"
#include "game/foundation/tables/RoleType.h"
#include "game/stagemap/SelectMapData.h"

namespace DataStruct {
struct DefenseStrengthData;
}
class Image;
class Sprite;
struct AnimatorGraph;
struct Reward;

enum class GameState { Waiting, Gaming };

// How offers and announcements number what they bring.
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

  // One record once a battle began.
  std::shared_ptr<SelectMapData> Now_Select_Map = std::make_shared<SelectMapData>();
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
  Ref<Image> logo;  // of the loading screen: one of the five, by edition and channel
  const Sprite *logoChana = nullptr, *logoNoChana = nullptr, *logoTolvar = nullptr,
               *logoKernyx = nullptr, *logoMirelo = nullptr;
  FIELDS(mapitem_root, logo, logoChana, logoNoChana, logoTolvar, logoKernyx, logoMirelo)

  void Created() override;
  void Started() override;

  static std::string GetScenesName(DataStruct::PlayScene scene);
  static std::string GetDefenseScenesName(int index);
  void OpenLoad(const std::string& scene);
  bool IsLoading() const;  // until the new scene is seen
  Routine CloseLoad();
  void TriggerActivty();

  // Heroes, chests, stages
  enum IconCut { Head = 1, Portrait, Bust };  // the last two show his rank
  const Sprite* GetRoleIcon(RoleType hero, int kind) const;
  static std::string PortraitName(RoleType hero, RoleType otherwise);  // otherwise: for no hero
  static std::string RankSuffix(RoleType hero);
  // What he wears and carries now; with a kind: from the detailed set, for screens that show him
  // large.
  static std::vector<const SceneObject*> GetRoleModel(RoleType hero);
  static std::vector<const SceneObject*> GetRoleModel(RoleType hero, int kind);
  static const AnimatorGraph* GetRoleModelAnimatorControl(RoleType hero);
  const Sprite* GetSkillEqIcon(int piece) const;
  const Sprite* GetSpriteByChestID(int chest) const;
  static std::string GetRoleName(RoleType hero);
  static std::string GetWeaponName(RoleType hero, int level);
  static std::string GetRoleOccupation(RoleType hero);
  void PlayRoleUp(RoleType hero);
  bool MapIsComplete(int stage) const;

  // A shown reward is granted and flies to where it is kept
  static void GetRewardInter(const Reward& reward);  // granted, with its sound
  static void RewardAnimMove(SceneObject* icon, const Reward& reward);
  static std::vector<DataStruct::DefenseStrengthData> RandomAttribute();  // one card of each kind

  // Small tools of screens
  static void AddTriggersListener(SceneObject* button, bool is_Light, bool is_destroy = false);
  static bool IsFullScreen();                                 // a tall screen
  static void SetUIPostion(SceneObject* object, int number);  // so many units higher
  static std::string ToDate(double seconds, int type);
  static std::string FormatDayTime(int seconds);
  static Color TurnColor(const std::string& html);  // clear black for a text that is no colour

 private:
  const Sprite* LogoOfThisBuild() const;
};

inline SelectMapData& ChosenStage() { return *UIDatamManager::_instance->Now_Select_Map; }
