/*
 * Runs the display around a battle: it prepares the panels, handles the speed and captain buttons,
 * and clears up at the end. InitGameUI chooses panels, counter and speed from the stage data and
 * the rules of the current mode. HideGamePlane takes down what belongs to the battle, and GameOver
 * calls it before loading the main menu. The object outlives its scene, so texts, widths and the
 * shift of the top row carry over and have to be set right for each new battle.
 */
#include "game/battle/hud/GamingUI.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/WorldPicture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/battle/Mode.h"
#include "game/battle/hud/ArrowUITipControl.h"
#include "game/battle/hud/GameProgress.h"
#include "game/battle/hud/GamingRoleSkill.h"
#include "game/battle/hud/PickupControl.h"
#include "game/battle/hud/ReviveUI.h"
#include "game/battle/scenery/GlobalConfig.h"
#include "game/battle/tower/GuardModeSkillControl.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/tutorial/Moment.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/PublicSettlement.h"
#include "game/services/SdkHolder.h"

REGISTER(GamingUI, UIBase)

using DataStruct::PlayType;

namespace {

constexpr int kTallShift = -50;  // clear of a tall screen's rounded top

// The first streets teach to fight, not to hurry.
bool IsLessonStage(int stage) {
  return (stage >= kFirstStage && stage <= 1009) || stage == 10001 || stage == 10011;
}

std::string SpeedText(float speed) { return fmt::format("x{}", speed); }

// The map chosen in the menu decides, and only in normal play. Without a menu or a chosen map the
// answer is no. StageDataManage must exist.
bool HasBossAtTheEnd() {
  const UIDatamManager* menu = UIDatamManager::_instance;
  return StageDataManage::_instance->_now_play_type == PlayType::NORMAL && menu &&
         menu->Now_Select_Map && menu->Now_Select_Map->_boss_point > 0;
}

// Unset panels are skipped, so the caller can pass its whole list unchecked.
void Hide(std::initializer_list<SceneObject*> panels) {
  for (SceneObject* panel : panels)
    if (panel) panel->Show(false);
}

}  // namespace

// The first one stays for the whole run of the game; a stage that brings another loses it.
void GamingUI::Created() {
  // Returns before the assignment, so _instance goes on pointing to the one that stays.
  if (_instance && _instance.get() != this) return World::Destroy(object);
  _instance = this;
}

void GamingUI::Started() {
  for (const Ref<Button>& button :
       {stop_button, continuegame_button, backhome_button, gameover_button})
    UIDatamManager::AddTriggersListener(button->object, true);
  UIDatamManager::AddTriggersListener(switchRole_button->object, false);
  KeepClearOfTop();
  object->Keep();
}

// Each battle anew: the window may have been made tall since the last one, or is tall no more.
void GamingUI::KeepClearOfTop() {
  const bool isTall = UIDatamManager::IsFullScreen();
  // Stores the new state and compares it with the old one in one step. The shift is relative, so
  // it may be made only on a change: two tall battles in a row move the row by -50 once, and a
  // later normal window moves it back by 50.
  if (std::exchange(isLowered_, isTall) == isTall) return;
  for (SceneObject* top : top_row)
    UIDatamManager::SetUIPostion(top, isTall ? kTallShift : -kTallShift);
}

void GamingUI::Animate(const char* state, Layer layer) { Get<Animator>()->Play(state, layer); }

// ------------------------------------------------------------------------------------ setting up
void GamingUI::InitGameUI() {
  KeepClearOfTop();
  ShowSpeedButton();
  if (UIDatamManager::_instance) UIDatamManager::_instance->gameState = GameState::Gaming;
  Teach(Moment::FirstBattleBegins);
  Teach(Moment::SecondBattleBegins);
  // An empty list, so the ranks of the last battle do not stay on the display.
  UpdataKillRank({});
  for (const auto& panel :
       {Gaming_Plane, PickTip_plane, DropBlood_plane, Directive_Plane, remain_zombies_plane})
    panel->Show(true);
  // The children go by their place: UpdataKillText writes the caption into 0 and the number into
  // 1. A third one need not exist.
  if (SceneObject* extra = remain_zombies_plane->Child(2)) extra->Show(false);
  const NavalGuideControler* guide = NavalGuideControler::_instence;
  // The stage number alone is not enough: the mode must have stages and the guide must be running.
  // Only then is the stop button left out.
  const bool isFirstLesson = RulesNow().hasStages &&
                             StageDataManage::_instance->_stage_id == kFirstStage && guide &&
                             guide->IsNavalGuide();
  stop_button->object->Show(!isFirstLesson);
  ShowMode();
  // Passing true makes this call choose the plate, the caption and whether the number is seen at
  // all; later calls need only pass the number.
  UpdataKillText(0, true);
  if (PublicSettlement::_instance)
    PublicSettlement::_instance->gameState = GameSettlementState::None;
  GamingRoleSkill::_intance->RoleSkillPlaneIsDisplay(true);
  const float speed = PlayerDataManage::_instance->GetGlobleTimeScale();
  // HideGamePlane put the scale back to 1, so the player's kept speed is applied again. Anything
  // below 1 counts as 1: a kept 0.5 runs at 1 and reads "x1.0".
  Time::SetScale(std::max(speed, 1.f));
  AddSpeedText->SetText(speed >= 1 ? SpeedText(speed) : "x1.0");
}

void GamingUI::ShowSpeedButton() {
  const NavalGuideControler* guide = NavalGuideControler::_instence;
  // Without a guide this is false, and the stage number alone decides about the button.
  const bool isFirstSteps =
      guide && guide->GuideStep == 0 && NavalGuideControler::IsLevelOneGuide();
  EnableAddSpeedButton(!IsLessonStage(FoughtTile()) && !isFirstSteps);
}

void GamingUI::ShowMode() {
  const PlayType type = StageDataManage::_instance->_now_play_type;
  // Without the guide object nothing is taught here, not even the first escape.
  if (type == PlayType::ESCAPE && NavalGuideControler::_instence) {
    if (PlayerDataManage::_instance->NavalGuideChallenge())
      NavalGuideControler::_instence->EscapeGuidanceBegin();
    else
      Teach(Moment::FirstEscapeBegins);
  }
  const auto panel = RulesNow().panel;
  // The rules hold a pointer to a member of GamingUI, not an object, so it is resolved on this
  // instance. A mode without a panel yields null, and ShowPanels then hides all three.
  ShowPanels(panel ? (this->*panel).get() : nullptr, IsStreet(type));
  // Back to the stored full width, since the bar is the same object in every battle.
  RectOf(*defensetower_blood->object).SetWidth(defensetower_blood_w);
  for (const auto& level : {gameprogress_challenge_text, difficultytip_survival_text})
    level->SetText("");  // or a run's first one would be hailed as a step up from the last run
  if (IsTowerBattle() && GuardModeSkillControl::_instance)
    GuardModeSkillControl::_instance->SetData();
}

// A street can be left, which loses it. The other runs are settled with what they brought.
void GamingUI::ShowPanels(SceneObject* ofMode, bool mayLeave) {
  for (const auto& panel : {Gaming_Existence_Plane, Gaming_Challenge_Plane, Gaming_GuardMode_Plane})
    panel->Show(panel == ofMode);
  // Seen with the challenge and the guard panel, but not with the existence panel or in a mode
  // that has none.
  gameprogress_challenge_text->object->Show(ofMode && ofMode != Gaming_Existence_Plane);
  continuegame_button->object->Show(true);
  backhome_button->object->Show(mayLeave);
  gameover_button->object->Show(!mayLeave);
}

// --------------------------------------------------------------------------------------- counter
void GamingUI::UpdataKillText(int number, bool is_init) {
  const bool isStreet = IsStreet(StageDataManage::_instance->_now_play_type);
  // In other modes the number is hidden by the first call, so there is nothing to write.
  if (isStreet) remain_zombies_plane->Child(1)->Get<Text>()->SetText(AmountText(number));
  if (!is_init) return;
  // A boss at the end of the stage takes precedence over the plate the mode's rules name.
  remain_zombies_plane->Get<Image>()->SetSprite(HasBossAtTheEnd() ? "UI/公用/顶部统计_boss关"
                                                                  : RulesNow().counterPlate);
  remain_zombies_plane->Child(0)->Get<Text>()->SetText(GetText("UI", RulesNow().counter));
  remain_zombies_plane->Child(1)->Show(isStreet);
}

void GamingUI::UpdataKillRank(const std::vector<KillRankStruct>& ranks) {
  // Only a config that switches the ranks off stops here; without any config they are kept.
  if (GlobalConfig::_instance && !GlobalConfig::_instance->bShowKiller) return;
  killRank_list = ranks;
  // Stable, so equal kills keep the order they came in: 3, 5, 3 becomes 5, then the first 3, then
  // the second.
  std::stable_sort(killRank_list.begin(), killRank_list.end(),
                   [](const auto& a, const auto& b) { return a.kill_number > b.kill_number; });
  if (killRank_parent)
    for (SceneObject* line : killRank_parent->Children()) line->Show(false);
}

// ------------------------------------------------------------------------------ speed and captain
void GamingUI::AddGameSpeed() {
  if (!PlayerDataManage::_instance) return;
  PlayerDataManage::_instance->LoopGlobaleTimeScale();
  // Read back rather than worked out, so the label shows the step PlayerDataManage settled on.
  AddSpeedText->SetText(SpeedText(PlayerDataManage::_instance->GetGlobleTimeScale()));
}

void GamingUI::EnableAddSpeedButton(bool on) { AddSpeedButton->object->Show(on); }

void GamingUI::SwitchRole() {
  PlayClick();
  SoldierMgr& squad = *SoldierMgr::_instance;
  squad.ChangeCaptain();
  // Read only after the change. If there is no captain, or he has no RoleController, the icon
  // stays as it was.
  const RoleController* captain = squad._captain ? squad._captain->Get<RoleController>() : nullptr;
  if (!captain) return;
  UpdataRoleIcon(captain->_role_type);
  UIDatamManager::_instance->PlayRoleUp(captain->_role_type);
  Debug("GamingUI", "切换角色");
}

void GamingUI::UpdataRoleIcon(DataStruct::RoleType hero) {
  switchRole_button->object->FindDeep("头像")->Get<Image>()->sprite =
      UIDatamManager::_instance->GetRoleIcon(hero, UIDatamManager::Bust);
}

void GamingUI::OpenSwitchRole() {
  SceneObject* button = switchRole_button->object;
  // A button on its way out is still on, so being on is not enough to stop here: one that is
  // leaving must be brought back.
  if (button->IsOn() && !switchRoleLeaves_.IsRunning()) return;
  // Stopped before PopIn, or the two motions would work on the same button at once.
  switchRoleLeaves_.Stop();
  button->Show(true);
  PopIn(button);
}
void GamingUI::CloseSwitchRole() {
  SceneObject* button = switchRole_button->object;
  // A second call while the button is leaving would start the motion over.
  if (button->IsOn() && !switchRoleLeaves_.IsRunning()) switchRoleLeaves_ = PopOut(button);
}

// --------------------------------------------------------------------------------------- leaving
void GamingUI::HideGamePlane() {
  Dissolve();
  if (GameProgress::_instance) GameProgress::_instance->DestroyPublicProgress();
  Hide({Gaming_Plane, PickTip_plane, DropBlood_plane, Gaming_Existence_Plane,
        Gaming_Challenge_Plane, Gaming_GuardMode_Plane, Directive_Plane});
  HidePauseCard();
  // An alarm caught midway would otherwise go on sounding after the warning is closed.
  StopRoutine(&GamingUI::SoundAlarm);
  CloseRedWarning();
  // Used without a check, like GamingRoleSkill below: both must exist whenever the display is
  // hidden. The tower, pickup and revive parts may be missing.
  ArrowUITipControl::_instance->DstroyCloneArrow();
  ArrowUITipControl::_instance->DstroyCloneRoleIcon();
  if (GuardModeSkillControl::_instance) GuardModeSkillControl::_instance->DestroySkillList();
  // What follows the battle runs at normal speed. The player's choice stays in PlayerDataManage,
  // from where InitGameUI takes it again.
  Time::SetScale(1);
  if (PickupControl::_instence) PickupControl::_instence->GameOver();
  if (ReviveUI::_instance) ReviveUI::_instance->SetIdle();
  // Also ends the column's updates, which would otherwise show it again in the next frame.
  GamingRoleSkill::_intance->RoleSkillPlaneIsDisplay(false);
}

void GamingUI::GameOver() {
  // The battle is taken down and its counts are saved before OpenLoad starts to leave the scene.
  HideGamePlane();
  StageDataManage::SaveCounts();  // also enemies that fell behind the result
  if (PublicSettlement::_instance)
    PublicSettlement::_instance->gameState = GameSettlementState::None;
  EffectSoundManager::ClearAllMusic();
  // Without a menu no scene is loaded, but the play mode is still reset below.
  if (UIDatamManager* menu = UIDatamManager::_instance) {
    menu->gameState = GameState::Waiting;
    menu->is_restart = false;
    menu->OpenLoad("MainUIScene");
  }
  PlayerDataManage::_instance->_play_mode = PlayType::None;
  if (StageDataManage::_instance)
    SdkHolder::LogEvent(SdkEventName::ExitLevel,
                        {{"stage_id", std::to_string(StageDataManage::_instance->_stage_id)}});
}
