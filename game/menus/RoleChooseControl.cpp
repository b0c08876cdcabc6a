/*
 * Lets the player pick a squad for the chosen tile and then starts the battle. Opening rebuilds
 * _selected_role_list from the profile, and from then on each change goes to both, followed by a
 * redraw of the places, the cells and the difficulty. The tile comes from UIDatamManager's
 * Now_Select_Map, which must be set before the page opens. UpModelData() fills the row of enemies
 * separately; opening merely drops that row into view.
 */
#include "game/menus/RoleChooseControl.h"

#include <algorithm>
#include <set>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Figure.h"
#include "engine/time/Tween.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadMonsterTable.h"
#include "game/foundation/ReadStageStaticData.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/UIDatamManager.h"
#include "game/menus/HeroCell.h"
#include "game/menus/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapItem.h"
#include "game/stagemap/NewFightButton.h"

REGISTER(RoleChooseControl, UIBase)

namespace {
constexpr int kFigures = 5;
const SelectMapData& Chosen() { return *UIDatamManager::_instance->Now_Select_Map; }

// Who waits on the stage, the most dangerous first, each once.
std::vector<int> EnemiesOf(const DataStruct::StageStaticStruct& stage) {
  // The order decides who is seen, since UpModelData() stops at five figures. Bosses and elites
  // keep the stage's order, and plain monsters follow by falling id. Bosses {7}, elites {4} and
  // monsters {2, 9, 0, 4} give 7, 4, 9, 2: the 0 is an empty slot and the second 4 is a repeat.
  std::vector<int> enemies;
  const auto add = [&enemies](const std::vector<List<int>>& waves) {
    for (const List<int>& wave : waves)
      for (int id : wave)
        if (id != 0 && std::find(enemies.begin(), enemies.end(), id) == enemies.end())
          enemies.push_back(id);
  };
  add(stage._boss_list);
  add(stage._elite_list);
  // Marks where the plain monsters begin, so that the sort below leaves bosses and elites in
  // front.
  const auto plain = static_cast<ptrdiff_t>(enemies.size());
  add(stage._monster_list);
  std::sort(enemies.begin() + plain, enemies.end(), std::greater<>());
  return enemies;
}

std::string TemplateOf(const DataStruct::MosterBaseAttribute& monster) {
  const std::string key = std::to_string(monster.Key);
  const int kind = static_cast<int>(monster.Type);
  return kind == 3   ? "Prefab/Monster/Boss/Boss_" + key
         : kind == 2 ? "Prefab/Monster/Elite/Elite_" + key
                     : "Prefab/Monster/Monster_" + key;
}
}  // namespace

void RoleChooseControl::Started() {
  // A tap on a place above sends its hero home. The cells below get Toggle() instead, when
  // ShowHeroes() makes them.
  for (const Ref<HeroCell>& place : selected_list)
    place->chosen.Add(this, &RoleChooseControl::CancelSelected);
}

// ------------------------------------------------------------------------------------- opening
void RoleChooseControl::OpenRoleChoosePlane(int _unlock_number) {
  if (NavalGuideControler::_instence) NavalGuideControler::_instence->StartGuideStep(90);
  // The limit must stand before the squad is read, because UseRememberedSquad() cuts by it. It
  // cannot exceed the number of places, or ShowSquad() would have nowhere to put a hero.
  unlock_number = std::min(_unlock_number, static_cast<int>(selected_list.size()));
  UseRememberedSquad();
  OpenLayer();
  ShowMenu(false);
  UpRoleChooseTitle();
  ShowSquad();
  ShowHeroes();
  Rate(true);
  GuaiWuDrop();
}

// Who is no longer owned, or more than may go, stays at home and is forgotten.
void RoleChooseControl::UseRememberedSquad() {
  PlayerDataManage& player = *PlayerDataManage::_instance;
  _selected_role_list.clear();
  // Walks a copy, since the loop deletes from the profile's own list. A hero who is not owned
  // takes up no room: with a limit of 3 and A, B, C, D remembered, B not owned, the squad is A, C,
  // D.
  for (RoleType hero : player._save_data._select_role_list.Clone()) {
    const bool goes = RolesDataManage::_instance->IsRoleUnLock(hero) &&
                      static_cast<int>(_selected_role_list.size()) < unlock_number;
    if (goes)
      _selected_role_list.push_back(hero);
    else
      player.DeleteSelectRoleByType(hero);
  }
}

// Bosses who hold a tile one after the other are known by name.
void RoleChooseControl::UpRoleChooseTitle() {
  const SelectMapData& chosen = Chosen();
  // Chapters from 1015 on count from 1 again: 1003 is shown as 3, and 1015 as 1.
  const int chapter = chosen._chapter_id - (chosen._chapter_id >= 1015 ? 1014 : 1000);
  if (chosen._boss_point <= 0)
    return top_tip_1->SetText(std::to_string(chapter) + " - " + std::to_string(chosen._road_index));
  // A tile with more than one line id gets the text with the boss's key at its end; any other boss
  // tile gets the common one.
  const bool named = chosen._select_obj->Get<MapItem>()->stage._line_id.size() > 1;
  const int boss = ReadMonsterTable::_Instance->GetDataByID(chosen._boss_id).Key;
  top_tip_1->SetText(
      GetText("BossDescription", "BossDescription" + (named ? std::to_string(boss) : "")));
}

void RoleChooseControl::ShowSquad() {
  // Places past the squad are empty in two ways. With a limit of 4 and two heroes chosen, places 0
  // and 1 show them, 2 and 3 get Empty(true), and 4, which is beyond the limit, gets Empty(false).
  for (int i = 0; i < static_cast<int>(selected_list.size()); i++) {
    if (i < static_cast<int>(_selected_role_list.size()))
      selected_list[i]->Show(_selected_role_list[i]);
    else
      selected_list[i]->Empty(i < unlock_number);
  }
}

void RoleChooseControl::ShowHeroes() {
  const RolesDataManage& manager = *RolesDataManage::_instance;
  std::vector<const RolesDataSave*> heroes;
  // A hidden hero joins the list once his level is above 0; the others are listed even while
  // locked.
  for (const RolesDataSave& hero : manager._save_data)
    if (hero._role_level > 0 || !manager.IsRoleHide(hero._role_type)) heroes.push_back(&hero);
  // Rank counts before level, so rank 2 at level 1 stands before rank 1 at level 30. The sort is
  // stable: equals keep the profile's order and do not change places when the list is redrawn.
  std::stable_sort(heroes.begin(), heroes.end(),
                   [](const RolesDataSave* a, const RolesDataSave* b) {
                     return a->_role_rank != b->_role_rank ? a->_role_rank > b->_role_rank
                                                           : a->_role_level > b->_role_level;
                   });
  // Cells are kept and filled again. Toggle() is added only when a cell is made; adding it at each
  // redraw would make one tap count several times.
  while (unselect_list.size() < heroes.size()) {
    SceneObject* cell = World::Instantiate(unselect_obj, unselect_obj->Parent());
    cell->Show(true);
    unselect_list.push_back(cell->Get<HeroCell>());
    unselect_list.back()->chosen.Add(this, &RoleChooseControl::Toggle);
  }
  for (size_t i = 0; i < heroes.size(); i++) {
    unselect_list[i]->Show(heroes[i]->_role_type);
    unselect_list[i]->Tick(IsSelected(heroes[i]->_role_type));
  }
}

// ------------------------------------------------------------------------------------ choosing
bool RoleChooseControl::IsSelected(RoleType hero) const {
  return std::find(_selected_role_list.begin(), _selected_role_list.end(), hero) !=
         _selected_role_list.end();
}

void RoleChooseControl::Toggle(RoleType hero) {
  // Locked heroes are shown below but cannot be chosen.
  if (!RolesDataManage::_instance->IsRoleUnLock(hero)) return;
  if (IsSelected(hero))
    CancelSelected(hero);
  else
    Selected(hero);
}

void RoleChooseControl::Selected(RoleType hero) {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  // A full squad is refused before anything changes. Whether the hero is already in it is not
  // checked here: Toggle() does that, and any other caller must do so too.
  if (static_cast<int>(_selected_role_list.size()) >= unlock_number)
    return InadequateAnimal("@RoleUpperLimit");
  _selected_role_list.push_back(hero);
  PlayerDataManage::_instance->AddSelectRoleByType(hero);
  ShowSquad();
  ShowHeroes();
  // The newcomer stands at the end of the list, so his place is size - 1. ShowSquad() has to come
  // first, so that the card that pops already shows him.
  PopIn(selected_list[_selected_role_list.size() - 1]->card);
  Rate(false);
}

void RoleChooseControl::CancelSelected(RoleType hero) {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  // The heroes behind him move up one place, which is why the whole squad is drawn again.
  std::erase(_selected_role_list, hero);
  PlayerDataManage::_instance->DeleteSelectRoleByType(hero);
  ShowSquad();
  ShowHeroes();
  Rate(false);
}

// Stores the result in the chosen tile's data as well as on the button. Opening sets the button
// directly, while a change of the squad goes through ChangeMapSelect().
void RoleChooseControl::Rate(bool atOnce) {
  SelectMapData& chosen = *UIDatamManager::_instance->Now_Select_Map;
  chosen.difficulty = PlayerDataManage::_instance->GetMapStar(chosen._id);
  if (atOnce)
    difficulty->SetButton(chosen.difficulty);
  else
    difficulty->ChangeMapSelect(chosen.difficulty);
}

void RoleChooseControl::InadequateAnimal(const char* text) {
  notice->SetText(text);
  RiseAndSink(gemInadequate_plane, -34, 30);
}

void RoleChooseControl::ChooseRoleEnd() {
  if (_selected_role_list.empty()) return InadequateAnimal("@LeastOneRole");
  // The flag must be up before BeginGame(), because the map reads it.
  is_choose_finish = true;
  MapControl::_instance->BeginGame();
  CloseRoleChoosePlane();
}

void RoleChooseControl::CloseRoleChoosePlane() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  CloseLayer();
  ShowMenu(true);
}

// Under a dark wall nobody misses the board, and it costs as much as all the rest.
void RoleChooseControl::ShowMenu(bool on) {
  FadeTo(AddCompents(menu), on ? 1.f : 0.f, 0.2f);
  // A page closed within 0.35 seconds still has a call to HideBoard() waiting, which would take
  // away the board just shown. The delay is longer than the fade of 0.2 seconds, so the board goes
  // after the menu has faded.
  CancelCalls(&RoleChooseControl::HideBoard);
  if (on)
    MapControl::_instance->board->Show(true);
  else
    CallLater(&RoleChooseControl::HideBoard, 0.35f);
}

void RoleChooseControl::HideBoard() { MapControl::_instance->board->Show(false); }

// -------------------------------------------------------------------------- who waits for them
void RoleChooseControl::UpModelData() {
  const std::vector<int> enemies =
      EnemiesOf(ReadStageStaticData::_instance->GetDataByID(Chosen()._id));
  int shown = 0;
  for (int id : enemies) {
    if (shown == kFigures) break;
    const auto& monster = ReadMonsterTable::_Instance->GetDataByID(id);
    const SceneObject* source = LoadTemplate(TemplateOf(monster));
    const Figure* toy = source ? source->Below<Figure>(true) : nullptr;
    // A monster without a figure is logged and skipped before shown is raised, so it leaves no gap
    // in the row and the next one takes the place.
    if (!toy) {
      Error("RoleChooseControl", "monster {} has no template", id);
      continue;
    }
    SceneObject* place = model_root->Child(shown++);
    Figure& figure = *place->Get<Figure>();
    figure.model = toy->model, figure.with = toy->with, figure.wear = toy->wear,
    figure.dye = toy->dye;
    figure.Redress();
    const int kind = static_cast<int>(monster.Type);
    place->SetScale(kind == 3 ? 32.f : kind == 2 ? 36.f : 54.f);
  }
  for (int i = 0; i < kFigures; i++) model_root->Child(i)->Show(i < shown);
  // Indexed by the number of figures shown, 0 to kFigures, hence six entries; raising kFigures
  // needs more of them. Three figures put the root at x = 100, and a full row at 0.
  constexpr float kMiddle[] = {0, 180, 150, 100, 50, 0};
  model_root->SetLocalPosition({kMiddle[shown], model_root->LocalPosition().y, 0});
}

void RoleChooseControl::GuaiWuDrop() {
  const vec3 rest = model_root->LocalPosition();
  // Only the height is animated; x stays where UpModelData() centred the row.
  model_root->SetLocalPosition({rest.x, 1000, 0});
  Sequence()
      .Append(MoveYTo(model_root, 380, 0.5f).Ease(InOutBack))
      .Append(MoveYTo(model_root, 370, 0.2f))
      .Append(MoveYTo(model_root, 380, 0.2f));
  // The title jolts at 0.7 seconds, just as the row ends its dip: 0.5 for the fall and 0.2 for the
  // step down to 370.
  CallLater([this] { Punch(top_tip_1->object->Parent(), {0, 15, 0}, 0.5f); }, 0.7f);
}
