// The result of every battle: what was won, what was lost, the day's tasks, and the way home. It
// sits on the battle's display and lives on into the menu, so that both exits leave it clean.
//   PublicSettlement.cpp         how a battle ends, and which lines it gets
//   PublicSettlement_Screen.cpp  what the lines look like, the exits
//   PublicSettlement_Bonus.cpp   an ad doubles the loot; amounts count up
#pragma once
#include <map>
#include <vector>

#include "engine/object/Component.h"
#include "game/battle/hud/TaskStruct.h"

class Button;
class Image;
class Material;
class Sprite;
class Text;

enum class GameSettlementState { None, Victory, Defeated };

struct RewardStruct {  // one line; its types count as DropType does
  enum Type { Gold = 1, Diamonds, Shovels, Chests, Medals, Guides };
  int reward_type = 0;
  int box_type = 0;  // of chests: their kind, 1 to 4
  int64_t reward_number = 0;
  int64_t temp_reward_number = 0;  // before it counts up
  int reward_ID = 0;               // of chests: the first one
  bool is_better = false;          // which a video has made so
  bool lose_obj = false;           // lost by the defeat
  Ref<SceneObject> reward_obj;
  bool is_vip_reward = false;  // what a VIP gets on top
  bool is_vip = false;
  bool is_can_aniaml = true;  // counts up and shines with the others
};

class PublicSettlement : public Component {
 public:
  using Chests = std::map<int, std::vector<int>>;  // ids by kind
  static inline Ref<PublicSettlement> _instance;

  // set in the template
  Ref<SceneObject> publicSettlement_Plane, reward_parent, reward_obj, reward_vip_obj;
  Ref<Button> backhome_button, morereward_button, replay_button, exit_button;
  Ref<SceneObject> noReward_Plane;
  Ref<Text> rewardtip_text;
  Ref<Image> task_bg_1_plane, task_bg_2_plane, reward_bg_1_plane, reward_bg_2_plane;
  Ref<SceneObject> difficultyTips_plane;
  const Sprite *victory_sprite = nullptr, *defeated_sprite = nullptr, *ending_sprite = nullptr;
  const Sprite *public_receive_button_sprite = nullptr, *challenge_receive_button_sprite = nullptr;
  const Material *liuguang_material = nullptr, *black_material = nullptr;
  std::vector<Ref<SceneObject>> task_obj_list;
  Ref<Text> outcome_text;
  Ref<SceneObject> victory_plane, defeated_plane;  // who stands above the outcome
  std::vector<Ref<Image>> winners;                 // the captain first
  FIELDS(publicSettlement_Plane, reward_parent, reward_obj, reward_vip_obj, backhome_button,
         morereward_button, replay_button, exit_button, noReward_Plane, rewardtip_text,
         task_bg_1_plane, task_bg_2_plane, reward_bg_1_plane, reward_bg_2_plane,
         difficultyTips_plane, victory_sprite, defeated_sprite, ending_sprite,
         public_receive_button_sprite, challenge_receive_button_sprite, liuguang_material,
         black_material, task_obj_list, outcome_text, victory_plane, defeated_plane, winners)
  OPERATIONS(BackHome, Restart, MoreRewardButton)

  GameSettlementState gameState = GameSettlementState::None;  // None: no battle has ended
  std::vector<RewardStruct> reward_list;
  std::vector<TaskStruct> task_list;
  bool is_SettlementAnimal = false;  // it opens: nothing can be pressed yet
  bool bStopMusic = false;
  bool has_tune_begun = false;   // and was heard for a bar
  int complete_task_number = 0;  // ticks still to come
  bool is_loserewad = false;     // a defeat that lost something
  bool is_lookad = true;         // an ad may double the loot

  static bool IsOver() {  // from the last blow to the way home
    return _instance && _instance->gameState != GameSettlementState::None;
  }
  static bool IsFanfare() { return IsOver() && !_instance->has_tune_begun; }

  void Created() override { _instance = this; }
  void Started() override;

  // The end of a battle. The first call counts.
  enum Ending { InSlowMotion, AtOnce };
  void SetData(GameSettlementState _gameState, int LevelType);
  void SettlementComplate();
  // Who leaves keeps a victory that the battle has not noticed yet, and all that a run has brought.
  // False: a street that is not won, which brings nothing.
  static bool PaysWhoLeaves();
  static bool EndEarly();
  static void SettleBeforeQuitting();  // the same for who closes the window
  void ReturnTimeScale();
  void AddDataVipReward(RewardStruct _data);
  void UpdataBox(const Chests& _data);
  void InitSettlement();
  void SettlementEndAnimal();  // it is open
  void ISLoseRewad();
  void UpdataLoseReward();

  // What it shows
  enum Headline { TheReward, TheSurvival, TheProgress };
  void SuperStageUI(int _type);
  void UpdataBG();
  void UpdataReward();
  void UpdateRewardNumber(RewardStruct& _data, float add_reward_count);
  void UpdataReceiveButton();
  void CloneTask();
  void SetTaskData(SceneObject* taskobj, TaskStruct& _data);
  void UpdateTasks();
  void OpenGouGouAnimal(int _index);  // the tick of a line: its clip says when
  void InitButtonState();
  void DifficultyTips();
  Routine RewardAnimal();
  Routine MusicAfterJingle();
  void DestroyReward();
  void DestroyTask();
  void BackHome();
  void Restart();

  // The ad
  Routine MoreButtonCountDown();
  void ADCuntDown();
  void MoreRewardButton();
  void MoreMoreRewardBackTrue();
  Routine DobuleRewardAnimal();
  Routine AdditionalRewardAnimal();
  Routine RecoveringLossReward();
  Routine StreamerAnimation(Ref<Image> frame);
  void DobuleReward();
  void UpBox(const Chests& _data);
  enum AdStep { AdShown, AdClicked, AdWatched };
  void StatisticsAD(int i);
  void PhysicsStep() override { ADCuntDown(); }

 private:
  enum Layer { kScreen = 6, kAdButton = 12 };  // of content/Animator/PublicSettlement.xml

  void SettleTower();
  void AddReward(int type, int64_t amount);
  void ShowOutcome();
  void ShowWinners();
  bool HasLoot() const;
  void ShowNothingWon();
  void FitRewards();
  void CleanUp();
  void Animate(const char* state, Layer layer);
  Routine CountUp(float factor, float label);  // to so many times what was won
  void SetAmounts(float factor, float label);

  // The last seconds are announced; the countdown runs.
  bool is_play_adbutton = false, is_begin_adbutton = false;
  bool is_bonus_taken = false;
  bool has_fallen = false;  // the squad, which in some modes is a victory nevertheless
  Ref<Text> timer_text_adbutton;
  float timer_adbutton = 0;  // seconds left
  int timer_adbutton_max = 0;
};
