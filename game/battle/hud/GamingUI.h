// The battle's display. One for the whole run of the game: every battle sets it up anew for its
// mode. The top tells how far the fight is, the edges hold what can be pressed, the middle stays
// free.
//   GamingUI.cpp        setting up, counter, speed, leaving
//   GamingUI_Pause.cpp  the pause card
//   GamingUI_Modes.cpp  what only some modes show
#pragma once
#include <optional>
#include <vector>

#include "engine/time/Time.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/hud/TaskStruct.h"
#include "game/foundation/tables/RoleType.h"
#include "game/foundation/ui/UIBase.h"

class Button;
class Text;

class GamingUI : public UIBase {
 public:
  static inline Ref<GamingUI> _instance;

  // set in the template
  Ref<SceneObject> Gaming_Plane, Gaming_Existence_Plane, Gaming_Challenge_Plane,
      Gaming_GuardMode_Plane;  // all, survival, epic, tower
  Ref<SceneObject> PickTip_plane, DropBlood_plane, Directive_Plane;
  Ref<Button> stop_button;
  Ref<SceneObject> stop_plane;
  Ref<Image> stop_graymask_plane;
  Ref<SceneObject> stop_child_plane;
  Ref<SceneObject> Settlement_plane;
  Ref<Button> switchRole_button;
  Ref<Text> kill_text;
  Ref<SceneObject> remain_zombies_plane;  // its children: what is counted, how many
  Ref<SceneObject> killRank_parent, task_parent, task_obj;
  Ref<Button> continuegame_button, backhome_button, gameover_button;
  Ref<Text> leaving_tip;  // what becomes of the loot
  Ref<Text> gameprogress_challenge_text;
  Ref<Image> gameprogress_challenge_image;
  Ref<Text> difficultytip_challenge_text, difficultytip_survival_text;
  Ref<SceneObject> difficultytip_survival, defensetower_tip;
  Ref<Image> defensetower_icon, defensetower_blood;
  float defensetower_blood_w = 442;  // of the tower's full bar
  Ref<Text> AddSpeedText;
  Ref<Button> AddSpeedButton;
  std::vector<Ref<SceneObject>> top_row;  // and what hangs below it: lower on tall screens
  FIELDS(Gaming_Plane, Gaming_Existence_Plane, Gaming_Challenge_Plane, Gaming_GuardMode_Plane,
         PickTip_plane, DropBlood_plane, Directive_Plane, stop_button, stop_plane,
         stop_graymask_plane, stop_child_plane, Settlement_plane, switchRole_button, kill_text,
         remain_zombies_plane, Optional(killRank_parent), task_parent, task_obj,
         continuegame_button, backhome_button, gameover_button, leaving_tip,
         gameprogress_challenge_text, Optional(gameprogress_challenge_image),
         difficultytip_challenge_text, difficultytip_survival_text, difficultytip_survival,
         defensetower_tip, defensetower_icon, defensetower_blood, defensetower_blood_w,
         AddSpeedText, AddSpeedButton, top_row)
  OPERATIONS(OpenStopPlane, ContinueGame, BackHome, FastSettlement, AddGameSpeed, SwitchRole)

  std::vector<TaskStruct> task_list;  // lines of the open pause card
  std::vector<KillRankStruct> killRank_list;
  bool is_Updata_ChallengeModel = false;

  void Created() override;
  void Started() override;
  void Update() override;
  bool GoesOnInPause() const override { return true; }

  void InitGameUI();  // by the spawner, once its battle is set up
  void UpdataKillText(int number, bool is_init);
  void UpdataKillRank(const std::vector<KillRankStruct>& ranks);

  // Epic challenge and tower: the level; survival: the stage; escape: an alarm
  void InitChallengeModelLevel(int level);
  void UpdataStageDifficulty(int now_level, int all_level, bool is_bosscoming);
  void InitChallengeModelBossCaution(bool is_bosscoming);
  void UpdataSurvivalStages(int stage);
  void UpdataSurvivalStagesTipAnimal(int stage);
  void InitRedWarning();
  void CloseRedWarning();
  void BossSound();
  void AlarmThrice();  // now, and after one and two seconds of the player
  static constexpr float kWarningSeconds = 3;
  void UpDefenseTowerBlood(float share, int64_t change);
  void UpDefenseTowerTipAnimal(const std::string& text);

  // The captain on the switch button
  void UpdataRoleIcon(DataStruct::RoleType hero);
  void OpenSwitchRole();
  void CloseSwitchRole();

  void HideGamePlane();  // the result screen takes over
  void GameOver();       // back to the menu

  // Buttons
  void OpenStopPlane();
  void CloseStopPlane();
  void ContinueGame();
  void BackHome();
  void FastSettlement();
  void AddGameSpeed();
  void SwitchRole();
  void EnableAddSpeedButton(bool on);

 private:
  // of content/Animator/GamingUI.xml
  enum Layer {
    kChallenge = 1,
    kChallengeAlarm,
    kBossSign,
    kBossAlarm,
    kPause,
    kKeys = 8,
    kSurvivalTip = 11,
    kTowerTip = 13
  };

  void KeepClearOfTop();
  void ShowSpeedButton();
  void ShowMode();
  void ShowPanels(SceneObject* ofMode, bool mayLeave);
  void HidePauseCard();
  void Animate(const char* state, Layer layer);
  Routine CloseBossCaution();
  Routine SoundAlarm();
  Routine EndRedWarning();

  std::optional<Time::Pause> pause_;  // while its card is open
  bool isLowered_ = false;            // the top row
  TweenHandle switchRoleLeaves_;
};
