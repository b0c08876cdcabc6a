#include "game/menus/heroes/RoleModelRotate.h"

#include "game/menus/heroes/HeroScreens.h"

REGISTER(RoleModelRotate, Component)

namespace {
constexpr float kDegreesAUnit = 0.5f, kDegreesAnEvent = 0.3f;
}

void RoleModelRotate::Created() {
  _instance = this;
  rotate_touch_area->enter.Add(this, &RoleModelRotate::PointerEnter);
  rotate_touch_area->exit.Add(this, &RoleModelRotate::PointerExit);
  ui::onGui.Add(this, &RoleModelRotate::Rotate);
}

void RoleModelRotate::InitRoleRotate(SceneObject* model) {
  role_model = model;
  IsAutomaticRotate = false;
  rotate_touch_area->object->Show(true);
}

void RoleModelRotate::InitRoleRotateValue() {
  if (IsAllowRotate && role_model) role_model->SetLocalEuler({0, 180, 0});
}

void RoleModelRotate::OpenAutomaticRotate() {
  PlayClick();
  IsAutomaticRotate = !IsAutomaticRotate;
}

void RoleModelRotate::Rotate(ui::GuiEvent event) {
  if (!IsAllowRotate || !role_model) return;
  if (!is_Rate || event == ui::GuiEvent::Up) touchFirst = touchSecond = vec2(0);
  if (!is_Rate && IsAutomaticRotate) role_model->Turn(kUp, kDegreesAnEvent);
  if (!is_Rate || event != ui::GuiEvent::Drag) return;
  touchSecond = ui::PointerPosition();
  if (touchFirst != vec2(0)) role_model->Turn(kUp, (touchFirst.x - touchSecond.x) * kDegreesAUnit);
  touchFirst = touchSecond;
}
