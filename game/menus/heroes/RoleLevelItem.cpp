#include "game/menus/heroes/RoleLevelItem.h"

#include <fmt/format.h>

#include "engine/content/Load.h"
#include "engine/platform/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/HeroScreens.h"
#include "game/menus/heroes/RoleDetails.h"

REGISTER(RoleLevelItem, Component)

using namespace hero_screens;

namespace {
std::string WeaponName(int level) {
  const auto& row = ReadRolesData::_instance->GetRoleDataByLevel(Hero(), level, Row().Rank);
  return UIDatamManager::GetWeaponName(Hero(), row.Weapon_Level);
}
}  // namespace

void RoleLevelItem::SetData(bool is_init) {
  const int present = Row().Level;
  is_Unlock = present >= level;
  ReadGains();
  if (level == (is_init ? present + 1 : present))
    RoleDetails::_instance->next_up_isweapon = is_Weapon;
  ShowFace(level == present);
  Write("等级", fmt::format("LV{}", level));
  if (is_Weapon)
    ShowWeapon();
  else
    ShowAttributes();
}

void RoleLevelItem::ReadGains() {
  is_Weapon = false;
  weapon_level = 0;
  attributes_list.clear();
  for (const auto& [kind, gain] : Heroes().GetLevelDis(Hero(), level)) {
    if (kind == AttributeUI::Weapon) {
      is_Weapon = true;
      weapon_level = gain;
    } else if (kind == AttributeUI::Health || kind == AttributeUI::Power) {
      attributes_list.push_back({kind, gain});
    }
  }
}

void RoleLevelItem::ShowFace(bool isPresent) {
  if (temp_obj) temp_obj->Show(false);
  if (is_Weapon)
    temp_obj = is_Unlock ? level_weapon_Unlock : level_weapon_Lock;
  else
    temp_obj = is_Unlock ? level_attribute_Unlock : level_attribute_Lock;
  temp_obj->Show(true);
  if (!is_Unlock) return;
  Image& plate = *temp_obj->Get<Image>();
  plate.sprite = isPresent ? present_sprite : reached_sprite;
  plate.OwnMaterial().SetFloat("_X", 1);
}

void RoleLevelItem::ShowWeapon() {
  Write("类型提示", Hero() == DataStruct::RoleType::Role_Magicboy ? "@Pet" : "@Weapon");
  Write("武器名", WeaponName(level));
  const std::string path = fmt::format("UI/Weapon/{:03}_{:02}_{:02}", static_cast<int>(Hero()),
                                       weapon_level, Row().Rank > 0 ? 2 : 1);
  const Sprite* picture = Load<Sprite>(path);
  if (!picture) return Error("RoleLevelItem", "读取武器图片出错{}", path);
  Image& weapon = *temp_obj->Child("武器")->Get<Image>();
  weapon.sprite = picture;
  weapon.OwnMaterial().SetFloat("_BlackOrWhite", is_Unlock ? 0 : 1);
}

void RoleLevelItem::ShowAttributes() {
  Write("类型提示", "@Attribute");
  const auto& icons = is_Unlock ? attribute_sprite_Unlock : attribute_sprite_Lock;
  for (size_t i = 0; i < icons.size(); i++) {
    SceneObject& line = *temp_obj->Child(fmt::format("属性/属性{}", i + 1));
    line.Show(i < attributes_list.size());
    if (!line.IsOn()) continue;
    const AttributeUI& gain = attributes_list[i];
    line.Child("图标")->Get<Image>()->sprite = icons[gain.type - AttributeUI::Health];
    line.Child("值")->Get<Text>()->SetText(
        "+" + ToolControler::UnitConversion(static_cast<float>(gain.number), 4));
  }
}

void RoleLevelItem::Write(const char* child, std::string text) const {
  temp_obj->Child(child)->Get<Text>()->SetText(std::move(text));
}

void RoleLevelItem::InitRoleLevelItemState() {
  StopAllRoutines();
  if (temp_obj) temp_obj->Show(false);
  object->Show(false);
}

Routine RoleLevelItem::StreamerAnimation() {
  co_await Seconds(0.3f);
  float speed = 0;
  for (float place = 0.4f; place > -1;) {
    speed += 0.055f;
    place -= ((speed + 1) / 10) * ((speed + 1) / 10);
    temp_obj->Get<Image>()->OwnMaterial().SetFloat("_X", place);
    co_await Seconds(0.016f);
  }
  temp_obj->Get<Image>()->OwnMaterial().SetFloat("_X", 1);
}
