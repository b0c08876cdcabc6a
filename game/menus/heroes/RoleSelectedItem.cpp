#include "game/menus/heroes/RoleSelectedItem.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/RoleChooseControl.h"
#include "game/profile/RolesDataManage.h"

REGISTER(RoleSelectedItem, Component)

void RoleSelectedItem::SetData(DataStruct::RoleType role_type, bool holds, bool compulsory,
                               bool usable) {
  _roletype = role_type;
  is_roldata = holds;
  is_lockrole = compulsory;
  is_unlock = usable;
  role_plane->Show(usable && holds);
  empty_plane->Show(!role_plane->IsOn());
  empty_lock->Show(!usable);
  if (!role_plane->IsOn()) return;

  const RolesDataManage& heroes = Heroes();
  const RolesDataSave& hero = *heroes.GetRoleDataByType(role_type);
  role_lock->Show(compulsory);
  bg_image->color = WindowOfRank(hero._role_rank);
  role_icon->sprite = UIDatamManager::_instance->GetRoleIcon(role_type, UIDatamManager::Bust);
  level_text->SetText("LV" + std::to_string(hero._role_level));
  ShowRoleQuality(*quality_icon, heroes.GetRoleStaticData(role_type).Rarity);
  ToolControler::AddTriggersListener(object, false, false, true);
}

void RoleSelectedItem::Click() {
  if (!is_unlock || !is_roldata || is_lockrole || is_destory) return;
  PlayClick();
  RoleChooseControl::_instance->CancelSelected(_roletype);
}

void RoleSelectedItem::Play(const char* state) { Get<Animator>()->Play(state); }
void RoleSelectedItem::OpenSelected() { Play("OpenSelected"); }
void RoleSelectedItem::OpenSelectedEnd() { Play("None"); }

void RoleSelectedItem::CancelSelected() {
  is_destory = true;
  Play("CancelSelected");
}

void RoleSelectedItem::DestroyThis() { World::Destroy(object); }
