#include <algorithm>

#include "engine/play/Driver.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "game/menus/LayerControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/RoleChooseControl.h"
#include "game/menus/heroes/RoleControl.h"
#include "game/menus/heroes/RoleDetails.h"
#include "game/menus/heroes/RoleIcon.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/progression/LevelReward.h"
#include "game/progression/LevelTrack.h"
#include "game/progression/ProgressRow.h"
#include "game/rewards/GetNewRole.h"
#include "game/selfplay/Newcomer.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/ChapterItem.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"

namespace {
constexpr int kMostLead = 3;  // levels before the others

bool IsBeforeSecondBattle() { return Player().NavalGuideStep() == MainLine::ToSecondBattle; }
bool WasBeaten() {
  const auto& last = UIDatamManager::_instance->Last_Select_Map;
  return last && last->last_GameState == SelectMapData::Lost;
}
bool IsChoosingSquad() { return RoleChooseControl::_instance->thisLayer->IsOn(); }
bool IsOn(int tab) { return LayerControler::_instence->lastButtonIndex == tab; }
SceneObject* ButtonOf(int tab) { return LayerControler::_instence->_buttonList[tab]->object; }

// Before the second battle he fetches the second hero alone: he wants to fight.
bool ShouldFetchRewards() {
  if (IsBeforeSecondBattle() && Heroes().GetUnlockRole().Count() > 1) return false;
  return InformationControler::_instence->RefreshRedPoint();
}

// Heroes and shovels are found here too.
SceneObject* ToReward() {
  if (!IsOn(LayerControler::Information)) return ButtonOf(LayerControler::Information);
  const InformationControler& page = *InformationControler::_instence;
  for (const ProgressRow* row : page.object->AllBelow<ProgressRow>())
    if (row->getRewardButton->object->IsVisible()) return row->getRewardButton->object;
  if (page.refreshRedPoint->IsVisible()) return page.refreshButton->object;
  if (page.achiveReadPoint->IsOn()) return page.achiveButton->object;
  if (page.taskReadPoint->IsOn()) return page.taskButton->object;
  for (const Ref<LevelReward>& gift : page.LevelRewardObj->rewardIconList)
    if (gift->object->IsOn() && gift->IsWaiting()) return gift->object;
  return nullptr;
}

bool CanRise(DataStruct::RoleType hero) {
  return Heroes().IsRoleUnLock(hero) && !Heroes().IsRoleMaxLevel(hero) &&
         Heroes().IsEnoughGold(hero) && Heroes().IsEnoughFragment(hero) &&
         Heroes().IsEnoughTacticalGuide(hero);
}

int Growth(const RolesDataSave& hero) {
  constexpr int kMostLevelsOfARank = 50;
  return hero._role_rank * kMostLevelsOfARank + hero._role_level;
}

// Of those who can rise, the one who has grown least.
const RolesDataSave* Weakest() {
  const RolesDataSave* weakest = nullptr;
  for (const RolesDataSave& hero : Heroes()._save_data)
    if (CanRise(hero._role_type) && (!weakest || Growth(hero) < Growth(*weakest))) weakest = &hero;
  return weakest;
}

// One to learn how, then about one for every street; after a defeat as long as the gold lasts.
bool ShouldBuyALevel() {
  const RolesDataSave* weakest = Weakest();
  if (!weakest) return false;
  if (!IsBeforeSecondBattle()) return WasBeaten() || Growth(*weakest) < PassedStages().Count() - 1;
  return std::none_of(Heroes()._save_data.begin(), Heroes()._save_data.end(),
                      [](const RolesDataSave& hero) { return hero._role_level > 1; });
}

SceneObject* ToLevel() {
  if (!IsOn(LayerControler::Heroes)) return ButtonOf(LayerControler::Heroes);
  const RoleControl& wall = *RoleControl::_instance;
  if (wall.is_RoleDetailsPlane) {
    const int lead = Growth(*Heroes().GetRoleDataByType(wall.Now_Role_Type)) - Growth(*Weakest());
    if (!CanRise(wall.Now_Role_Type) || lead >= kMostLead) return drive::At("HeroClose");
    const RoleDetails& page = *RoleDetails::_instance;
    return (page.up_button->object->IsOn() ? page.up_button : page.upquality_button)->object;
  }
  for (const Ref<RoleIcon>& pack : wall.roleicon_list)
    if (pack->roleType == Weakest()->_role_type) return pack->object;
  return nullptr;
}

// A hero who could go along and would stay at home.
SceneObject* ToFullSquad(const RoleChooseControl& squad) {
  if (std::ssize(squad._selected_role_list) >= squad.unlock_number) return nullptr;
  for (const RoleChooseStruct& hero : squad.unselect_data_list)
    if (Heroes().IsRoleUnLock(hero._type) && !squad.GetRoleSelectState(hero._type))
      return hero._obj;
  return nullptr;
}

// The first street of the board that is open and not won.
SceneObject* NextStreet() {
  for (const Ref<SceneObject>& tile : MapGeneration::_instance->mapItem_List) {
    const MapItem& street = *tile->Get<MapItem>();
    if (street.is_Unlock && !street.is_clearance && !street.is_supermap) return tile;
  }
  return nullptr;
}

bool IsFree(SceneObject& target) {
  if (target.Get<Rect>()) return ui::WhyNotTappable(target).empty();
  return target.IsVisible() && MapControl::_instance->IsInReach(*target.Get<MapItem>());
}

SceneObject* FightButton() {
  const MapControl& map = *MapControl::_instance;
  for (const Ref<Button>& fight : {map.begingame_button, map.begingame_new_button})
    if (IsFree(*fight->object)) return fight->object;
  return nullptr;
}

bool ShowsAnOldBoard() {
  return ChapterControl::_instance->now_chapter_ID != ChapterControl::_instance->new_chapter_ID;
}

// The gifts along their bars come first.
SceneObject* OutOfTheChapters(const ChapterControl& chapters) {
  for (const Ref<ChapterItem>& card : chapters.chapter_obj_list)
    for (const Ref<Button>& gift : card->reward_list)
      if (gift->object->IsVisible() && gift->interactable) return gift->object;
  if (!ShowsAnOldBoard()) return chapters.close_button->object;
  for (const Ref<ChapterItem>& card : chapters.chapter_obj_list)
    if (card->chapter_ID == chapters.new_chapter_ID) return card->object->Below<Button>()->object;
  return nullptr;
}

SceneObject* ToNextBattle() {
  if (!IsOn(LayerControler::Map)) return ButtonOf(LayerControler::Map);
  if (SceneObject* fight = FightButton()) return fight;
  const ChapterControl& chapters = *ChapterControl::_instance;
  return ShowsAnOldBoard() || chapters.GetUncollectedNumber() > 0
             ? chapters.openchapter_button.get()
             : NextStreet();
}

SceneObject* Wish() {
  if (IsChoosingSquad()) return ToFullSquad(*RoleChooseControl::_instance);
  if (const ChapterControl& chapters = *ChapterControl::_instance; chapters.is_open_chapter)
    return OutOfTheChapters(chapters);
  const bool isBuying = IsOn(LayerControler::Heroes) && ShouldBuyALevel();
  if (!isBuying && ShouldFetchRewards())
    if (SceneObject* reward = ToReward()) return reward;
  return ShouldBuyALevel() ? ToLevel() : ToNextBattle();
}
}  // namespace

SceneObject* Newcomer::NextWish() {
  SceneObject* newHero = GetNewRole::_instence->maskButton->object;  // goes by a tap anywhere
  if (newHero->IsOn()) return IsFree(*newHero) ? newHero : nullptr;
  if (Player().NavalGuideStep() < MainLine::ToSecondBattle || NavalGuideControler::IsTeaching())
    return nullptr;
  const Ref<SceneObject> wish = Wish();
  if (wish && wish->Get<Rect>()) drive::ScrollTo(*wish);
  return wish && IsFree(*wish) ? wish.get() : nullptr;
}
