// The page of one hero: the toy itself, what each level brings, what he wears, and ONE button: the
// next step. The page pays nothing itself; it asks the store of heroes and shows what came of it.
// RoleDetails.cpp fills it, RoleDetails_Grow.cpp takes the steps.
#pragma once
#include <vector>

#include "game/foundation/tables/RoleType.h"
#include "game/foundation/ui/UIBase.h"

class Button;
class Particles;
class RoleEquip;
class RoleIcon;
class RoleLevelItem;
class RoleModelControl;
class Sprite;
class Text;
enum class Shortage;

class RoleDetails : public UIBase {
 public:
  static inline Ref<RoleDetails> _instance;

  // set in the scene file
  Ref<SceneObject> roledetails_plane;
  Ref<CanvasGroup> roster;  // the packs, which make way for the page
  Ref<RoleIcon> role_icon;
  Ref<Text> role_name, role_description, blood_text, attack_text;
  Ref<Image> role_window;  // behind the toy
  Ref<SceneObject> role_model_parent;
  Ref<Particles> level_effect, advanced_effect;
  Ref<SceneObject> roledetails_level_parent, roledetails_level_obj;  // of the rows; their template
  std::vector<Ref<RoleEquip>> role_equips;
  Ref<Button> up_button, upquality_button;  // a level, a rank
  Ref<SceneObject> finished;                // in their place at the very top
  Ref<SceneObject> arrow_Tip, gemInadequate_plane;
  const Sprite *diamond_Sprite = nullptr, *coin_Sprite = nullptr, *tactical_Sprite = nullptr;
  FIELDS(roledetails_plane, roster, role_icon, role_name, role_description, blood_text, attack_text,
         role_window, role_model_parent, level_effect, advanced_effect, roledetails_level_parent,
         roledetails_level_obj, role_equips, up_button, upquality_button, finished, arrow_Tip,
         gemInadequate_plane, diamond_Sprite, coin_Sprite, tactical_Sprite)
  OPERATIONS(CloseRoleDetailsPlane, UpRoleLevel, RoleUpQuality)

  std::vector<Ref<RoleLevelItem>> level_list;  // from level 1 on
  Ref<RoleModelControl> temp_rolemodel;        // the toy that is shown
  bool next_up_isweapon = false;               // the rows tell: the level just reached brings one
  bool is_up_weapon = false;                   // the toy is changing it
  float deviation = 0;                         // where the rows are going

  void Created() override;
  void OpenRoleDetailsPlane();
  void CloseRoleDetailsPlane();
  void PutAway();  // closes it without a sound
  void UpRoleLevel();
  void RoleUpQuality();
  void AdvancedLevelAnCenter();  // the list has turned over: everything tells of the new rank
  void UpdataRoleIcon();
  void UpdataValues();
  void PlayRoleUp(DataStruct::RoleType hero);
  void GemInadequateAnimal(Shortage what);  // says what is missing

 private:
  void SetData();
  void GetText();
  void ChangeLanguage();
  void ShowRoster(bool on);
  void DestroyRows();
  void FillRows(bool is_init);
  void UpdataUpButtonState();
  void UpdataButtonState(Button& button) const;
  void UpdataRoleBlood();
  void UpdataRoleModel();
  void UpdateEquip();
  void LevelLocation(int level, bool is_init);
  float ScrollPlace() const;
  void JumpToLevel();
  void ToMove();

  void ShowLevelReached(int level);
  void Rejoice();
  void CloseUpWeapon();
  Routine AdvancedAnEnter();
  void EndAdvance();

  int shownRank_ = 0, shownWeapon_ = 0;  // of the rows and of the toy
};
