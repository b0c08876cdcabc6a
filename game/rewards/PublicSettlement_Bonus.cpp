#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sight.h"
#include "engine/ui/Text.h"
#include "game/battle/Mode.h"
#include "game/battle/StageDataManage.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/rewards/PublicSettlement.h"
#include "game/rewards/RewardCell.h"
#include "game/services/SdkHolder.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/Purchase.h"
#include "game/store/ScoreManager.h"

namespace {
constexpr float kTick = 0.016f;   // one step a frame
constexpr float kGrowth = 0.03f;  // of an amount that counts up, per step
constexpr float kChestsTurnAt = 1.9f;

bool Moves(const RewardStruct& line) { return line.is_can_aniaml && line.reward_number > 0; }
void PlayOn(const RewardStruct& line, const char* state, int layer) {
  line.reward_obj->Get<Animator>()->Play(state, layer);
}
}  // namespace

// ------------------------------------------------------------------------------------- the offer
Routine PublicSettlement::MoreButtonCountDown() {
  Animate("OpenADButton", kAdButton);
  co_await Seconds(0.5f);
  morereward_button->object->Show(true);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::广告按钮弹出);
  SceneObject* seconds = morereward_button->object->Child("剩余时间");
  morereward_button->object->Child("AD图标")->Show(!OwnsNoAds());
  seconds->Show(!OwnsNoAds());
  if (OwnsNoAds()) co_return;
  timer_text_adbutton = seconds->Below<Text>();
  timer_adbutton_max = ScoreManager::_instance->GetMaxScore();
  timer_adbutton = 5;
  if (timer_adbutton_max <= 80)
    timer_adbutton += static_cast<float>((100 - timer_adbutton_max) / 20);
  is_play_adbutton = false;
  is_begin_adbutton = true;
}

void PublicSettlement::ADCuntDown() {
  if (!is_begin_adbutton) return;
  timer_adbutton -= Time::kStep;
  if (timer_adbutton < 3 && !is_play_adbutton) {
    is_play_adbutton = true;
    Animate("LoopADButton2", kAdButton);
  }
  if (timer_adbutton > 0)
    return timer_text_adbutton->SetText(
        std::to_string(static_cast<int>(std::ceil(timer_adbutton))));
  is_begin_adbutton = false;
  morereward_button->object->Child("剩余时间")->Show(false);
  backhome_button->object->Show(true);
  ui::Replaces(*backhome_button->object);
  Animate("CloseADButton", kAdButton);
}

void PublicSettlement::MoreRewardButton() {
  if (is_SettlementAnimal || is_bonus_taken) return;
  PlayClick();
  StatisticsAD(AdClicked);
  WatchAd(this, "MoreRewardButton", [this] {
    if (is_bonus_taken || gameState == GameSettlementState::None) return;
    CountRaisedReward();
    UpdateTasks();
    StatisticsAD(AdWatched);
    MoreMoreRewardBackTrue();
  });
}

void PublicSettlement::MoreMoreRewardBackTrue() {
  is_bonus_taken = true;
  if (is_loserewad) {
    StageDataManage::_instance->FailSurplusReward();
    StartRoutine(&PublicSettlement::RecoveringLossReward);
  } else {
    StageDataManage::_instance->UpRewardGame();
    StartRoutine(&PublicSettlement::DobuleRewardAnimal);
  }
  morereward_button->object->Show(false);
  backhome_button->object->Show(true);
  is_begin_adbutton = false;
  StopRoutine(&PublicSettlement::MoreButtonCountDown);
  Animate("OpenReceiveButton", kAdButton);
}

// ---------------------------------------------------------------------------------- counting up
Routine PublicSettlement::DobuleRewardAnimal() { co_await CountUp(2, 0); }

Routine PublicSettlement::AdditionalRewardAnimal() {
  co_await Seconds(2);
  const StageDataManage& battle = *StageDataManage::_instance;
  const float factor = battle._cavern_show_reward ? battle._cavern_up_pro : 1;
  co_await CountUp(factor, factor);
}

Routine PublicSettlement::CountUp(float factor, float label) {
  for (RewardStruct& line : reward_list) {
    if (!Moves(line)) continue;
    line.temp_reward_number = line.reward_number;
    PlayOn(line, "None", 0);
    PlayOn(line, "None", 1);
  }
  EffectSoundManager::PlaySingleSustainMusic(EffectSoundType::计数_得分);
  bool haveChestsTurned = !StageDataManage::_instance->_is_up_ad;
  for (float now = 1 + kGrowth; now < factor; now += kGrowth) {
    SetAmounts(now, label);
    co_await Seconds(kTick);
    if (haveChestsTurned || now < kChestsTurnAt) continue;
    haveChestsTurned = true;
    UpBox(StageDataManage::_instance->GetChestNumber());
    EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  }
  SetAmounts(factor, label);
  for (const RewardStruct& line : reward_list)
    if (Moves(line))
      StartRoutine(&PublicSettlement::StreamerAnimation,
                   line.reward_obj->Child(kRowFrame)->Get<Image>());
  DobuleReward();
  EffectSoundManager::StopSingleSustainMusic(EffectSoundType::计数_得分);
}

// A VIP's bonus follows the line that it belongs to: both are rounded as the sum that is paid.
void PublicSettlement::SetAmounts(float factor, float label) {
  int64_t before = 0;
  for (RewardStruct& line : reward_list) {
    if (!line.is_vip_reward) before = 0;
    if (!Moves(line)) continue;
    if (line.reward_type != RewardStruct::Chests)
      line.reward_number = StageDataManage::Times(factor, before + line.temp_reward_number) -
                           StageDataManage::Times(factor, before);
    before = line.temp_reward_number;
    UpdateRewardNumber(line, label);
  }
}

void PublicSettlement::UpBox(const Chests& _data) {
  for (RewardStruct& line : reward_list) {
    const auto chests = _data.find(line.box_type);
    if (line.reward_type != RewardStruct::Chests || chests == _data.end() || chests->second.empty())
      continue;
    const int now = chests->second.front();
    line.is_better = now != line.reward_ID;
    line.reward_ID = now;
  }
}

void PublicSettlement::DobuleReward() {
  for (const RewardStruct& line : reward_list) {
    if (!Moves(line)) continue;
    PlayOn(line, "DoubleReward", 0);
    PlayOn(line, "DoubleRewardText", 1);
  }
}

Routine PublicSettlement::RecoveringLossReward() {
  const auto isBack = [](const RewardStruct& line) { return line.lose_obj && Moves(line); };
  for (const RewardStruct& line : reward_list)
    if (isBack(line)) PlayOn(line, "CloseLine", 2);
  for (float alpha = 0.46f; alpha < 1; alpha += 0.16f) {
    for (const RewardStruct& line : reward_list)
      if (isBack(line)) line.reward_obj->Get<CanvasGroup>()->alpha = alpha;
    co_await Seconds(kTick);
  }
  for (RewardStruct& line : reward_list) {
    if (!isBack(line)) continue;
    line.reward_obj->Get<CanvasGroup>()->alpha = 1;
    for (const char* part : {kRowFrame, kRowPicture})
      line.reward_obj->Child(part)->Get<Image>()->SetMaterial(liuguang_material);
    PlayOn(line, "DoubleReward", 0);
    StartRoutine(&PublicSettlement::StreamerAnimation,
                 line.reward_obj->Child(kRowFrame)->Get<Image>());
  }
}

// A band of light wanders over the frame.
Routine PublicSettlement::StreamerAnimation(Ref<Image> frame) {
  for (float value = 0.98f; value > 0; value -= 0.02f) {
    if (!frame) co_return;
    frame->OwnMaterial().SetFloat("_Value", value);
    co_await Seconds(kTick);
  }
  if (frame) frame->OwnMaterial().SetFloat("_Value", 0);
}

// ------------------------------------------------------------------------------------ statistics
void PublicSettlement::StatisticsAD(int i) {
  std::string label = RulesNow().adLabel;
  SdkEventName watched = RulesNow().adWatched;
  if (is_loserewad && IsStreet(StageDataManage::_instance->_now_play_type)) {
    label = "普通模式遗失奖励";
    watched = SdkEventName::Ad_Public_LostReward_Finish;
  }
  if (i == AdWatched) return SdkHolder::LogEvent(watched);
  const SdkEventName event =
      i == AdShown ? SdkEventName::Ad_Button_Show : SdkEventName::Ad_Button_Click;
  SdkHolder::LogEvent(event, {{EventText(event), label}});
}
