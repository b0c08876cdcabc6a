/*
 * Fills one hero card from the player's saved heroes and the static hero data, or turns it into an
 * empty place. Both ways set `hero`, which decides whether Choose reports anything.
 */
#include "game/menus/HeroCell.h"

#include "engine/content/Load.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/UIDatamManager.h"
#include "game/profile/RolesDataManage.h"

REGISTER(HeroCell, Component)

void HeroCell::Show(DataStruct::RoleType type) {
  hero = type;
  card->Show(true);
  tick->Show(false);
  const RolesDataManage& heroes = *RolesDataManage::_instance;
  const RolesDataSave* saved = heroes.GetRoleDataByType(type);
  const bool owned = heroes.IsRoleUnLock(type);
  head->sprite = UIDatamManager::_instance->GetRoleIcon(type, 1);
  head->SetMaterial(owned ? nullptr : Load<Material>("ui/grey"));
  window->SetSprite(!owned                  ? "ui/window/off"
                    : saved->_role_rank > 0 ? "ui/window/epic"
                                            : "ui/window/common");
  level->SetText(owned ? "LV" + std::to_string(saved->_role_level) : "LV??");
  rarity->object->Show(owned);
  rarity->SetSprite("ui/rarity/" + std::to_string(heroes.GetRoleStaticData(type).Rarity));
}

void HeroCell::Empty(bool usable) {
  hero = {};
  card->Show(false);
  locked->Show(!usable);
}

void HeroCell::Tick(bool on) { tick->Show(on); }
