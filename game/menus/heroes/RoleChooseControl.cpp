#include "game/menus/heroes/RoleChooseControl.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/Refusal.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/RoleSelectedItem.h"
#include "game/menus/heroes/RoleUnSelectItem.h"
#include "game/menus/tutorial/Moment.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/NewFightButton.h"

REGISTER(RoleChooseControl, UIBase)

using DataStruct::RoleType;

namespace {

constexpr float kWarningRests = -34, kWarningRises = 30;

bool Holds(const std::vector<RoleType>& heroes, RoleType hero) {
  return std::ranges::find(heroes, hero) != heroes.end();
}

template <class Item>
Item* CopyBeside(SceneObject* source) {
  SceneObject* copy = World::Instantiate(source, source->Parent());
  copy->Show(true);
  return copy->Get<Item>();
}

}  // namespace

void RoleChooseControl::Created() {
  _instance = this;
  SetActionBack({}, [this] { ClearCards(); });
  for (int i = 0; i < selected_number; i++)
    bg_selected_list.push_back(CopyBeside<RoleSelectedItem>(bg_selected_obj));
  for (int i = 0; i < unselect_number; i++)
    unselect_list.push_back(CopyBeside<RoleUnSelectItem>(unselect_obj));
}

bool RoleChooseControl::GetRoleSelectState(RoleType role_type) const {
  return Holds(_selected_role_list, role_type);
}
bool RoleChooseControl::ISBanRole(RoleType role_type) const {
  return Holds(_ban_role_list, role_type);
}
bool RoleChooseControl::ISLockRole(RoleType role_type) const {
  return Holds(_lock_role_list, role_type);
}

// -------------------------------------------------------------------------- opening and closing
void RoleChooseControl::OpenRoleChoosePlane(int _unlock_number) {
  Teach(Moment::SquadScreenOpens);
  unlock_number = std::min(_unlock_number, selected_number);
  UseRememberedSquad();
  OpenLayer();
  FadeTo(Layermask, 1, 0.2f);  // a wall, not a veil
  AddCompents(thisLayer)->takesTouches = true;
  SetData();
}

// Who may not go, or is one too many, is forgotten: the battle fields whom the screen shows.
void RoleChooseControl::UseRememberedSquad() {
  const List<RoleType> remembered = Player()._save_data._select_role_list.Clone();
  const auto take = [this](RoleType hero) {
    if (std::ssize(_selected_role_list) < unlock_number && !GetRoleSelectState(hero) &&
        !ISBanRole(hero) && Heroes().IsRoleUnLock(hero))
      _selected_role_list.push_back(hero);
  };
  _selected_role_list.clear();
  for (RoleType hero : _lock_role_list) take(hero);
  for (RoleType hero : remembered) take(hero);
  for (RoleType hero : remembered)
    if (!GetRoleSelectState(hero)) Player().DeleteSelectRoleByType(hero);
}

void RoleChooseControl::SetData() {
  top_tip_2->SetText(GetText("UI", "CHOOSESOLDIERSTIP"));
  top_tip_3->SetText(GetText("UI", "SELECTEDSOLDIER"));
  top_tip_3->fontSize = ByLanguage({{Japanese, 30}}, 45);
  fight_text->SetText(GetText("UI", "Fight"));
  UpGuaiWuModel();
  UpRoleChooseTitle();

  for (int i = 0; i < selected_number; i++)
    bg_selected_list[i]->SetData({}, false, false, i < unlock_number);
  ClearCards();  // it may have been closing still
  for (RoleType hero : _selected_role_list) AddSlot(hero);
  ListHeroes();
  NewFightButton::_instence->SetButtonInChoose(Rate());
}

RoleSelectedItem& RoleChooseControl::AddSlot(RoleType hero) {
  RoleSelectedItem& slot = *selected_list.emplace_back(CopyBeside<RoleSelectedItem>(selected_obj));
  slot.SetData(hero, true, ISLockRole(hero), true);
  return slot;
}

// The strongest first; secret heroes only once they are owned.
void RoleChooseControl::ListHeroes() {
  const RolesDataManage& heroes = Heroes();
  unselect_data_list.clear();
  for (const RolesDataSave& hero : heroes._save_data) {
    const RoleType type = hero._role_type;
    if (hero._role_level < 1 && heroes.IsRoleHide(type)) continue;
    unselect_data_list.push_back({type, hero._role_level, hero._role_rank,
                                  heroes.GetRoleStaticData(type).Rarity, ISLockRole(type),
                                  ISBanRole(type)});
  }
  std::ranges::stable_sort(unselect_data_list, std::greater(), [](const RoleChooseStruct& row) {
    return std::pair(row._rank, row._level);
  });

  while (unselect_list.size() < unselect_data_list.size())
    unselect_list.push_back(CopyBeside<RoleUnSelectItem>(unselect_obj));
  for (int i = 0; i < std::ssize(unselect_data_list); i++) {
    RoleUnSelectItem& cell = *unselect_list[i];
    cell.object->Show(true);
    unselect_data_list[i]._obj = cell.object;
    cell.SetData(unselect_data_list[i], i + 1);
  }
  unselect_obj->Above<ScrollView>()->SetPart(1);
}

void RoleChooseControl::ClearCards() {
  for (SceneObject* slot : selected_obj->Parent()->Children())  // also those that are leaving
    if (slot != selected_obj) World::Destroy(slot);
  selected_list.clear();
  for (RoleUnSelectItem* cell : unselect_list) cell->object->Show(false);
}

// The cards stay until the screen has faded, but take no more taps.
void RoleChooseControl::CloseRoleChoosePlane() {
  PlayClick();
  AddCompents(thisLayer)->takesTouches = false;
  CloseLayer();
}

// ------------------------------------------------------------------------------------- choosing
void RoleChooseControl::Selected(RoleType role_type) {
  if (std::ssize(_selected_role_list) >= unlock_number) return InadequateAnimal(kFull);
  if (GetRoleSelectState(role_type)) return;
  _selected_role_list.push_back(role_type);
  Player().AddSelectRoleByType(role_type);
  AddSlot(role_type).OpenSelected();
  if (RoleUnSelectItem* cell = CellOf(role_type)) cell->SetSelected();
  NewFightButton::_instence->ChangeInSelect(Rate());
}

void RoleChooseControl::CancelSelected(RoleType role_type) {
  std::erase(_selected_role_list, role_type);
  Player().DeleteSelectRoleByType(role_type);
  for (RoleSelectedItem* slot : selected_list)
    if (slot->_roletype == role_type) slot->CancelSelected();
  std::erase_if(selected_list, [](RoleSelectedItem* slot) { return slot->is_destory; });
  if (RoleUnSelectItem* cell = CellOf(role_type)) cell->CancelSelected();
  NewFightButton::_instence->ChangeInSelect(Rate());
}

RoleUnSelectItem* RoleChooseControl::CellOf(RoleType hero) const {
  const auto row = std::ranges::find(unselect_data_list, hero, &RoleChooseStruct::_type);
  return row != unselect_data_list.end() ? row->_obj->Get<RoleUnSelectItem>() : nullptr;
}

int RoleChooseControl::Rate() {
  SelectMapData& chosen = ChosenStage();
  return chosen.difficulty = Player().GetMapStar(chosen._id);
}

void RoleChooseControl::InadequateAnimal(Warning type) {
  Text& words = *gemInadequate_plane->Child("图标/文本")->Get<Text>();
  words.SetText(GetText("UI", type == kNobody ? "LeastOneRole" : "RoleUpperLimit"));
  words.fontSize = ByLanguage({{English, 30}, {Japanese, type == kNobody ? 18 : 24}}, 35);
  ShowRefusal(gemInadequate_plane->Child("图标"), kWarningRests, kWarningRises);
}

void RoleChooseControl::ChooseRoleEnd() {
  if (_selected_role_list.empty()) return InadequateAnimal(kNobody);
  is_choose_finish = true;
  MapControl::_instance->BeginGame();
  CloseRoleChoosePlane();
  Debug("RoleChooseControl", "开始游戏");
}

// --------------------------------------------------------------------------- leading the player
SceneObject* RoleChooseControl::GetUnSelected(int _index) const {
  const bool listed = _index >= 0 && _index < std::ssize(unselect_data_list);
  return listed ? unselect_data_list[_index]._obj.get() : nullptr;
}

void RoleChooseControl::Notuch(int _type) {
  const auto allow = [](Component* control, bool on) {
    AddCompents(control->object)->takesTouches = on;
  };
  allow(close_button, false);
  for (RoleSelectedItem* slot : selected_list) allow(slot, false);
  for (RoleUnSelectItem* cell : unselect_list) allow(cell, cell->_index == _type);
  allow(begin_button, _type == -1);
}
