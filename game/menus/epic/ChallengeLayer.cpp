/*
 * Runs the epic challenge: its icon beside the map, the offer to open it, and the page with
 * difficulty, remaining plays, ad and fight button. The page draws from the saved cavern data, and
 * SetData redraws it whenever the countdown ends, the language changes or an ad is rewarded.
 * Starting a fight sets isShowChallenge, which survives the change of scene, so the next Started
 * reopens the page through ComeBack. Entering and leaving both block touches on the map until
 * their last delayed step releases them.
 */
#include "game/menus/epic/ChallengeLayer.h"

#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "engine/platform/WallClock.h"
#include "engine/time/Chance.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/Countdown.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/LayerControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/epic/MedalShop.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/Tally.h"
#include "game/services/SdkHolder.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/OpenChallengePop.h"
#include "game/store/Purchase.h"
#include "game/store/gifts/OfferChain.h"
#include "game/store/gifts/PackagePopup.h"

REGISTER(ChallengeLayer, UIBase)

using namespace std::chrono_literals;
using DataStruct::PlayScene;
using DataStruct::PlayType;

namespace {

constexpr int kPlays = 3;
constexpr int kStampLayer = 0, kSheenLayer = 1;                     // of the animator
constexpr float kPageComes = .3f, kCloseButtonComes = .6f;          // seconds
constexpr float kCloseButtonRises = 100, kCloseButtonMoves = .25f;  // units, seconds
constexpr float kStampFalls = .8f;                                  // seconds after the way home

const CavernSave& Saved() { return Epic()._save_data; }

std::string PictureOf(int difficulty) { return "UI/Epic/Epic" + std::to_string(difficulty); }

// Beyond the last difficulty any street will do.
PlayScene NextPlace() {
  // A land of 2 and a street of 3 make 23, which GetScenesName reads as Scene_forest_03.
  if (Saved()._is_open_endless) return PlayScene(10 * Chance::Int(1, 4) + Chance::Int(1, 5));
  return PlayScene(
      ReadCavernStageData::_instance->GetDataByLevel(Saved()._difficulty, Saved()._level).Type);
}

}  // namespace

void ChallengeLayer::Started() {
  SetMovePositon({0, ui::ScreenSize().y}, {0, 0});
  // Kept before anything moves the button; its later rises and falls are measured from here.
  closeRest_ = closeButton->LocalPosition().y;
  const auto showAnew = [this] { SetData(); };
  CountDown(*RefreshTime, UtcNow()).ended.Add(this, showAnew);
  ReadTextConfig::languageChanged.Add(this, showAnew);
  MainLayerShow();
  CallLater(&ChallengeLayer::OpenChllengePop, 0);
  // Taking the flag also clears it, so a later start of the menu without a fight does not open the
  // page.
  if (std::exchange(UIDatamManager::_instance->isShowChallenge, false))
    CallLater(&ChallengeLayer::ComeBack, 0);  // once the menu's bars stand
}

// ------------------------------------------------------------------------------ beside the map
void ChallengeLayer::MainLayerShow() { mainSceneObj->Show(Saved()._is_open); }

void ChallengeLayer::LockMainIcon(bool locked) {
  mainSceneObj->Get<Button>()->interactable = !locked;
}

Image& ChallengeLayer::ShowMainIcon() {
  MainLayerShow();
  Layout::ArrangeAll();  // its neighbours make room at once
  return *mainSceneObj->Child("Picture")->Get<Image>();
}

void ChallengeLayer::OpenChllengePop() {
  // The offer waits its turn: it may come once the package popup has opened, after a return
  // through the loading screen, or when no offer chain is on.
  const bool isFree =
      PackagePopup::hasOpened || UIDatamManager::_instance->is_entergame || !OfferChain::IsAnyOn();
  if (Saved()._is_open || PassedStages().size() < kStreetsToEpic || !isFree) return;
  MapControl::WhenAtRest([] {
    if (Saved()._is_open) return;  // it was dug up meanwhile
    OpenChallengePop::_instence->OpenLayer();
    Epic().OpenCavernStage();
  });
}

// ------------------------------------------------------------------------------------ the page
void ChallengeLayer::OpenLayer() {
  PlayBigClick();
  // Enter below runs first, so the page is already filled when it opens 0.3 seconds later.
  CallLater(&ChallengeLayer::InvokeOpen, kPageComes);
  Enter(false);
}

void ChallengeLayer::ComeBack() {
  if (NavalGuideControler::IsTeaching()) return;  // the page would cover what the hand points at
  InvokeOpen();
  // Endless mode has no further difficulty picture to stamp, so a rise into it is shown without
  // the animation.
  const bool levelUp = Epic().is_difficultUp && !Saved()._is_open_endless;
  Enter(levelUp);
  if (levelUp) CallLater(&ChallengeLayer::UpLevel, kStampFalls);
}

void ChallengeLayer::Enter(bool levelUp) {
  // Released by ShowCloseButton. CloseLayer blocks again and InvokeClose releases, so a path that
  // skips the delayed step would leave the map dead to touch.
  MapControl::_instance->OpenNoTouch();  // until the way back is there
  EffectSoundManager::PlayLoopMusic(EffectSoundType::关卡_史诗挑战首页);
  LayerControler::_instence->InChallengeLayer();
  closeButton->Show(false);
  SetData(levelUp);
  Get<MedalShop>()->SetData();  // medals may have come since the menu started
  CallLater(&ChallengeLayer::ShowCloseButton, kCloseButtonComes);
}

void ChallengeLayer::ShowCloseButton() {
  const vec3 place = closeButton->LocalPosition();
  // Starts from closeRest_ rather than the present height, because CloseLayer leaves the button
  // 100 units low; otherwise it would sink further at each opening.
  closeButton->SetLocalPosition({place.x, closeRest_ - kCloseButtonRises, place.z});
  closeButton->Show(true);
  MoveYTo(closeButton, closeRest_, kCloseButtonMoves);
  MapControl::_instance->CloseNoTouch();
}

void ChallengeLayer::CloseLayer() {
  PlayBigClick();
  MapControl::_instance->OpenNoTouch();
  EffectSoundManager::PlayLoopMusic(EffectSoundType::大厅);
  LayerControler::_instence->OutChanllengeLayer();
  MoveYTo(closeButton, closeRest_ - kCloseButtonRises, kCloseButtonMoves);
  // Waits as long as the button's move, so the page does not vanish before the button has left.
  CallLater(&ChallengeLayer::InvokeClose, kCloseButtonMoves);
}

void ChallengeLayer::InvokeClose() {
  // The qualified name is needed: a plain CloseLayer would call this class's own and start the
  // leaving over again.
  UIBase::CloseLayer();
  MapControl::_instance->CloseNoTouch();
}

void ChallengeLayer::SetData(bool levelUp) {
  ShowDifficulty(levelUp);
  ShowPlays();
}

void ChallengeLayer::ShowDifficulty(bool levelUp) {
  // levelUp counts as 0 or 1. After a rise to difficulty 3 the page first shows Epic2, so that
  // UpLevel can bring Epic3 in over it.
  difficulty->SetSprite(PictureOf(Saved()._difficulty - levelUp));
  difficulty->object->Show(!Saved()._is_open_endless);
  nextDifficulty->object->Show(false);
  endlessImage->Show(Saved()._is_open_endless);
}

void ChallengeLayer::ShowPlays() {
  const int plays = Saved()._play_number;
  const bool canPlay = plays > 0;
  fightText->SetText(fmt::format("{} [{}/{}]", GetText("UI", "Fight"), plays, kPlays));
  // These three languages get smaller letters; the others use 50.
  fightText->fontSize = ByLanguage({{Italian, 40}, {French, 40}, {Portuguese, 40}}, 50);
  fightButton->interactable = canPlay;
  Get<Animator>()->Play(canPlay ? "Sheen" : "Plain", kSheenLayer);
  // Offered when no play is left, the extra one from an ad has not been taken yet, and the build
  // is not a channel build.
  adButton->object->Show(!canPlay && !Saved()._isshowad && !SdkHolder::IsChannel());
  RefreshTime->object->Show(plays < kPlays);
  if (plays >= kPlays) return;
  // The extra millisecond puts the end just past the moment the next play is due, so the redraw it
  // triggers does not come early.
  CountDown(*RefreshTime, UtcNow() + Epic().GetUpdatePlayTime() + 1ms, [](int64_t seconds) {
    return GetText("UI", "ChallengeTime") + " " +
           ToolControler::TextColor("FFE045", ToolControler::SecondToTimeStr(seconds));
  });
}

// ---------------------------------------------------------------------------------- a new level
void ChallengeLayer::UpLevel() {
  nextDifficulty->SetSprite(PictureOf(Saved()._difficulty));
  nextDifficulty->object->Show(true);
  Get<Animator>()->Play("DifficultLevelUp", kStampLayer);
}

// Puts the new difficulty into the lasting picture and hides the stamped one, which now shows the
// same.
void ChallengeLayer::LevelUpEvent() { ShowDifficulty(false); }

// --------------------------------------------------------------------------------- the buttons
void ChallengeLayer::OnFightButton() {
  PlayBigClick();
  // The order matters: a tap without plays returns before isLeaving_ is set. Once it is set, a
  // second tap cannot start another play while the scene is changing.
  if (Saved()._play_number <= 0 || std::exchange(isLeaving_, true)) return;
  Epic().StartPlay();
  UIDatamManager::_instance->isShowChallenge = true;
  MapControl::_instance->LeaveFor(PlayType::CAVERN, UIDatamManager::GetScenesName(NextPlace()));
  Tally(Player()._save_data.Play_Cavern, 1, SdkEventName::Play_Cavern, "Cavern");
}

void ChallengeLayer::ADShow() {
  PlayBigClick();
  // The countdown may have brought a play since the button was shown, and then no ad is needed.
  if (Saved()._play_number > 0) return;
  const auto report = [] { SdkHolder::LogEvent("adv_action", {{"scene", "9"}}); };
  const auto play = [this, report] {
    report();
    // Saved before SetData redraws, so the ad button stays hidden even when the extra play has
    // been used.
    Epic()._save_data._isshowad = true;
    Epic().AddTime();
    SetData();
  };
  // Both callbacks log the ad, but the extra play is added in the first alone.
  WatchAd(this, "Epic Challenge Extra", play, report);
}

void ChallengeLayer::OnRankingButton() {
  PlayBigClick();
  SdkHolder::ShowLeaderboard(SdkLeaderboard::Infinite_Mode);
}
