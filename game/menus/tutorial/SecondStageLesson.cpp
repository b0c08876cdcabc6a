#include "game/menus/tutorial/SecondStageLesson.h"

#include <utility>

#include "engine/platform/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/foundation/Landmarks.h"
#include "game/menus/LayerControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/tutorial/MainSceneGuide.h"
#include "game/menus/tutorial/TypeControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapItem.h"

namespace {
constexpr int kSecondStageAdScore = 60;

// The badge of the map tab leads to the second stage.
bool IsMapBadgeShown() {
  return LayerControler::_instence &&
         LayerControler::_instence->_redPointList[LayerControler::Map]->object->IsOn();
}
}  // namespace

void SecondStageLesson::OnClickTwoStage() {
  const LayerControler* shell = LayerControler::_instence;
  if (shell && shell->lastButtonIndex == LayerControler::Map &&
      !UIDatamManager::_instance->MapIsComplete(kSecondStage))
    ClickTile(kSecondStage);
}

// ------------------------------------------------------------------------------------- the hand
void SecondStageLesson::BeginTwoStageOne() {
  if (Player().IsClickTwoFight() || !IsMapBadgeShown() || BeginTwoStageStep != 0) return;
  const SceneObject* tile = Tile(kSecondStage);
  if (!tile) return;
  LayerControler::_instence->SetDownFiveButton(false);
  // The board may have been dragged away, and it is about to be locked.
  MapControl::_instance->ToMove(static_cast<float>(tile->Get<MapItem>()->Coordinate._stage_y),
                                true);
  InTurn([this] { InvokeBeginTwoStageOne(); }, kBreath);
}

void SecondStageLesson::InvokeBeginTwoStageOne() {
  SceneObject* tile = Tile(kSecondStage);
  if (!tile) return LayerControler::_instence->OpenAllButton();
  BeginTwoStageStep = 1;
  LayerControler::_instence->CloseAllButton(false);
  MapControl::_instance->MapPlaneClickControl(MapControl::LockAll, kSecondStage);
  MapControl::_instance->MapPlaneClickControl(MapControl::FreeOne, kSecondStage);
  MainSceneGuide::_instence->PointToPointMap(tile, 0.1f);
}

// The hand goes on even if news on another tab has put the map's badge out meanwhile: with
// everything else locked, it must not stay on the tile.
void SecondStageLesson::BeginTwoStageTwo() {
  if (BeginTwoStageStep != 1) return;
  BeginTwoStageStep = 2;
  LayerControler::_instence->SetDownFiveButton(false);
  MapControl::_instance->MapPlaneClickControl(MapControl::LockAll, kSecondStage);
  MainSceneGuide::_instence->PointToPoint(
      MapControl::_instance->FightButtonOf(kSecondStage)->object, 0.1f);
}

void SecondStageLesson::ClickBeginTwoStageTwo() {
  if (Player().IsClickTwoFight()) return;
  Player().SetIsClickTwoFight(true);
  SdkHolder().ShowAdButton(kSecondStageAdScore);  // counts as an offer; none is made
}

// ------------------------------------------------------------------------------ the second hero
void SecondStageLesson::HaveTwoRole() {
  if (Player().UnlockOneRole() || !MapControl::_instance) return;
  if (Heroes().GetUnlockRole().Count() > 1) {
    Player().SetUnlockOneRole(true);
    MapControl::_instance->MapPlaneClickControl(MapControl::FreeAll, kFirstStage);
    return;
  }
  UnlockTwoRole = true;
  Say(Speaker::Sir, "GuideSpeakAdd8", true);
  MapControl::_instance->MapPlaneClickControl(MapControl::LockAll, kFirstStage);
  if (Settings::Has("music")) return;  // reported once for each installation
  SdkHolder::LogEvent(SdkEventName::Guide_No_Anderson);
  Settings::Set("music", 1);
}

void SecondStageLesson::Continue() {
  if (!std::exchange(UnlockTwoRole, false)) return;
  OnTap(LeadToSecondHero);
  TypeControler& speech = *TypeControler::_instence;
  speech.comfirmButton->clicked.RemoveAll();
  speech.comfirmButton->clicked.Add(&speech, [](SceneObject*) { LeadToSecondHero(); });
}

// One hero is not enough for the next battle: the first award, on the information tab, is a second.
void SecondStageLesson::LeadToSecondHero() {
  HideSpeech();
  LayerControler::_instence->OnButtonChangeLayer(LayerControler::Information, nullptr, true);
  ClickTile(kFirstStage);
  MainSceneGuide::_instence->CloseThisGuide();  // it may point at the fight that he cannot begin
}
