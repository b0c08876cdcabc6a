#include "game/rewards/SweepAwayReward.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/ui/Button.h"
#include "game/battle/drops/DropType.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardCell.h"

REGISTER(SweepAwayReward, UIBase)

namespace {

constexpr float kFirst = .2f, kNext = .1f;  // seconds

Reward Of(const SweepAwayRewardStruct& reward) {
  return FromLoot(static_cast<DropType>(reward._type), reward._number);
}

}  // namespace

void SweepAwayReward::Started() {
  ToolControler::AddTriggersListener(receive_button->object, false, false, true);
}

void SweepAwayReward::OpenRewardPlane(std::vector<SweepAwayRewardStruct> _reward_list) {
  if (std::exchange(is_open_rewardpalne, true)) return;
  PlayClick();
  SetData(std::move(_reward_list));
  OpenLayer();
  StartRoutine(&SweepAwayReward::RewardOpenAnimal);
}

void SweepAwayReward::SetData(std::vector<SweepAwayRewardStruct> rewards) {
  reward_list = std::move(rewards);
  if (reward_list.empty()) Error("SweepAwayReward", "缺少奖励数据");
  for (SweepAwayRewardStruct& reward : reward_list) CloneReward(reward);
}

void SweepAwayReward::CloneReward(SweepAwayRewardStruct& reward) {
  reward._obj = World::Instantiate(reward_obj, reward_parent);
  reward._obj->Show(true);
  reward._obj->Get<RewardCell>()->Show(Of(reward));
  reward._obj->Child(kRowFrame)->Show(false);
}

Routine SweepAwayReward::RewardOpenAnimal() {
  co_await Seconds(kFirst);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  firework_effect->Show(true);
  for (size_t i = 0; i < reward_list.size(); i++) {
    SceneObject& cell = *reward_list[i]._obj;
    cell.Child(kRowFrame)->Show(true);
    cell.Get<Animator>()->Play("RewardItem");
    co_await Seconds(kNext);
  }
}

void SweepAwayReward::CloseRewardPlane() {
  if (!std::exchange(is_open_rewardpalne, false)) return;
  StopRoutine(&SweepAwayReward::RewardOpenAnimal);
  PlayClick();
  RewardReceiveAnimal();
  DestroyRewardData();
  CloseLayer();
}

void SweepAwayReward::RewardReceiveAnimal() {
  firework_effect->Show(false);
  if (reward_list.empty()) Error("SweepAwayReward", "缺少奖励数据");
  for (const SweepAwayRewardStruct& reward : reward_list)
    if (Of(reward).kind != RewardKind::Medals) FlyHome(Of(reward), reward._obj->Child(kRowPicture));
}

void SweepAwayReward::DestroyRewardData() {
  for (const SweepAwayRewardStruct& reward : reward_list) World::Destroy(reward._obj);
  reward_list.clear();
}
