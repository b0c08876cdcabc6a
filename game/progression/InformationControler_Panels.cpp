// The lower half of the player's page: the tasks of the day and the achievements.
#include <fmt/format.h>

#include <algorithm>

#include "engine/object/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/effects/ExpParticControler.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/foundation/ui/UIDatamManager.h"
#include "game/menus/LayerControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/AchievementPropControl.h"
#include "game/progression/InformationControler.h"
#include "game/progression/LevelReward.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/GetNewRole.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardCell.h"

REGISTER(ProgressRow, Component)

namespace {
using DataStruct::AchievementType;

// A new hero introduces himself; all else flies to where it is kept.
void BringHome(const Reward& reward, SceneObject* from) {
  if (reward.kind == RewardKind::Experience) {
    ExpParticControler& stars = *ExpParticControler::_instence;
    stars.ShowExpParticByPosAndScale(from, stars.particUnit->Get<AddExpPartic>()->expPos, {},
                                     false);
    return;
  }
  if (reward.kind != RewardKind::Hero) return FlyHome(reward, from);
  GetNewRole::_instence->ShowThisLayer(static_cast<DataStruct::RoleType>(reward.id), false);
}
}  // namespace

void ProgressRow::Show(const Line& line) {
  object->Show(true);
  Get<Image>()->SetSprite(line.isTaken ? "ui/row/done" : "ui/row/open");
  icon->SetSprite(line.picture);
  if (line.hero > 0)
    icon->sprite = UIDatamManager::_instance->GetRoleIcon(
        static_cast<DataStruct::RoleType>(line.hero), UIDatamManager::Head);
  title->SetText(line.title);
  pending->Show(!line.isComplete);
  claim->object->Show(line.isComplete && !line.isTaken);
  done->Show(line.isTaken);
  amount->SetText(fmt::format("[<color=#FFB33B>{}</color>/{}]", line.isTime ? 0 : line.number,
                              line.isTime ? 1 : line.needed));
  progress->fill =
      line.needed > 0
          ? std::min(1.f, static_cast<float>(line.number) / static_cast<float>(line.needed))
          : 0;
  bool hero = false;
  for (int i = 0; i < static_cast<int>(rewards.size()); i++) {
    const bool shown = line.rewards && i < line.rewards->Count();
    rewards[i]->object->Show(shown);
    if (!shown) continue;
    const Reward reward = FromTask((*line.rewards)[i]);
    hero |= reward.kind == RewardKind::Hero;
    rewards[i]->Show(reward);
  }
  claim->object->Child("Text")->Get<Text>()->SetText(hero ? "@Unlock" : "@Get");
}

void InformationControler::Show(bool theTasks) {
  showsTasks_ = theTasks;
  tasks->Get<Image>()->SetSprite(theTasks ? "ui/key/cream" : "ui/key/dark");
  awards->Get<Image>()->SetSprite(theTasks ? "ui/key/dark" : "ui/key/cream");
  Fill();
}

bool InformationControler::TasksWait() const {
  for (const TaskSaveData& task : TaskDataManage::_instance->_save_data)
    if (task._is_complete && !task._is_receive) return true;
  return false;
}

bool InformationControler::AwardsWait() const {
  for (const AchievementSave& award : AchievementManager::_instance->_save_data)
    if (award._is_complete && !award._is_Receive) return true;
  return false;
}

void InformationControler::Fill() {
  tasks_news->Show(TasksWait());
  awards_news->Show(AwardsWait());
  std::vector<ProgressRow::Line> lines;
  if (showsTasks_) {
    for (const TaskSaveData& task : TaskDataManage::_instance->_save_data) {
      const bool isTime = task._type == DataStruct::TaskType::Online_Time ||
                          task._type == DataStruct::TaskType::Life_Time;
      lines.push_back({"UI/NpcIcon/任务npc头像" + std::to_string(task._task_icon),
                       ::GetText("任务描述", fmt::format("任务{}描述", task._task_id)),
                       task._number, task._target_number, task._is_complete, task._is_receive,
                       &ReadTaskData::_instance->GetDataByID(task._task_id)._reward_list, 0,
                       isTime});
    }
  } else {
    for (const AchievementSave& award : AchievementManager::_instance->_save_data) {
      const auto& level = ReadAchievementData::_instance->GetDataByLevel(award._type, award._level,
                                                                         award._target_id);
      lines.push_back({AchievementPropControl::GetAchiveIcon(level.Icon),
                       AchievementPropControl::GetAchiveName(award), award._complete_number,
                       award._need_number, award._is_complete, award._is_Receive,
                       &level._reward_list,
                       award._type == AchievementType::Role_level ||
                               award._type == AchievementType::Role_Kill_Monster
                           ? award._target_id
                           : 0});
    }
  }
  while (rows_.size() < lines.size()) {
    rows_.push_back(World::Instantiate(row, row->Parent())->Get<ProgressRow>());
    rows_.back()->claim->clicked.Add(
        this, [this, place = rows_.size() - 1](SceneObject*) { Claim(place); });
  }
  // What can be taken stands on top, what was taken at the end.
  std::vector<size_t> order(lines.size());
  for (size_t i = 0; i < order.size(); i++) order[i] = i;
  std::stable_sort(order.begin(), order.end(), [&lines](size_t a, size_t b) {
    const auto rank = [](const ProgressRow::Line& line) {
      return line.isTaken ? 2 : line.isComplete ? 0 : 1;
    };
    return rank(lines[a]) < rank(lines[b]);
  });
  for (size_t i = 0; i < rows_.size(); i++) rows_[i]->object->Show(false);
  for (size_t i = 0; i < order.size(); i++) {
    rows_[order[i]]->Show(lines[order[i]]);
    rows_[order[i]]->object->SetPlace(static_cast<int>(i) + 1);  // after the template
  }
}

void InformationControler::Claim(size_t place) {
  PlayBigClick();
  const PlayerSaveData& player = PlayerDataManage::_instance->_save_data;
  const int level = player._user_level;
  const auto exp = static_cast<float>(player._user_exp);
  const float reached = 100 * expPro;
  const List<DataStruct::RewardData>* rewards = nullptr;
  if (showsTasks_) {
    const int task = TaskDataManage::_instance->_save_data[place]._task_id;
    rewards = &ReadTaskData::_instance->GetDataByID(task)._reward_list;
    TaskDataManage::_instance->ReceiveTask(task);
  } else {
    const AchievementSave award = AchievementManager::_instance->_save_data[place];
    rewards =
        &ReadAchievementData::_instance->GetDataByLevel(award._type, award._level, award._target_id)
             ._reward_list;
    AchievementManager::_instance->ReceiveReward(award._type, award._target_id);
  }
  for (int i = 0;
       i < std::min<int>(rewards->Count(), static_cast<int>(rows_[place]->rewards.size())); i++)
    BringHome(FromTask((*rewards)[i]), rows_[place]->rewards[i]->object);
  LayerControler::_instence->SetLevelAndProByAnim(level, player._user_level, exp,
                                                  static_cast<float>(player._user_exp));
  StartRefreshExpIE(reached);
  Fill();
}
