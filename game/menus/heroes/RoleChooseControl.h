// Before a battle with a limit: who goes. The squad above, all heroes below, and what waits for
// them on the platform in front. Every change goes straight into the profile's remembered squad,
// also when the screen is closed without a fight.
//   RoleChooseControl.cpp           choosing
//   RoleChooseControl_Preview.cpp   the stage: its name, its monsters, its stars
#pragma once
#include <vector>

#include "engine/time/Tween.h"
#include "game/foundation/tables/RoleType.h"
#include "game/foundation/ui/UIBase.h"
#include "game/menus/heroes/RoleChooseStruct.h"

class Animator;
class Button;
class RoleSelectedItem;
class RoleUnSelectItem;
class Sprite;
class Text;

class RoleChooseControl : public UIBase {
 public:
  using RoleType = DataStruct::RoleType;
  static inline Ref<RoleChooseControl> _instance;
  static constexpr int selected_number = 5;   // places in the squad's row
  static constexpr int unselect_number = 20;  // cells made in advance

  // set in the scene file
  std::vector<RoleType> _ban_role_list;   // shown, but may not go
  std::vector<RoleType> _lock_role_list;  // stand first and cannot be taken out
  Ref<Text> top_tip_1;                    // the stage: "-11" after the badge, or its boss
  Ref<Text> top_tip_2, top_tip_3, fight_text;
  Ref<Image> alaibo_tip;                 // the chapter's badge
  std::vector<const Sprite*> _alb_list;  // badges, from chapter 1001 on
  Ref<Button> close_button, begin_button;
  Ref<SceneObject> bg_selected_obj, selected_obj, unselect_obj;  // templates, each in its row
  Ref<SceneObject> gemInadequate_plane;                          // a warning that rises and sinks
  Ref<SceneObject> model_root;                                   // the monsters stand on it
  Ref<SceneObject> platform;                                     // its edge in front of them
  std::vector<Ref<Animator>> difficulty_list;                    // stars
  Ref<Text> difficulty_reward_tip;
  FIELDS(_ban_role_list, _lock_role_list, top_tip_1, top_tip_2, top_tip_3, fight_text, alaibo_tip,
         _alb_list, close_button, begin_button, bg_selected_obj, selected_obj, unselect_obj,
         gemInadequate_plane, model_root, platform, difficulty_list, difficulty_reward_tip)
  OPERATIONS(ChooseRoleEnd, CloseRoleChoosePlane, Notuch, DifficultyAnimtion)

  bool is_choose_finish = false;  // the map reads and clears it
  int unlock_number = 4;          // how many may go
  std::vector<RoleType> _selected_role_list;
  std::vector<Ref<RoleSelectedItem>> selected_list;  // their cards, in the same order
  std::vector<RoleChooseStruct> unselect_data_list;  // all heroes, as their cells stand

  void Created() override;
  void OpenRoleChoosePlane(int _unlock_number);
  void CloseRoleChoosePlane();
  void Selected(RoleType role_type);
  void CancelSelected(RoleType role_type);
  void ChooseRoleEnd();  // to battle

  bool GetRoleSelectState(RoleType role_type) const;
  bool ISBanRole(RoleType role_type) const;
  bool ISLockRole(RoleType role_type) const;

  // For whoever leads the player
  SceneObject* GetUnSelected(int _index) const;  // a cell, from 0; or none
  void Notuch(int _type);     // only that cell (from 1) takes touches; -1: only the fight button
  void DifficultyAnimtion();  // the stars open or close, one by one

  void UpModelData();                          // another tile was chosen
  static std::string GetLuoMaStr(int _index);  // "X" to "XX"; empty for others

 private:
  enum Warning { kNobody = 1, kFull };

  void UseRememberedSquad();
  void SetData();
  void ListHeroes();
  void ClearCards();
  RoleSelectedItem& AddSlot(RoleType hero);
  RoleUnSelectItem* CellOf(RoleType hero) const;
  void InadequateAnimal(Warning type);
  static int Rate();  // the chosen tile, for the squad as it is now

  void UpRoleChooseTitle();
  void UpGuaiWuModel();
  void GuaiWuDrop();
  void LiftMonsters(float height);
  void BossDropBegin();
  void BossDropEnd();
  Routine ShowStars();

  std::vector<Ref<RoleSelectedItem>> bg_selected_list;
  std::vector<Ref<RoleUnSelectItem>> unselect_list;
  int _last_difficulty = 0;  // stars that are open
  TweenHandle drop_;
};
