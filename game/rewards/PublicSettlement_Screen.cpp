#include <fmt/format.h>

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/battle/Mode.h"
#include "game/battle/hud/GamingUI.h"
#include "game/battle/survival/SurviveMonsterManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/PublicSettlement.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardCell.h"
#include "game/services/SdkHolder.h"
#include "game/stagemap/NewFightButton.h"
#include "game/store/ScoreManager.h"

namespace {

constexpr float kLineScale = 0.85f, kLostAlpha = 0.3f;
constexpr float kLinesInARow = 4.9f, kLineWidth = 127, kTwoRows = 0.6f;
constexpr float kRowAt = 80, kTwoRowsAt = 92;            // above the panel's lower edge
constexpr float kAmountFont = 34, kSmallestAmount = 21;  // of a line, and on the screen
constexpr float kJingle = 2.4f;                          // seconds: one bar of the victory's tune
constexpr int kChord[] = {0, 4, 7, 12, 16};  // semitones: the fanfare's, which the lines climb
constexpr const char* kTip = "奖励提示";
constexpr const char* kDoneColor = "#76D94A";
constexpr int kEpicDifficulties = 60;  // then it has no end

Color Rgb(float r, float g, float b) { return {r / 255, g / 255, b / 255, 1}; }

constexpr const char* kDifficulties[] = {"FightEasy", "FightNormal", "FightHard",
                                         "FightGandmaster"};

const char* SoundOf(const RewardStruct& line) {
  const auto type = static_cast<RewardStruct::Type>(line.reward_type);
  if (type == RewardStruct::Chests) return "won_chest";
  return type == RewardStruct::Gold || type == RewardStruct::Medals ? "won_coins" : "won_find";
}

// How far a run at the tower or in the epic challenge came.
std::string RunProgress() {
  if (IsTowerBattle()) return std::to_string(DefenseStaticHelper::GetDefenResult());
  const MonsterManage* spawner = MonsterManage::_instance;
  const int level = spawner ? spawner->_play_level : 0;
  // Not IsEndlessEpic: whoever has just beaten the last difficulty still sees five of five.
  if (IsEpicBattle() && spawner && spawner->_play_difficulty > kEpicDifficulties)
    return std::to_string(level + spawner->_play_difficulty);
  return IsEpicBattle() ? fmt::format("{}/5", std::min(level, 5)) : std::to_string(level);
}

}  // namespace

// ------------------------------------------------------------------------------------ headline
void PublicSettlement::SuperStageUI(int _type) {
  std::string text;
  if (_type == TheReward) {
    text = GetText("UI", "REWARD");
  } else if (_type == TheSurvival) {
    const SurviveMonsterManage* run = World::First<SurviveMonsterManage>();
    const int cleared = run ? run->ShowSurviveLevel() - 1 : 0;
    text = fmt::format("{} <color=#23FF4E>{}</color>", GetText("UI", "SURVIVALSTAGES"), cleared);
    publicSettlement_Plane->Child("结算界面/结束图标")->Get<Image>()->sprite = ending_sprite;
    outcome_text->SetText(GetText("UI", "RunOver"));
  } else {
    text = fmt::format("{}<color=#23FF4E>[{}]</color>", GetText("UI", "PROGRESS"), RunProgress());
  }
  rewardtip_text->SetText(text);
}

void PublicSettlement::UpdataBG() {
  const bool hasWon = gameState == GameSettlementState::Victory;
  task_bg_2_plane->color = reward_bg_2_plane->color = hasWon ? Rgb(121, 4, 92) : Rgb(12, 82, 145);
  task_bg_1_plane->color = reward_bg_1_plane->color = hasWon ? Rgb(71, 9, 56) : Rgb(18, 42, 87);
}

void PublicSettlement::DifficultyTips() {
  const bool isStreet = IsStreet(StageDataManage::_instance->_now_play_type);
  difficultyTips_plane->Show(isStreet);
  rewardtip_text->object->SetLocalPosition({0, isStreet ? 182 : 166, 0});
  if (!isStreet) return;
  const Color tint =
      gameState == GameSettlementState::Victory ? Color{1, 0.8f, 0.93f, 1} : Rgb(190, 224, 255);
  Text &name = *difficultyTips_plane->Child("难度提示")->Get<Text>(),
       &bonus = *difficultyTips_plane->Child("奖励加成提示")->Get<Text>();
  for (const char* part : {"难度提示", "左括号", "右括号", "奖励加成提示"}) {
    Text& text = *difficultyTips_plane->Child(part)->Get<Text>();
    text.color = tint;
    text.fontSize = ByLanguage({{German, 18}}, 25);
  }
  const auto* menu = UIDatamManager::_instance.get();
  const int difficulty = menu && menu->Now_Select_Map ? menu->Now_Select_Map->difficulty : 0;
  name.SetText(GetText("UI", "Difficult") + GetText("UI", "Colon"));
  if (difficulty >= 0 && difficulty < std::ssize(kDifficulties))
    name.SetText(name.text + GetText("UI", kDifficulties[difficulty]));
  const int percent = NewFightButton::Bonus(difficulty);
  bonus.SetText(fmt::format("{} +{}%", GetText("UI", "Reward"), percent));
  for (const char* part : {"Gap", "奖励加成提示"})
    difficultyTips_plane->Child(part)->Show(percent > 0);
}

// --------------------------------------------------------------------------------------- lines
void PublicSettlement::UpdataReward() {
  const bool isVip = Player().IsVIP();
  for (RewardStruct& line : reward_list) {
    line.reward_obj =
        World::Instantiate(line.is_vip_reward ? reward_vip_obj : reward_obj, reward_parent);
    line.reward_obj->SetScale(kLineScale);
    const bool isOnlyForVip = line.is_vip_reward && !isVip;
    if (isOnlyForVip) line.is_can_aniaml = false;
    UpdateRewardNumber(line, 0);
    for (const char* part : {kRowFrame, kRowPicture})
      line.reward_obj->Child(part)->Get<Image>()->SetMaterial(isOnlyForVip ? black_material
                                                                           : liuguang_material);
    line.reward_obj->Show(line.reward_number > 0);
  }
  FitRewards();
  const bool hasLoot = HasLoot();
  noReward_Plane->Show(!hasLoot);
  if (!hasLoot) return ShowNothingWon();
  is_lookad = (is_loserewad || StageDataManage::_instance->CanBeRaised()) &&
              SdkHolder().ShowAdButton(ScoreManager::_instance->GetScore());
  const bool isFirstVictory = gameState == GameSettlementState::Victory &&
                              NavalGuideControler::_instence &&
                              NavalGuideControler::_instence->IsLevelOneVectory();
  if (isFirstVictory) is_lookad = false;
  if (is_loserewad || !is_lookad) backhome_button->object->Show(true);
}

void PublicSettlement::ShowNothingWon() {
  is_lookad = false;
  exit_button->object->Show(true);
  const Color tint = gameState == GameSettlementState::Victory ? Rgb(121, 0, 91) : Rgb(14, 82, 145);
  for (const char* part : {"图标提示", "文本提示"})
    noReward_Plane->Child(part)->Get<Graphic>()->color = tint;
}

// More than a row holds: all of them smaller, and then in two rows.
void PublicSettlement::FitRewards() {
  const auto shown = std::count_if(reward_list.begin(), reward_list.end(),
                                   [](const auto& line) { return line.reward_number > 0; });
  const float inOneRow = kLinesInARow / static_cast<float>(std::max<long>(shown, 1));
  const bool fits = inOneRow >= kTwoRows;
  const float scale = fits ? std::min(inOneRow, 1.f) : kTwoRows;
  reward_parent->SetScale(scale);
  Rect& rows = *reward_parent->Get<Rect>();
  rows.SetWidth(kLineWidth * static_cast<float>(fits ? shown : (shown + 1) / 2));
  rows.SetAnchoredPosition({0, fits ? kRowAt : kTwoRowsAt});
  for (const RewardStruct& line : reward_list)
    line.reward_obj->Get<RewardCell>()->amount->fontSize =
        std::max(kAmountFont, kSmallestAmount / (kLineScale * scale));
}

void PublicSettlement::UpdateRewardNumber(RewardStruct& _data, float add_reward_count) {
  SceneObject& line = *_data.reward_obj;
  Image& picture = *line.Child(kRowPicture)->Get<Image>();
  std::string tip = add_reward_count > 1 ? fmt::format("X{:.1f}", add_reward_count) : "DOUBLE";
  Reward reward = FromLoot(static_cast<DropType>(_data.reward_type), _data.reward_number);
  if (reward.kind == RewardKind::Chest) {
    reward = {reward.kind, _data.reward_ID, _data.reward_number};
    const bool isGear = ChestDataManage::_instance->IsEqChest(_data.reward_ID);
    tip = _data.is_better && !isGear ? "LEVEL UP" : "";
  }
  line.Get<RewardCell>()->Show(reward);
  line.Child(kTip)->Get<Text>()->SetText(tip);
  if (!is_loserewad || !_data.lose_obj) return;
  line.Child(kRowFrame)->Get<Image>()->SetMaterial(nullptr);
  picture.SetMaterial(nullptr);
  line.Get<CanvasGroup>()->alpha = kLostAlpha;
}

Routine PublicSettlement::RewardAnimal() {
  co_await Seconds(1);
  for (const RewardStruct& line : reward_list) {
    line.reward_obj->SetScale(0);
    line.reward_obj->Show(line.reward_number > 0);
  }
  co_await Seconds(0.5f);
  size_t heard = 0;
  for (size_t j = 0; j < reward_list.size(); j++) {
    const float place = static_cast<float>(j);
    const float size = 1.2f + 0.1f * place;
    reward_list[j].reward_obj->SetScale(vec3(size, size, 1));
    ScaleTo(reward_list[j].reward_obj, kLineScale, 0.1f + 0.05f * place);
    if (reward_list[j].reward_number > 0 && !reward_list[j].lose_obj)
      EffectSoundManager::PlayHigher(Audio::Find(SoundOf(reward_list[j])),
                                     kChord[std::min(heard++, std::size(kChord) - 1)]);
    co_await Seconds(0.04f);
  }
  for (const RewardStruct& line : reward_list)
    if (line.lose_obj && line.reward_number > 0)
      line.reward_obj->Get<Animator>()->Play("OpenLine", 2);
}

// Bright or sad, as a player may stay as long as he likes. The menu begins with a tune of its own.
Routine PublicSettlement::MusicAfterJingle() {
  co_await Seconds(kJingle);
  EffectSoundManager::PlayLoopMusic(gameState == GameSettlementState::Victory
                                        ? EffectSoundType::关卡_世界模式首页
                                        : EffectSoundType::关卡_史诗挑战首页);
  co_await Seconds(kJingle);
  has_tune_begun = true;
}

// ---------------------------------------------------------------------------------------- tasks
void PublicSettlement::CloneTask() {
  complete_task_number = 0;
  size_t next = 0;
  for (const bool done : {true, false})
    for (TaskStruct& task : task_list) {
      if (task.IsDone() != done || next == task_obj_list.size()) continue;
      SetTaskData(task_obj_list[next++], task);
      complete_task_number += done;
    }
}

void PublicSettlement::SetTaskData(SceneObject* taskobj, TaskStruct& _data) {
  _data.Show(taskobj, kDoneColor);
  taskobj->Child("勾勾")->Show(false);
}

// The video that was just watched may have finished one.
void PublicSettlement::UpdateTasks() {
  for (const TaskStruct& now : TaskStruct::OfToday())
    for (TaskStruct& task : task_list) {
      if (task.taskID != now.taskID || task.taskNow == now.taskNow) continue;
      const Ref<SceneObject> line = task.task_obj;
      task = now;
      if (line) task.Show(line, kDoneColor);
    }
}

void PublicSettlement::OpenGouGouAnimal(int _index) {
  if (_index < 0 || _index >= static_cast<int>(task_obj_list.size())) return;
  SceneObject* tick = task_obj_list[_index]->Child("勾勾");
  const bool isDue = complete_task_number > 0;
  if (isDue) {
    tick->SetScale(0);
    complete_task_number--;
  }
  tick->Get<Animator>()->Enable(isDue);
  tick->Show(isDue);
}

// -------------------------------------------------------------------------------- buttons, exits
void PublicSettlement::UpdataReceiveButton() {
  Text &text = *backhome_button->object->Child("Text")->Get<Text>(),
       &below = *backhome_button->object->Child("Text1")->Get<Text>();
  const bool multiplies = StageDataManage::_instance->_cavern_show_reward;
  below.object->Show(multiplies);
  text.SetText(GetText("UI", "Receive"));
  text.object->SetLocalPosition({0, multiplies ? 17 : 0, 0});
  text.color = ColorFrom(multiplies ? "#FFF3F4" : "#CD3B3B");
  text.fontSize = 60;
  backhome_button->Get<Image>()->sprite =
      multiplies ? challenge_receive_button_sprite : public_receive_button_sprite;
  if (!multiplies) return;
  below.SetText(GetText("UI", "MultipleTip"));
  below.object->SetLocalPosition({0, -20, 0});
  below.color = ColorFrom("#FEBF9D");
  text.fontSize = ByLanguage({{Chinese, 45}, {Japanese, 45}}, 50);
  below.fontSize = ByLanguage({{Chinese, 20}, {Japanese, 20}}, 25);
  StartRoutine(&PublicSettlement::AdditionalRewardAnimal);
}

// The very first battle is simply fought again.
void PublicSettlement::InitButtonState() {
  const bool again =
      gameState == GameSettlementState::Defeated && NavalGuideControler::IsLevelOneGuide();
  replay_button->object->Show(again);
  if (!again) return;
  for (const auto& button : {backhome_button, morereward_button, exit_button})
    button->object->Show(false);
}

void PublicSettlement::DestroyReward() {
  for (const RewardStruct& line : reward_list)
    if (line.reward_obj) World::Destroy(line.reward_obj);
  reward_list.clear();
}

void PublicSettlement::DestroyTask() {
  for (const auto& line : task_obj_list) line->Show(false);
  task_list.clear();
}

// The screen lives on into the menu: nothing of this battle may go on in it.
void PublicSettlement::CleanUp() {
  StopAllRoutines();
  EffectSoundManager::StopSingleSustainMusic(EffectSoundType::计数_得分);
  is_begin_adbutton = false;
  Animate("ClosePublicSettlementPlane", kScreen);
  DestroyReward();
  DestroyTask();
  publicSettlement_Plane->Show(false);
}

void PublicSettlement::BackHome() {
  if (is_SettlementAnimal || gameState == GameSettlementState::None) return;
  CleanUp();
  GamingUI::_instance->GameOver();
  PlayBigClick();  // after all other sounds have ended
}

void PublicSettlement::Restart() {
  if (is_SettlementAnimal || gameState == GameSettlementState::None) return;
  PlayClick();
  CleanUp();
  GamingUI::_instance->HideGamePlane();
  gameState = GameSettlementState::None;
  const auto& stage = ReadStageStaticData::_instance->GetDataByID(kFirstStage);
  Player()._play_stage_id = kFirstStage;
  Player()._play_mode = stage.Play_Type;
  UIDatamManager& menu = *UIDatamManager::_instance;
  menu.is_restart = true;
  menu.gameState = GameState::Waiting;
  menu.OpenLoad(UIDatamManager::GetScenesName(stage.Play_Scene));
}
