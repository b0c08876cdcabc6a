// Before a battle with a limit: who goes. The squad above, all heroes below, and what waits for
// them on the stage in front. What is chosen here is the profile's remembered squad.
#pragma once
#include <vector>

#include "game/foundation/ReadRolesData.h"
#include "game/foundation/UIBase.h"

class Figure;
class HeroCell;
class NewFightButton;
class Text;

class RoleChooseControl : public UIBase {
 public:
  using RoleType = DataStruct::RoleType;
  static inline Ref<RoleChooseControl> _instance;

  // set in the scene file
  Ref<Text> top_tip_1;                       // "2 - 11"
  std::vector<Ref<HeroCell>> selected_list;  // five places
  Ref<SceneObject> unselect_obj;             // template of the others
  Ref<SceneObject> gemInadequate_plane;      // a notice that rises and sinks
  Ref<Text> notice;
  Ref<NewFightButton> difficulty;
  Ref<SceneObject> model_root;  // its children: five figures
  Ref<SceneObject> menu;        // steps back meanwhile
  FIELDS(top_tip_1, selected_list, unselect_obj, gemInadequate_plane, notice, difficulty,
         model_root, menu)
  OPERATIONS(ChooseRoleEnd, CloseRoleChoosePlane)

  bool is_choose_finish = false;  // the map reads and clears it
  int unlock_number = 4;          // how many may go
  std::vector<RoleType> _selected_role_list;

  void Created() override { _instance = this; }
  void Started() override;
  void OpenRoleChoosePlane(int _unlock_number);
  void Selected(RoleType hero);
  void CancelSelected(RoleType hero);
  void ChooseRoleEnd();
  void CloseRoleChoosePlane();
  void UpModelData();  // another tile was chosen

 private:
  void Toggle(RoleType hero);
  void UseRememberedSquad();
  void ShowSquad();
  void ShowHeroes();
  void UpRoleChooseTitle();
  void InadequateAnimal(const char* text);
  void GuaiWuDrop();
  void Rate(bool atOnce);
  void ShowMenu(bool on);
  void HideBoard();
  bool IsSelected(RoleType hero) const;
  std::vector<Ref<HeroCell>> unselect_list;
};
