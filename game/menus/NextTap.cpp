#include "game/menus/NextTap.h"

#include <algorithm>

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "game/menus/LayerControler.h"
#include "game/menus/MainSceneGuide.h"
#include "game/menus/NavalGuideControler.h"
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
constexpr int kFirstChapter = 1001;
constexpr float kAtFirst = 0.8f, kLater = 2.5f;  // seconds of hesitation

PlayerDataManage& Player() { return *PlayerDataManage::_instance; }
RolesDataManage& Heroes() { return *RolesDataManage::_instance; }
bool IsBeforeSecondBattle() { return Player().NavalGuideStep() == 2; }
bool IsOn(int tab) { return LayerControler::_instence->lastButtonIndex == tab; }
SceneObject* KeyOf(int tab) { return LayerControler::_instence->_buttonList[tab]->object; }

SceneObject* ToSecondHero() {
  if (!IsOn(LayerControler::Information)) return KeyOf(LayerControler::Information);
  for (const ProgressRow* row : InformationControler::_instence->object->AllBelow<ProgressRow>())
    if (row->claim->object->IsVisible()) return row->claim->object;
  return nullptr;
}

bool WaitsForFirstLevel() {
  const auto hasRisen = [](const RolesDataSave& hero) { return hero._role_level > 1; };
  return std::none_of(Heroes()._save_data.begin(), Heroes()._save_data.end(), hasRisen) &&
         Heroes().IsEnoughGold(DataStruct::RoleType::Role_MachineGun);
}

SceneObject* ToFirstLevel() {
  if (!IsOn(LayerControler::Heroes)) return KeyOf(LayerControler::Heroes);
  const RoleControl& wall = *RoleControl::_instance;
  if (wall.is_RoleDetailsPlane) return RoleDetails::_instance->up_button->object;
  for (const Ref<RoleIcon>& pack : wall.roleicon_list)
    if (pack->Role_CanUp) return pack->object;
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
  if (place != glm::clamp(place, vec2(0), ui::ScreenSize())) return false;
  if (target.Get<Rect>()) return ui::WhyNotTappable(target).empty();
  const std::vector<SceneObject*> hits = ui::HitsAt(place);
  return target.IsVisible() && !hits.empty() &&
         hits.front()->Above<ScrollView>() == MapControl::_instance->map_slider.get();
}

// Who looks around the other tabs later on is left in peace, and so is who has something to dig.
SceneObject* ToNextBattle() {
  if (!IsOn(LayerControler::Map))
    return IsBeforeSecondBattle() ? KeyOf(LayerControler::Map) : nullptr;
  const MapControl& map = *MapControl::_instance;
  for (const Ref<Button>& fight : {map.begingame_button, map.begingame_new_button})
    if (IsFree(*fight->object)) return fight->object;
  if (IsFree(*map.mining_button->object) && Player().GetShovelNumber() > 0) return nullptr;
  return NextStreet();
}

SceneObject* Advice() {
  if (Player().NavalGuideStep() < 2 || NavalGuideControler::IsTeaching() ||
      ChapterDataManager::_instance->GetLastPassChater() != kFirstChapter)
    return nullptr;
  if (Heroes().GetUnlockRole(0).Count() < 2) return ToSecondHero();
  if (IsBeforeSecondBattle() && WaitsForFirstLevel()) return ToFirstLevel();
  return ToNextBattle();
}
}  // namespace

void NextTap::Update() {
  SceneObject* advice = Advice();
  if (advice && !IsFree(*advice)) advice = nullptr;
  if (advice != advice_.get()) since_ = Time::now;
  advice_ = advice;
  const bool hesitates = Time::now - since_ >= (IsBeforeSecondBattle() ? kAtFirst : kLater);
  MainSceneGuide::_instence->Suggest(hesitates ? advice : nullptr);
}
