// One hero among all that the squad screen offers: a tap puts him on the squad or takes him off.
// Who is not owned is unpainted plastic; who goes is darkened and ticked.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/menus/heroes/RoleChooseStruct.h"

class Text;

class RoleUnSelectItem : public Component {
 public:
  static constexpr float kScale = 0.78f;  // at rest

  // set in the template
  Ref<Image> bg_image, role_icon, quality_icon, gray_mask;
  Ref<Text> level_text;
  Ref<SceneObject> lock_icon, ban_icon, gougou_icon;  // must go, may not go, goes
  FIELDS(bg_image, role_icon, quality_icon, gray_mask, level_text, lock_icon, ban_icon, gougou_icon)
  OPERATIONS(Click, CancelSelectedEnd)

  int _index = 0;  // its place, from 1
  DataStruct::RoleType _roletype{};
  bool is_unlock = false;  // owned
  bool is_lockrole = false, is_bannedrole = false;
  bool is_seleced = false;

  void Started() override;
  void SetData(const RoleChooseStruct& data, int index);
  void Click();
  void SetSelected();
  void CancelSelected();
  void CancelSelectedEnd();  // at the end of its clip

 private:
  void ShowMarks();
};
