#include "game/menus/heroes/RoleIntroduction.h"

#include <fmt/format.h>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/HeroScreens.h"

REGISTER(RoleIntroduction, UIBase)

using namespace hero_screens;

void RoleIntroduction::Created() {
  _instance = this;
  layerType = LayerType::Scale;
}

void RoleIntroduction::OpenIntroductionPlane() {
  if (is_open_Iitroduction) return;
  is_open_Iitroduction = true;
  PlayClick();
  CancelCalls(&RoleIntroduction::WaitClose);
  ShowParts(true);
  _title->SetText("@RoleIntroductionTitle");
  _introduction_text->SetText(
      GetText("RoleDescription", fmt::format("RoleDescription{}", static_cast<int>(Hero()))));
  role_name->SetText(UIDatamManager::GetRoleName(Hero()));
  occupation->SetText(UIDatamManager::GetRoleOccupation(Hero()));
  portrait->sprite = UIDatamManager::_instance->GetRoleIcon(Hero(), UIDatamManager::Bust);
  OpenLayer();
}

void RoleIntroduction::CloseIntroductionPlane() {
  if (!is_open_Iitroduction) return;
  is_open_Iitroduction = false;
  PlayClick();
  CloseLayer();
  CallLater(&RoleIntroduction::WaitClose, 0.3f);
}

void RoleIntroduction::ShowParts(bool on) {
  for (const Ref<SceneObject>& part : {close_button, introduction_plane, introduction_plane_root})
    part->Show(on);
}
