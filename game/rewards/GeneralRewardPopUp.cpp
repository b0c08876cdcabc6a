#include "game/rewards/GeneralRewardPopUp.h"

#include <fmt/format.h>

#include "engine/object/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/battle/tower/DefenseStageDataManage.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/profile/OnlineDataManage.h"
#include "game/rewards/RewardCell.h"

REGISTER(GeneralRewardPopUp, UIBase)

namespace {
constexpr float kFlightsLeave = 0.5f;  // seconds
constexpr size_t kAnimated = 21;       // more are not in view
constexpr float kSeasonListY = -94, kSeasonListHeight = 240;
constexpr const char *kTower = "ui/tower", *kWhoAsks = "UI/NpcIcon/任务npc头像1";
constexpr const char* kNextSeason = " 2020.9.25—2020.12.25)";
}  // namespace

void GeneralRewardPopUp::OpenPlane(const std::string& title, std::vector<Reward> rewards,
                                   std::function<void()> taken, bool isSeasonRewards) {
  if (std::exchange(is_open, true)) return;
  CancelCalls(&GeneralRewardPopUp::WaitClose);
  Clear();
  close_back = std::move(taken);
  title_text->SetText(title);
  for (const Reward& reward : rewards) reward_list.push_back({reward, {}});
  if (isSeasonRewards) SeasonRewards(true);
  OpenLayer();
  SetData();
}

// Taking it is a deed of his, the payment was none.
void GeneralRewardPopUp::ShowPayOfTasks(std::vector<Reward> paid) {
  if (is_open) return;
  OpenPlane("@FinishedTasks", std::move(paid), OnlineDataManage::CountChange);
  isPaid_ = true;
  picture->Get<Image>()->SetSprite(kWhoAsks);
}

void GeneralRewardPopUp::SetData() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  for (Row& row : reward_list) {
    row.cell = World::Instantiate(clone_obj, clone_parent);
    row.cell->Show(true);
    row.cell->Get<RewardCell>()->Show(row.reward);
  }
  RectOf(*clone_parent).SetAnchoredPosition({0, 0});  // from its top
  StartRoutine(&GeneralRewardPopUp::RewardAnimal);
}

Routine GeneralRewardPopUp::RewardAnimal() {
  const size_t count = std::min(reward_list.size(), kAnimated);
  for (size_t i = 0; i < count; i++) reward_list[i].cell->SetScale(0);
  for (size_t i = 0; i < count; i++) {
    const auto place = static_cast<float>(i);
    reward_list[i].cell->SetScale(1.2f + 0.1f * place);
    ScaleTo(reward_list[i].cell, 1.f, 0.1f + 0.05f * place);
    co_await Seconds(0.04f);
  }
}

void GeneralRewardPopUp::ClosePlane() {
  if (!std::exchange(is_open, false)) return;
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  for (const auto& [reward, cell] : reward_list) {
    if (!isPaid_) Grant(reward);
    FlyHome(reward, cell->Get<RewardCell>()->picture->object);
  }
  if (close_back) close_back();
  CallLater(&GeneralRewardPopUp::WaitClose, kFlightsLeave);
}

void GeneralRewardPopUp::WaitClose() {
  Clear();
  CloseLayer();
}

void GeneralRewardPopUp::Clear() {
  SeasonRewards(false);
  isPaid_ = false;
  picture->Get<Image>()->SetSprite(kTower);
  StopRoutine(&GeneralRewardPopUp::RewardAnimal);
  for (const Row& row : reward_list) World::Destroy(row.cell);
  reward_list.clear();
}

// The list makes room for three lines.
void GeneralRewardPopUp::SeasonRewards(bool on) {
  for (const Ref<Text>& line : {seasonTimeTipText, seasonDataTipText, seasonLayerTipText})
    line->object->Show(on);
  picture->Show(!on);
  if (std::exchange(seasonShown_, on) == on) return;
  if (!on) {
    rewardList->SetAnchoredPosition(listPlace_);
    rewardList->SetSize(listSize_);
    return;
  }
  listPlace_ = rewardList->AnchoredPosition();
  listSize_ = rewardList->size;
  rewardList->SetAnchoredPosition({listPlace_.x, kSeasonListY});
  rewardList->SetSize({listSize_.x, kSeasonListHeight});
  seasonTimeTipText->SetText("(" + GetText("UI", "下个赛季") + kNextSeason);
  seasonDataTipText->SetText("@BestData");
  seasonLayerTipText->SetText(
      fmt::format("<color=yellow>{}</color>", DefenseStageDataManage::_instance->layerData));
}
