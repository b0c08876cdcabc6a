/*
 * Draws one piece of gear as a cell and, when it is touched, fills and opens a bubble listing its
 * levels. SetData must come first: it keeps the piece, its level, whether it is new and whether it
 * belongs to a skill, and the rest reads these. TouchEqEnter then chooses one of two faces as
 * Temp_Now_Plane, has it filled, scrolls to the present level and opens the layer. PutAway undoes
 * this, taking the visible close button as the sign that the bubble is open. The static functions
 * at the end turn skill values into text and use no state of the cell.
 */
#include "game/menus/heroes/RoleEquip.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/platform/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/HelperParseString.h"
#include "game/foundation/tables/ReadRoleEqData.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/ui/Icons.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/HeroScreens.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(RoleEquip, UIBase)

using DataStruct::EqAddType;
using DataStruct::RoleType;
using namespace hero_screens;

namespace {
// The arrow's x for places 1 to 3, so place 3 reads index 2 and gives 121.
constexpr float kArrowPlaces[] = {-138, 0, 121};
constexpr const char* kWrongText = "文本错误";
constexpr const char* kLevelList = "加成属性父级";

// The child must exist under exactly this name and carry a Text, for the result is a reference and
// nothing is checked.
Text& TextOf(const SceneObject& parent, const char* child) {
  return *parent.Child(child)->Get<Text>();
}

// Gains counted in pieces, like any other kind not listed, have no unit.
const char* Unit(const SkillNumber& number) {
  switch (number.unit) {
    case SkillUnit::More:
    case SkillUnit::OfUsual:
      return "%";
    case SkillUnit::Seconds:
    case SkillUnit::Countdown:
      return "s";
    default:
      return "";
  }
}

// `what` is the row's picture or word for the kind of gain.
void WriteRow(SceneObject& row, int level, bool reached, Graphic& what, const std::string& gain) {
  const auto paint = [reached](Graphic& part, const char* lit, const char* waiting) {
    part.color = UIDatamManager::TurnColor(reached ? lit : waiting);
  };
  TextOf(row, "等级").SetText(fmt::format("LV{}", level));
  TextOf(row, "数量").SetText(gain);
  paint(*row.Child("背景")->Get<Image>(), "#FEBC41", "#CC770A");
  paint(TextOf(row, "等级"), "#8A3A04", "#FFE9BE");
  paint(TextOf(row, "数量"), "#B02A08", "#FFE9BE");
  paint(what, "#B02A08", "#FFE9BE");
  // The outline turns the opposite way to the letters: light around the dark text of a reached
  // level, dark around the pale text of a waiting one.
  for (Text* words : row.AllBelow<Text>(true))
    words->outline = UIDatamManager::TurnColor(reached ? "#FFF4DC" : "#3D1F02");
}
}  // namespace

void RoleEquip::Created() {
  layerType = LayerType::Scale;
  ToolControler::AddTriggersListener(object, false, false, true);
}

// A piece not owned gets level 0, so no row of the bubble counts as reached, and it is never
// marked new, even if it stands in the list of unseen pieces.
void RoleEquip::SetData(bool owned, int piece) {
  is_Unlock = owned;
  equip_ID = piece;
  equip_Level = owned ? Heroes().GetEqLevel(piece) : 0;
  is_new_eq = owned && Player().NoSeeEq().Contains(piece);
  is_skill_equip = ReadRolesData::_instance->GetIsSkillEq(piece);
  Get<Image>()->SetSprite(owned ? "ui/cell/own" : "ui/cell/off");
  equip_level_text->SetText(owned ? fmt::format("LV{}", equip_Level) : "LV?");
  equip_Image->SetSprite(icons::Gear(piece));
  equip_Image->OwnMaterial().SetFloat("_BlackOrWhite", owned ? 0 : 1);
  equip_Image->OwnMaterial().SetFloat("_Translucent", owned ? 1 : 0.5f);
  red_point->Show(is_new_eq);
}

// ----------------------------------------------------------------------------------- the bubble
void RoleEquip::TouchEqEnter(int place) {
  PlayClick();
  equipDetails_Plane->Show(true);
  equip_closebutton->Show(true);
  Skill_Equip_Plane->Show(is_skill_equip);
  UnSkill_Equip_Plane->Show(!is_skill_equip);
  // Must be set before anything below: the fillers, LevelRows and the scrolling all work on this
  // face.
  Temp_Now_Plane = is_skill_equip ? Skill_Equip_Plane : UnSkill_Equip_Plane;

  Text& name = TextOf(*Temp_Now_Plane, "装备名");
  name.fontSize = ByLanguage({{Chinese, 32}}, 38);
  name.SetText(GetText("装备名", fmt::format("装备{}名称", equip_ID)));
  if (is_skill_equip)
    UpdataSkillEqPlaneUI();
  else
    UpdataEqPlaneUI();
  SceneObject* arrow = Temp_Now_Plane->Child("箭头图标");
  // Any other place leaves the arrow where it last stood.
  if (place >= 1 && place <= std::ssize(kArrowPlaces))
    arrow->SetLocalPosition({kArrowPlaces[place - 1], arrow->LocalPosition().y, 0});
  // Comes after the filling, because the fillers decide which rows are shown and what they
  // contain, and the layout is measured from that.
  ScrollToPresentLevel();
  OpenLayer();

  // The first look takes the mark away in the profile as well as on the cell, so later touches
  // stop here.
  if (!is_new_eq) return;
  Player().ChangeNoSeeEqList(equip_ID, false);
  is_new_eq = false;
  red_point->Show(false);
}

void RoleEquip::TouchEqExit() {
  // The click sounds only if there is a bubble to close; PutAway is the silent way for other
  // callers.
  if (equip_closebutton->IsOn()) PlayClick();
  PutAway();
}

void RoleEquip::PutAway() {
  if (!equip_closebutton->IsOn()) return;
  equip_closebutton->Show(false);
  StopRoutine(&RoleEquip::SkillEqStreamerAnimation);
  CloseLayer();
}

// The order of the children is the order of the levels: index 0 is level 1. Needs Temp_Now_Plane
// to be set.
std::vector<SceneObject*> RoleEquip::LevelRows() const {
  return Temp_Now_Plane->Child(kLevelList)->Child("Viewport/Content")->Children();
}

void RoleEquip::ScrollToPresentLevel() {
  const std::vector<SceneObject*> rows = LevelRows();
  // Without rows the clamp below would have an upper bound under its lower one, which std::clamp
  // does not allow.
  if (rows.empty()) return;
  ScrollView& list = *Temp_Now_Plane->Child(kLevelList)->Get<ScrollView>();
  equipDetails_Plane->SetScale(1);  // it was put away smaller, and is measured as it will stand
  Layout::ArrangeAll();
  // Level 0, a piece not owned, goes to the first row, level 7 to index 6, and a level beyond the
  // list to the last row.
  list.ScrollTo(*rows[std::clamp<int>(equip_Level, 1, std::ssize(rows)) - 1]);
}

// Fills the face of an ordinary piece. Each level's entry holds the kind of gain first and the
// percentage second: with 15 as the second number, level 3 reads LV3 and +15%, and is lit from
// equip_Level 3 on.
void RoleEquip::UpdataEqPlaneUI() {
  TextOf(*Temp_Now_Plane, "Description")
      .SetText(GetText("装备描述", fmt::format("装备{}描述", equip_ID)));
  Temp_Now_Plane->Child("Cell/Picture")->Get<Image>()->sprite = equip_Image->sprite;
  const std::vector<SceneObject*> rows = LevelRows();
  for (int level = 1; level <= std::ssize(rows); level++) {
    const List<int> bonus = RolesDataManage::GetAddEqScale(equip_ID, level);
    // The face must have exactly EQ_Amount rows and each entry two numbers. Otherwise the error is
    // logged and the filling ends, leaving the remaining rows as they were.
    if (rows.size() != EQ_Amount || bonus.Count() < 2)
      return Error("RoleEquip", "ZhuangBeiShuJuCuoWu");
    const auto kind = static_cast<EqAddType>(bonus[0]);
    Image& icon = *rows[level - 1]->Child("图标")->Get<Image>();
    // Every kind other than the two named here gets hit_sprite.
    icon.sprite = kind == EqAddType::HP                 ? hp_sprite
                  : kind == EqAddType::TREATMENT_NUMBER ? addhp_sprite
                                                        : hit_sprite;
    WriteRow(*rows[level - 1], level, equip_Level >= level, icon, fmt::format("+{}%", bonus[1]));
  }
}

// -------------------------------------------------------------------------- the piece of a skill
void RoleEquip::UpdataSkillEqPlaneUI() {
  Text& description = TextOf(*Temp_Now_Plane, "技能描述");
  description.fontSize = ByLanguage({{French, 17}, {Portuguese, 17}, {Russian, 17}}, 22);
  description.SetText(fmt::format("<color=#EF530D>{}{}</color>{}", GetText("UI", "RoleEqSKill"),
                                  GetText("UI", "Colon"),
                                  GetText("技能描述", fmt::format("技能{}描述", equip_ID))));
  ShowSkillTotals();
  const std::vector<SceneObject*> rows = LevelRows();
  for (int level = 1; level <= std::ssize(rows); level++) {
    SceneObject& row = *rows[level - 1];
    const std::vector<EqSkillData> gains = RolesDataManage::GetEqSkillByLevel(Hero(), level);
    // Set both ways, so that a row hidden for one hero comes back when another hero has a gain at
    // that level.
    row.Show(!gains.empty());
    if (gains.empty()) continue;
    Text& kind = TextOf(row, "属性名");
    kind.SetText(GetSkillStr(Hero(), gains[0]._type));
    WriteRow(row, level, equip_Level >= level, kind, GetSkillNumberStr(Hero(), gains[0]));
  }
  ShowSkillIcon();
}

// Writes what the skill amounts to at the present level, one value to a place. Three totals in
// five places hide the last two; with more totals than places the error is logged and the surplus
// is not shown.
void RoleEquip::ShowSkillTotals() {
  const std::vector<EqSkillData> totals = RolesDataManage::GetEqSkillByRole(Hero(), equip_Level);
  const std::vector<SceneObject*> places = Temp_Now_Plane->Child("基础属性")->Children();
  if (places.size() < totals.size()) Error("RoleEquip", "技能基础数据错误");
  for (size_t i = 0; i < places.size(); i++) {
    places[i]->Show(i < totals.size());
    if (i < totals.size())
      places[i]->Child(0)->Get<Text>()->SetText(GetSkillStr(Hero(), totals[i]._type) + " " +
                                                GetSkillNumberStr2(Hero(), totals[i]));
  }
}

void RoleEquip::ShowSkillIcon() {
  SceneObject* holder = Temp_Now_Plane->Child("技能装备图标底图");
  Image* icon = holder->Child("技能装备图标")->Get<Image>();
  icon->sprite = UIDatamManager::_instance->GetSkillEqIcon(equip_ID);
  holder->SetScale(0);
  Pulse(holder, 1.1f, 0.25f, 0.1f).Ease(InQuadratic);
  StartRoutine(&RoleEquip::SkillEqStreamerAnimation, icon);
}

// Moves _X from 1 to just past -1 with growing speed. The first step is 0.0125 squared, about
// 0.00016, and the 34th about 0.18, which crosses -1; at 0.016 s a step that is a little over half
// a second.
Routine RoleEquip::SkillEqStreamerAnimation(Ref<Image> icon) {
  icon->OwnMaterial().SetFloat("_X", 1);
  co_await Seconds(0.08f);
  float speed = 0;
  for (float place = 1; place > -1;) {
    speed += 0.025f;
    place -= (speed * 0.5f) * (speed * 0.5f);
    icon->OwnMaterial().SetFloat("_X", place);
    co_await Seconds(0.016f);
  }
}

// A kind that the hero's skill does not have gives the visible error text instead of failing, here
// and in the two functions below.
std::string RoleEquip::GetSkillStr(RoleType hero, EqSkill_Type kind) {
  const SkillNumber* number = KindOf(hero).FindSkill(kind);
  return number ? GetText("UI", number->Name()) : kWrongText;
}

std::string RoleEquip::GetSkillNumberStr(RoleType hero, EqSkillData gain) {
  const SkillNumber* number = KindOf(hero).FindSkill(gain._type);
  if (!number) return kWrongText;
  // A gain on a countdown shortens it, hence the minus; every other kind is written with a plus.
  return (number->unit == SkillUnit::Countdown ? "-" : "+") + DecimalText(gain._number) +
         Unit(*number);
}

std::string RoleEquip::GetSkillNumberStr2(RoleType hero, EqSkillData total) {
  constexpr float kDust = .005f;  // of a sum: 4.000001 is no fifth second
  const SkillNumber* number = KindOf(hero).FindSkill(total._type);
  if (!number) return kWrongText;
  switch (number->unit) {
    case SkillUnit::Seconds:
    case SkillUnit::Countdown:
    case SkillUnit::Pieces:
      // Seconds and pieces are rounded up to whole ones after the dust is taken off: 4.2 becomes
      // 4.195 and reads 5, while 4.004 becomes 3.999 and reads 4.
      return DecimalText(std::ceil(total._number - kDust)) + Unit(*number);
    case SkillUnit::OfUsual:
      // A share of the usual value is a level and not an increase, so it carries no plus, unlike
      // the default below.
      return DecimalText(total._number) + Unit(*number);
    default:
      return "+" + DecimalText(total._number) + Unit(*number);
  }
}
