/*
 * Fills one row of the level list for the hero in RoleControl, either as a weapon or as gains in
 * health and power. RoleDetails makes the rows, calls SetData on each with its level, and after a
 * level-up reads is_Weapon and starts the sheen on the row reached.
 */
#include "game/menus/RoleLevelItem.h"

#include <fmt/format.h>

#include "engine/content/Load.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/ToolControler.h"
#include "game/foundation/UIBase.h"
#include "game/menus/RoleControl.h"
#include "game/profile/RolesDataManage.h"

REGISTER(RoleLevelItem, Component)

namespace {
// Parts of keys into the text table, not words for the screen, so they must not be translated. The
// index is RoleType minus one.
constexpr const char* kWeaponNames[] = {"机枪兵武器", "医务兵武器", "狙击手武器", "火箭手武器",
                                        "霰弹兵武器", "工兵武器",   "厨师武器",   "侦察兵武器",
                                        "猎人武器",   "通信兵武器", "忍者武器",   "游戏者武器",
                                        "冰冻兵武器", "魔法师武器"};
// The values are the keys of the map that GetLevelDis returns, so the numbering from 1 must stay.
enum Gain { WeaponLevel = 1, Health, Power };

std::string Added(int64_t gain) {
  return "+" + ToolControler::UnitConversion(static_cast<float>(gain), 4);
}
}  // namespace

void RoleLevelItem::SetData(int newLevel) {
  level = newLevel;
  const RolesDataManage& heroes = *RolesDataManage::_instance;
  const DataStruct::RoleType hero = RoleControl::_instance->Now_Role_Type;
  const RolesDataSave& saved = *heroes.GetRoleDataByType(hero);
  const Map<int, int64_t> gains = heroes.GetLevelDis(hero, level);
  // The present level is also a reached one, so "now" is tested first. At saved level 5, row 5 is
  // "now", rows 1 to 4 are "on" and row 6 is "off".
  const bool reached = saved._role_level >= level, now = saved._role_level == level;
  Get<Image>()->SetSprite(now       ? "ui/level/row/now"
                          : reached ? "ui/level/row/on"
                                    : "ui/level/row/off");
  UIBase::AddCompents(object)->alpha = reached ? 1 : 0.75f;
  number->SetText(std::to_string(level));

  is_Weapon = gains.Contains(WeaponLevel);
  weapon_side->Show(is_Weapon);
  attribute_side->Show(!is_Weapon);
  // A weapon row ends early: gains in health or power at the same level are not shown.
  if (is_Weapon) {
    const int type = static_cast<int>(hero);
    const auto weaponLevel = static_cast<int>(gains.At(WeaponLevel));
    weapon_kind->SetText(hero == DataStruct::RoleType::Role_Magicboy ? "@Pet" : "@Weapon");
    weapon_name->SetText(
        GetText("武器名", fmt::format("{}{}名称", kWeaponNames[type - 1], weaponLevel)));
    // Type 3 with weapon level 2 gives "UI/Weapon/003_02_02" once the hero has a rank, and
    // "003_02_01" before. The rank is the present one, so a rank-up changes the pictures in all
    // his weapon rows.
    weapon->SetSprite(fmt::format("UI/Weapon/{:03}_{:02}_{:02}", type, weaponLevel,
                                  saved._role_rank > 0 ? 2 : 1));
    weapon->SetMaterial(reached ? nullptr : Load<Material>("ui/grey"));
    return;
  }
  health_line->Show(gains.Contains(Health));
  power_line->Show(gains.Contains(Power));
  // A level may bring only one of the two, so At is called only for a key that is there.
  if (gains.Contains(Health)) health->SetText(Added(gains.At(Health)));
  if (gains.Contains(Power)) power->SetText(Added(gains.At(Power)));
}

void RoleLevelItem::StreamerAnimation() {
  Get<Image>()->SetMaterial(Load<Material>("ui/sheen"));
  CountTo(this, 1, -1, 0.7f, [this](float place) {
    Get<Image>()->OwnMaterial().SetFloat("_X", place);
  }).Delay(0.3f);
  Sequence()
      .Append(ScaleTo(object, 1.06f, 0.12f))
      .Append(ScaleTo(object, 1.f, 0.18f).Ease(OutBack));
}
