/*
 * Keeps one button for each kind of hero in SoldierMgr's skill list, up to kMost, and slides the
 * column between its fold steps. RoleSkillPlaneIsDisplay drops the old buttons, reads the kept
 * fold and turns the updates on or off. While they are on, Update has SetData match the buttons to
 * the squad in every frame, but the layout is redone only when a button came or went. UseSkill
 * starts an item's flash, and the item reports back through CloseEndSkillAnimal.
 */
#include "game/battle/hud/GamingRoleSkill.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/platform/Settings.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Rect.h"
#include "game/battle/hud/GamingRoleSkillItem.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/SoldierMgr.h"
#include "game/menus/UIDatamManager.h"

REGISTER(GamingRoleSkill, Component)

namespace {
constexpr const char* kFoldKey = "_gear_count";
constexpr int kMost = 5;      // buttons
constexpr float kPitch = 67;  // between two of them
constexpr float kFoldSeconds = 0.2f;

bool Wants(const std::vector<Skill_Pro>& skills, DataStruct::RoleType hero) {
  return std::any_of(skills.begin(), skills.end(),
                     [&](const Skill_Pro& skill) { return skill._type == hero; });
}
}  // namespace

void GamingRoleSkill::Started() {
  UIDatamManager::AddTriggersListener(openclose_button->object, false);
}

void GamingRoleSkill::RoleSkillPlaneIsDisplay(bool show) {
  for (const auto& item : _roleskill_list)
    if (item) World::Destroy(item->object);
  // Emptied on showing too, so the first SetData that finds a skill counts as a change and lays
  // the column out with the fold read here.
  _roleskill_list.clear();
  _gear_count = Settings::Int(kFoldKey);
  // 0 is no fold step, so it is replaced by the fully shown one and written back at once.
  if (_gear_count == 0) {
    _gear_count = kMost;
    Settings::Set(kFoldKey, _gear_count);
  }
  // Hiding the panel alone would not last: with the updates on, SetData would show it again in the
  // next frame.
  is_updata = show;
  roleskill_plane->Show(show);
}

void GamingRoleSkill::Update() {
  if (is_updata) SetData(false);
}

// The squad decides which buttons there are; they follow it in every frame.
void GamingRoleSkill::SetData(bool) {
  if (!SoldierMgr::_instance) return roleskill_plane->Show(false);
  const std::vector<Skill_Pro>& skills = SoldierMgr::_instance->GetSkillPro();
  roleskill_plane->Show(!skills.empty());
  if (skills.empty()) return;
  bool changed = false;
  // A button that moves up into a freed place is looked at in the next frame.
  for (size_t i = 0; i < _roleskill_list.size(); i++) {
    const RoleType hero = _roleskill_list[i]->roleType;
    if (Wants(skills, hero)) continue;
    DestroySkillData(hero);
    changed = true;
  }
  for (const Skill_Pro& skill : skills) {
    // Heroes of one kind share a button. A sixth kind has to wait until a place is freed.
    if (Find(skill._type) || _roleskill_list.size() >= kMost) continue;
    AddSkillData(skill);
    changed = true;
  }
  for (const Skill_Pro& skill : skills)
    if (GamingRoleSkillItem* item = Find(skill._type)) item->SetData(skill, 0, true);
  _have_skill = static_cast<int>(_roleskill_list.size());
  // Without this return, Fold would start a new slide in every frame.
  if (!changed) return;
  for (int i = 0; i < _have_skill; i++) _roleskill_list[i]->_index = i + 1;
  // Up to three buttons need no middle step, so 3 already means all shown; from four on, 3 is the
  // half fold and 5 shows all.
  _gear_max = _have_skill > 3 ? 5 : 3;
  is_open = _gear_count < _gear_max;
  _gear_count = std::min(_gear_count, _gear_max);
  Fold(_gear_count);
  UpdataArrow(is_open);
  UpdataListHeight(_have_skill);
}

GamingRoleSkillItem* GamingRoleSkill::Find(RoleType hero) const {
  for (const auto& item : _roleskill_list)
    if (item && item->roleType == hero) return item;
  return nullptr;
}

void GamingRoleSkill::AddSkillData(const Skill_Pro& skill) {
  SceneObject* button = World::Instantiate(_roleskill_obj, roleskill_root);
  button->SetLocalPosition(vec3(0));
  button->SetLocalRotation(kNoTurn);
  button->SetScale(1);
  button->name = std::to_string(static_cast<int>(skill._type));
  button->Show(true);
  _roleskill_list.push_back(button->Get<GamingRoleSkillItem>());
  // The size after the push is the new button's place, counted from 1. Passing false makes the
  // item take over both place and face.
  _roleskill_list.back()->SetData(skill, static_cast<int>(_roleskill_list.size()), false);
  button->SetPlace(0);
}

void GamingRoleSkill::DestroySkillData(RoleType hero) {
  const auto item = std::find_if(_roleskill_list.begin(), _roleskill_list.end(),
                                 [&](const auto& one) { return one->roleType == hero; });
  if (item == _roleskill_list.end()) return;
  World::Destroy((*item)->object);
  // Erasing keeps the order of the others, from which SetData numbers _index again.
  _roleskill_list.erase(item);
}

// ------------------------------------------------------------------------------------- folding
float GamingRoleSkill::GetGearY(int gear) const {
  // The offsets match UpdataListHeight, 67 for a button and 8 over: 209 is 3 * 67 + 8 and 343 is 5
  // * 67 + 8, the whole column. At the half fold, four buttons move by 67, which is one button,
  // and five by 142, which is 2 * 67 + 8. A changed kPitch needs new numbers here.
  if (_gear_max == 3) return gear == 1 ? 209 : 0;
  if (gear == 1) return 343;
  return gear != 3 ? 0 : _have_skill == 4 ? 67 : 142;
}

void GamingRoleSkill::Fold(int gear) { MoveYTo(roleskill_root, GetGearY(gear), kFoldSeconds); }

// With more than three buttons the clicks go 5, 3, 1, 3, 5. Step 3 is met in both directions, so
// is_open has to remember which way the column is going.
void GamingRoleSkill::InOutClick() {
  PlayClick();
  if (_gear_count == 3) {  // to either end, where it turns round
    _gear_count = is_open ? 5 : 1;
    is_open = !is_open;
  } else {
    _gear_count = _gear_count == (is_open ? 1 : 5) ? 3 : 0;
  }
  // Here 3 is the top, and clicks just alternate: from 3 with is_open false the column goes to 1,
  // and the next click brings it back to 3.
  if (_gear_max == 3) {
    is_open = _gear_count < 3;
    _gear_count = std::min(_gear_count, 3);
  }
  UpdataArrow(is_open);
  Fold(_gear_count);
  Settings::Set(kFoldKey, _gear_count);
}

void GamingRoleSkill::UpdataArrow(bool up) {
  SceneObject* arrow = openclose_button->object->Child("箭头");
  arrow->SetLocalPosition({0, up ? 1.5f : -1.5f, 0});
  TurnZTo(arrow, up ? 0 : 180, kFoldSeconds);
}

void GamingRoleSkill::UpdataListHeight(int count) {
  RectOf(*roleskill_root).SetSize({75, static_cast<float>(std::min(count, kMost)) * kPitch + 8});
}

// -------------------------------------------------------------------------------------- firing
void GamingRoleSkill::UseSkill(RoleType hero) {
  GamingRoleSkillItem* item = Find(hero);
  if (!item || !item->IsRunning()) return;
  // Set before the routine starts, so SetData leaves the face alone from this moment on;
  // CloseAnimtion clears it.
  item->is_close_animal = true;
  item->StartRoutine(&GamingRoleSkillItem::CloseAnimtion);
}

void GamingRoleSkill::CloseEndSkillAnimal(RoleType hero) {
  if (GamingRoleSkillItem* item = Find(hero)) item->is_close_animal = false;
}
