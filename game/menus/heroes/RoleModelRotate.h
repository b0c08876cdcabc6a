// Turns the toy on a hero's page: under the finger, or by itself once its button is pressed.
#pragma once
#include "engine/ui/Pointer.h"

class RoleModelRotate : public Component {
 public:
  static inline Ref<RoleModelRotate> _instance;

  // set in the scene file
  Ref<PointerEvents> rotate_touch_area;
  bool IsAllowRotate = true;
  FIELDS(rotate_touch_area, IsAllowRotate)
  OPERATIONS(OpenAutomaticRotate)

  Ref<SceneObject> role_model;
  bool is_Rate = false;  // the pointer is over the toy
  bool IsAutomaticRotate = true;

  void Created() override;
  void InitRoleRotate(SceneObject* model);
  void InitRoleRotateValue();  // he faces the player again
  void PointerEnter() { is_Rate = true; }
  void PointerExit() { is_Rate = false; }
  void OpenAutomaticRotate();

 private:
  void Rotate(ui::GuiEvent event);

  vec2 touchFirst{0}, touchSecond{0};  // where the drag was and where it is; 0: none has begun
};
