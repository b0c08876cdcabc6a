/*
 * Works out once a frame what a newcomer could tap next and hands it to MainSceneGuide after a
 * spell of hesitation. Advice() picks a branch from the profile, the open tab and the last battle,
 * and the helpers turn it into an object on the screen. Update() then drops a target that cannot
 * be tapped right now and times how long the advice has stood unchanged. A helper that finds
 * nothing returns nullptr, which means no hand.
 */
#include "game/menus/NextTap.h"

#include <algorithm>

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "game/foundation/UIDatamManager.h"
#include "game/menus/LayerControler.h"
#include "game/menus/MainSceneGuide.h"
#include "game/menus/NavalGuideControler.h"
#include "game/menus/RoleChooseControl.h"
#include "game/menus/RoleControl.h"
#include "game/menus/RoleDetails.h"
#include "game/menus/RoleIcon.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"

REGISTER(NextTap, Component)

namespace {
constexpr int kFirstChapter = 1001, kLost = 2;
constexpr float kAtFirst = 0.8f, kLater = 2.5f;  // seconds of hesitation

PlayerDataManage& Player() { return *PlayerDataManage::_instance; }
RolesDataManage& Heroes() { return *RolesDataManage::_instance; }
bool IsBeforeSecondBattle() { return Player().NavalGuideStep() == 2; }
// No last tile counts as not beaten.
bool WasBeaten() {
  const auto& last = UIDatamManager::_instance->Last_Select_Map;
  return last && last->last_GameState == kLost;
}
bool IsChoosingSquad() { return RoleChooseControl::_instance->thisLayer->IsOn(); }
bool IsOn(int tab) { return LayerControler::_instence->lastButtonIndex == tab; }
SceneObject* KeyOf(int tab) { return LayerControler::_instence->_buttonList[tab]->object; }

// Two steps: first the key of the tab, then, once that tab is open, the first row whose claim
// button is visible.
SceneObject* ToSecondHero() {
  if (!IsOn(LayerControler::Information)) return KeyOf(LayerControler::Information);
  for (const ProgressRow* row : InformationControler::_instence->object->AllBelow<ProgressRow>())
    if (row->claim->object->IsVisible()) return row->claim->object;
  return nullptr;
}

// Both the decision to advise a level and the choice of the card rest on this test, so the hand
// does not lead to a hero who cannot be paid for.
bool CanRise(DataStruct::RoleType hero) {
  return Heroes().IsRoleUnLock(hero) && !Heroes().IsRoleMaxLevel(hero) &&
         Heroes().IsEnoughGold(hero) && Heroes().IsEnoughFragment(hero);
}

// Once to learn how; and after a defeat, as long as the gold lasts.
bool ShouldBuyALevel() {
  const auto any = [](auto is) {
    return std::any_of(Heroes()._save_data.begin(), Heroes()._save_data.end(), is);
  };
  // One hero above level 1 is enough: from then on a defeat is needed before levels are advised
  // again.
  const bool knowsHow = any([](const RolesDataSave& hero) { return hero._role_level > 1; });
  return (WasBeaten() || (IsBeforeSecondBattle() && !knowsHow)) &&
         any([](const RolesDataSave& hero) { return CanRise(hero._role_type); });
}

SceneObject* ToLevel(SceneObject* closePage) {
  if (!IsOn(LayerControler::Heroes)) return KeyOf(LayerControler::Heroes);
  const RoleControl& wall = *RoleControl::_instance;
  // With a hero's page open the cards are not the target: the hand shows the upgrade button, or
  // the way out if this hero cannot rise, so that another can be picked.
  if (wall.is_RoleDetailsPlane)
    return CanRise(wall.Now_Role_Type) ? RoleDetails::_instance->up_button->object : closePage;
  for (const Ref<RoleIcon>& pack : wall.roleicon_list)
    if (CanRise(pack->roleType)) return pack->object;
  return nullptr;
}

// Somebody who could go along and would stay at home.
SceneObject* ToFullSquad(const RoleChooseControl& squad) {
  if (std::ssize(squad._selected_role_list) >= squad.unlock_number) return nullptr;
  for (const RoleChooseStruct& hero : squad.unselect_data_list)
    if (Heroes().IsRoleUnLock(hero._type) && !squad.GetRoleSelectState(hero._type)) return hero._obj;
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
  const vec2 place = ui::ScreenPoint(target);
  // Clamping moves a point that lies off the screen, so any difference means outside: on a screen
  // 1080 wide, x = 1100 becomes 1080 and the target is refused.
  if (place != glm::clamp(place, vec2(0), ui::ScreenSize())) return false;
  if (target.Get<Rect>()) return ui::WhyNotTappable(target).empty();
  // A target without a Rect, such as a street, has no tappable state to ask for. It is free if the
  // first thing hit at its place belongs to the map's own scroll view, so nothing else lies over
  // it.
  const std::vector<SceneObject*> hits = ui::HitsAt(place);
  return target.IsVisible() && !hits.empty() &&
         hits.front()->Above<ScrollView>() == MapControl::_instance->map_slider.get();
}

// Who looks around the other tabs later on is left in peace, and so is who has something to dig.
SceneObject* ToNextBattle() {
  if (!IsOn(LayerControler::Map))
    return IsBeforeSecondBattle() || WasBeaten() ? KeyOf(LayerControler::Map) : nullptr;
  const MapControl& map = *MapControl::_instance;
  for (const Ref<Button>& fight : {map.begingame_button, map.begingame_new_button})
    if (IsFree(*fight->object)) return fight->object;
  if (IsFree(*map.mining_button->object) && Player().GetShovelNumber() > 0) return nullptr;
  return NextStreet();
}

}  // namespace

SceneObject* NextTap::Advice() const {
  if (Player().NavalGuideStep() < 2 || NavalGuideControler::IsTeaching() ||
      ChapterDataManager::_instance->GetLastPassChater() != kFirstChapter)
    return nullptr;
  // The order matters: a second hero comes before everything else, and an open squad choice comes
  // before levels and streets.
  if (Heroes().GetUnlockRole(0).Count() < 2) return ToSecondHero();
  if (IsChoosingSquad()) return ToFullSquad(*RoleChooseControl::_instance);
  return ShouldBuyALevel() ? ToLevel(closeHeroPage) : ToNextBattle();
}

void NextTap::Update() {
  SceneObject* advice = Advice();
  if (advice && !IsFree(*advice)) advice = nullptr;
  // Compare before advice_ is overwritten. Only a change of advice restarts the clock, and a
  // target that was blocked for a moment starts again from zero. Advice that appears at second 10
  // is shown from 12.5, or from 10.8 where kAtFirst holds.
  if (advice != advice_.get()) since_ = Time::now;
  advice_ = advice;
  const float patience = IsBeforeSecondBattle() || IsChoosingSquad() ? kAtFirst : kLater;
  MainSceneGuide::_instence->Suggest(Time::now - since_ >= patience ? advice : nullptr);
}
