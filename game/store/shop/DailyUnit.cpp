/*
 * Shows one gift of the day and hands it over on a tap. While the shop's refresh runs,
 * ShopControler calls SetData about once a second; the state is worked out afresh from the number
 * of gifts taken and the time left, and Show changes the looks only when that state changes. A tap
 * passes the same check, takes the gift and has the shop fill its daily gifts again.
 */
#include "game/store/shop/DailyUnit.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/Tally.h"
#include "game/progression/AchievementManager.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardCell.h"
#include "game/store/ShopDataManage.h"
#include "game/store/shop/ShopControler.h"

REGISTER(DailyUnit, Component)

using namespace std::chrono_literals;

namespace {
constexpr float kHeight = 24, kReadyHeight = 2, kReadyScale = 1.2f;
}  // namespace

// Gifts go strictly in order. With 2 taken, places 0 and 1 are Taken, place 2 is Ready or
// Counting, and place 3 is Waiting.
DailyUnit::State DailyUnit::StateNow() const {
  const ShopDataManage& gifts = *ShopDataManage::_instance;
  const int taken = gifts._save_data._receive_number;
  if (place_ < taken) return State::Taken;
  if (place_ > taken) return State::Waiting;
  return gifts.GetReceiveBySurplus() > 0ms ? State::Counting : State::Ready;
}

void DailyUnit::SetData(const DataStruct::RewardData& data, int place) {
  place_ = place;
  const Reward reward = FromLoot(data);
  gift->Show(reward);
  if (reward.kind == RewardKind::Chest) gift->amount->SetText(NameOf(reward));
  const State state = StateNow();
  if (state == State::Counting) {
    const std::chrono::duration<double> left = ShopDataManage::_instance->GetReceiveBySurplus();
    timeText->SetText(UIDatamManager::ToDate(left.count(), 2));
  }
  // shown_ starts as None, which StateNow never returns, so the first call does dress the unit.
  if (state != shown_) Show(state);
}

void DailyUnit::Show(State state) {
  shown_ = state;
  const bool isReady = state == State::Ready;
  SceneObject* icon = gift->picture->object;
  Breathe(icon, isReady);
  gift->object->SetScale(isReady ? kReadyScale : 1);  // nothing needs the room below
  gift->object->SetLocalPosition({0, isReady ? kReadyHeight : kHeight, 0});
  backGround->interactable = isReady;
  Get<Image>()->sprite = isReady || state == State::Taken ? backGree : backBlue;
  getRewardImage->Show(state == State::Taken);
  timeObj->Show(state == State::Counting);
  waiteText->Show(state == State::Waiting);
}

void DailyUnit::OnRwardButton() {
  ShopDataManage& gifts = *ShopDataManage::_instance;
  // The state is asked anew, since the card may be a second old; the count guards the index below.
  if (StateNow() != State::Ready || place_ >= gifts._save_data._reward_list.Count()) return;
  PlayBigClick();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  // Worked out before ReceiveReward, so the flight does not hang on what that call does to the
  // save data.
  const Reward reward = FromLoot(gifts._save_data._reward_list[place_]);
  gifts.ReceiveReward();
  FlyHome(reward, gift->picture->object);
  ShopControler::_instence->SetDailyData();
  Tally(Player()._save_data.Day_Reward, 1, SdkEventName::Reward_Day, "DayReward");
  AchievementManager::_instance->CompleteAchievementByType(
      DataStruct::AchievementType::Receive_Day_Reward, 1, 0, true);
}
