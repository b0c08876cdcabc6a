/*
 * Shows a piece of equipment twice: as a small place on the hero's page, and as a card with a line
 * for each level. A touch on the place passes its equip_ID to EquipDetails::Show, which fills the
 * card and then opens it. Ordinary pieces list percentages, while skill pieces also show their
 * present values. Those skill values are looked up by the hero in RoleControl and not by the
 * piece, so the card must be opened from that hero's own page.
 */
#include "game/menus/RoleEquip.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadRolesData.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/menus/RoleControl.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"

REGISTER(RoleEquip, Component)
REGISTER(EquipDetails, UIBase)

using DataStruct::RoleType;

namespace {
RolesDataManage& Heroes() { return *RolesDataManage::_instance; }
RoleType Hero() { return RoleControl::_instance->Now_Role_Type; }

// Gives the ending of a text key, not the text itself. Number leaves the switch because what is
// counted differs by hero.
std::string NameOf(EqSkill_Type kind) {
  switch (kind) {
    case EqSkill_Type::Attack:
      return "Attack";
    case EqSkill_Type::Defense:
      return "Defense";
    case EqSkill_Type::Time:
      return "SkillTime";
    case EqSkill_Type::Rate:
      return "Rate";
    case EqSkill_Type::Range:
      return "Range";
    case EqSkill_Type::Speed:
      return "Speed";
    case EqSkill_Type::CD:
      return "CD";
    case EqSkill_Type::Shield:
      return "Shield";
    case EqSkill_Type::Number:
      break;
  }
  return Hero() == RoleType::Role_Engineer ? "Number6"
         : Hero() == RoleType::Role_Player ? "Number12"
                                           : "Number10";  // mines, drones, rockets
}

// Times and counts are rounded up to whole numbers: a cooldown of 7.5 reads "8s". Range stays a
// bare number, and the types not listed are percentages.
std::string ValueOf(const EqSkillData& value) {
  switch (value._type) {
    case EqSkill_Type::Time:
    case EqSkill_Type::CD:
      return fmt::format("{:g}s", std::ceil(value._number));
    case EqSkill_Type::Number:
      return fmt::format("{:g}", std::ceil(value._number));
    case EqSkill_Type::Range:
      return fmt::format("+{:g}", value._number);
    default:
      return fmt::format("+{:g}%", value._number);
  }
}

std::string GainOf(const EqSkillData& gain) {
  switch (gain._type) {
    case EqSkill_Type::Time:
      return fmt::format("+{:g}s", gain._number);
    case EqSkill_Type::CD:
      return fmt::format("-{:g}s", gain._number);
    case EqSkill_Type::Number:
      return Hero() == RoleType::Role_Player ? fmt::format("+{:g}", gain._number) : "+1";
    case EqSkill_Type::Range:
      return fmt::format("+{:g}", gain._number);
    default:
      return fmt::format("+{:g}%", gain._number);
  }
}
}  // namespace

void RoleEquip::SetData(int piece) {
  equip_ID = piece;
  const bool owned = Heroes().IsRoleEqUnLock(piece);
  equip_Image->SetSprite("UI/RoleEquipIcon/" + std::to_string(piece));
  // Places are reused from hero to hero, so the grey has to be taken off again for an owned piece.
  equip_Image->SetMaterial(owned ? nullptr : Load<Material>("ui/grey"));
  Get<Image>()->SetSprite(owned ? "ui/cell/own" : "ui/cell/off");
  equip_level_text->SetText(owned ? "LV" + std::to_string(Heroes().GetEqLevel(piece)) : "LV?");
  // A piece that is not owned shows no red point, even if it stands on the unseen list.
  red_point->Show(owned && PlayerDataManage::_instance->NoSeeEq().Contains(piece));
}

void RoleEquip::TouchEqEnter() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  EquipDetails::_instance->Show(equip_ID);
  // The unseen list is changed only while the point is on, so later touches just open the card.
  if (!red_point->IsOn()) return;
  PlayerDataManage::_instance->ChangeNoSeeEqList(equip_ID, false);
  red_point->Show(false);
}

// ------------------------------------------------------------------------------------- the card
void EquipDetails::Show(int piece) {
  const std::string key = std::to_string(piece);
  const bool skill = ReadRolesData::_instance->GetIsSkillEq(piece);
  name->SetText(GetText("装备名", "装备" + key + "名称"));
  description->SetText(skill ? GetText("技能描述", "技能" + key + "描述")
                             : GetText("装备描述", "装备" + key + "描述"));
  icon->SetSprite(skill ? "UI/RoleSkillEqIcon/eq_" + key : "UI/RoleEquipIcon/" + key);
  // All values are hidden first: a skill piece turns on only those it fills, and an ordinary piece
  // uses none of them.
  for (SceneObject* value : basis->Children()) value->Show(false);
  const int level = Heroes().GetEqLevel(piece);
  if (skill)
    UpdataSkillEqPlaneUI(piece, level);
  else
    UpdataEqPlaneUI(piece, level);
  OpenLayer();
}

void EquipDetails::TouchEqExit() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  CloseLayer();
}

// Levels count from 1. Missing lines are created up to the one asked for and then kept for later
// cards. Showing the line again matters, because an earlier skill card may have hidden it.
void EquipDetails::Line(int level, bool reached, const std::string& what, const std::string& gain) {
  while (static_cast<int>(lines_.size()) < level)
    lines_.push_back(World::Instantiate(line, line->Parent()));
  SceneObject* shown = lines_[level - 1];
  shown->Show(true);
  UIBase::AddCompents(shown)->alpha = reached ? 1 : 0.55f;
  shown->Child("Level")->Get<Text>()->SetText("LV" + std::to_string(level));
  shown->Child("What")->Get<Text>()->SetText(what);
  shown->Child("Gain")->Get<Text>()->SetText(gain);
}

void EquipDetails::UpdataEqPlaneUI(int piece, int level) {
  constexpr int kHealth = 1, kHealing = 11;
  for (int i = 1; i <= kLevels; i++) {
    const List<int> gain = RolesDataManage::GetAddEqScale(piece, i);
    if (gain.Count() < 2) return Error("EquipDetails", "ZhuangBeiShuJuCuoWu");
    const char* heart =
        gain[0] == kHealth || gain[0] == kHealing ? "\uF2D1" : "\uF4E5";  // or a sword
    Line(i, level >= i, heart, fmt::format("+{}%", gain[1]));
  }
}

void EquipDetails::UpdataSkillEqPlaneUI(int piece, int level) {
  // These are the values at the present level; the loop further down asks instead what each single
  // level adds.
  const std::vector<EqSkillData> values = RolesDataManage::GetEqSkillByRole(Hero(), level);
  // Bounded by both sides, since the scene fixes the number of text places and the data the number
  // of values.
  for (int i = 0; i < std::min<int>(basis->ChildCount(), static_cast<int>(values.size())); i++) {
    SceneObject* value = basis->Child(i);
    value->Show(true);
    value->Get<Text>()->SetText(GetText("UI", NameOf(values[i]._type)) + " " + ValueOf(values[i]));
  }
  for (int i = 1; i <= kLevels; i++) {
    const std::vector<EqSkillData> gains = RolesDataManage::GetEqSkillByLevel(Hero(), i);
    // A level that adds nothing gets no line of its own, and one left over from an earlier card is
    // hidden.
    if (gains.empty()) {
      if (i <= static_cast<int>(lines_.size())) lines_[i - 1]->Show(false);
      continue;
    }
    Line(i, level >= i, "@" + NameOf(gains[0]._type), GainOf(gains[0]));
  }
}
