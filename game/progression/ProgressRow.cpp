/*
 * Draws a row that asks for something and pays for it, and runs the claim when its button is
 * pressed. A derived row hands its state and pay to Show, which keeps the pay in pays_;
 * ShowRewards draws from there, and OnGetRewardButton sends the same rewards flying. What is
 * claimed and which list is refilled is left to Pay and Refill. The claim notes the player's level
 * and experience before Pay, because the animations run from the old values to the new ones.
 */
#include "game/progression/ProgressRow.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/ui/LightSweep.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/LayerControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/progression/LevelTrack.h"
#include "game/rewards/ExpParticControler.h"
#include "game/rewards/GetNewRole.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardCell.h"

REGISTER(ProgressRow, Component)

namespace {
constexpr float kBesideScreen = -800, kSlideSeconds = 0.3f, kCrownLands = 0.6f;

// A new hero introduces himself; all else flies to where it is kept, experience to the level's
// star, which counts up when it arrives.
void BringHome(const Reward& reward, SceneObject* from, std::function<void()> arrived) {
  // Only experience takes the callback along. A claim that pays none never calls it, and the
  // level's count does not run.
  if (reward.kind == RewardKind::Experience)
    return ExpParticControler::_instence->ShowExpPartic(from, std::move(arrived));
  if (reward.kind != RewardKind::Hero) return FlyHome(reward, from);
  GetNewRole::_instence->ShowThisLayer(static_cast<DataStruct::RoleType>(reward.id), false);
}
}  // namespace

void ProgressRow::Show(const Progress& state, const List<DataStruct::RewardData>& pays) {
  pays_.clear();
  // A claimed row shows the pay as the table has it. Sent through ForPlayer again, a hero won by
  // this very row would now turn into cards.
  for (const DataStruct::RewardData& one : pays)  // a hero who is there already comes as cards
    pays_.push_back(state.isTaken ? FromTask(one) : ForPlayer(FromTask(one)));
  bgImage->SetSprite(state.isTaken ? "ui/row/done" : "ui/row/open");
  unfinish->Show(!state.isComplete);
  finish->Show(state.isComplete && !state.isTaken);
  finishAndRewar->Show(state.isComplete && state.isTaken);
  // Timed rows always read 0/1 here: 90 of 300 seconds shows as [0/1], with the bar at 0.3.
  progeressText->SetText(fmt::format("[<color=#FFB33B>{}</color>/{}]",
                                     state.isTime ? 0 : state.number,
                                     state.isTime ? 1 : state.needed));
  // A count beyond the goal, such as 12 of 10, stops at a full bar, and a goal of 0 leaves it
  // empty instead of dividing by it.
  progress->fill =
      state.needed > 0
          ? std::min(1.f, static_cast<float>(state.number) / static_cast<float>(state.needed))
          : 0;
  ShowRewards(state.isTaken);
  if (!finish->IsOn()) return StopLiuguangIE();
  // Rows are shown again and again; dropping the call that still waits keeps one start pending,
  // not several.
  CancelCalls(&ProgressRow::StartLiuguangIE);
  CallLater(&ProgressRow::StartLiuguangIE, 0.2f);
}

void ProgressRow::ShowRewards(bool isTaken) {
  const Color letters = ColorFrom(isTaken ? "#F0FFDC" : "#D8F2FF");
  int hero = 0;
  int64_t experience = 0;
  for (int i = 0; i < std::ssize(rewards); i++) {
    rewards[i]->object->Show(i < std::ssize(pays_));
    if (i >= std::ssize(pays_)) continue;
    const Reward& reward = pays_[i];
    if (reward.kind == RewardKind::Hero) hero = reward.id;
    if (reward.kind == RewardKind::Experience) experience = reward.amount;
    rewards[i]->Show(reward);
    rewards[i]->amount->color = letters;
  }
  ordinaryObj->Show(hero == 0);
  roleObj->Show(hero != 0);
  if (hero != 0)
    roleIco->sprite = UIDatamManager::_instance->GetRoleIcon(
        static_cast<DataStruct::RoleType>(hero), UIDatamManager::Head);
  getText->SetText(hero != 0 ? "@Unlock" : "@Get");

  const bool isVip = PlayerConfig::_instance->GetVIPState();
  expVipAdd->object->Show(experience > 0);
  // The exchange stores today's state and returns the one last shown, so the tag pulses once, on
  // the first drawing after the change. lacksVip_ starts as false, which keeps a new row still for
  // a player who has long been a VIP.
  if (std::exchange(lacksVip_, !isVip) && isVip)  // he has just become one
    Pulse(expVipAdd->object, 1.6f, 0.15f, 0.35f).Delay(kCrownLands);
  expVipAdd->SetSprite(isVip ? "ui/tag/vip" : "ui/tag/vip/off");
  // A quarter on top: 600 experience shows +150. Halves go to the even number by default, so 50
  // gives 12.5 and shows +12.
  expVipAddText->SetText("+" + AmountText(std::lrint(0.25 * static_cast<double>(experience))));
}

void ProgressRow::StartLiuguangIE() {
  // The call comes 0.2 seconds after Show, and by then the button may be out of sight.
  if (finish->IsVisible()) liuguang->Run();
}

void ProgressRow::StopLiuguangIE() {
  CancelCalls(&ProgressRow::StartLiuguangIE);
  liuguang->Stop();
}

void ProgressRow::ComPosition() { bgImage->object->SetLocalPosition({kBesideScreen, 0, 0}); }

void ProgressRow::ComAnim() {
  ComPosition();
  MoveXTo(bgImage->object, 0, kSlideSeconds);
}

void ProgressRow::OnGetRewardButton() {
  if (!finish->IsOn()) return;  // a second finger
  PlayBigClick();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  InformationControler& page = *InformationControler::_instence;
  const PlayerSaveData& player = Player()._save_data;
  // Copies, not references: player is the live profile, and Pay changes it. The lambda below reads
  // the same fields after Pay, for the end of the count.
  const float reached = 100 * page.expPro, exp = static_cast<float>(player._user_exp);
  const int level = player._user_level;
  // Show clears pays_, and Pay or Refill may lead to it for this row, so the flight below works
  // from a copy.
  const std::vector<Reward> paid = pays_;
  Pay();
  const auto countUp = [level, exp, nowLevel = player._user_level,
                        nowExp = static_cast<float>(player._user_exp)] {
    LayerControler::_instence->SetLevelAndProByAnim(level, nowLevel, exp, nowExp);
  };
  // Rewards beyond the slots of the row have no place to start from and are paid without a flight.
  for (size_t i = 0; i < std::min(paid.size(), rewards.size()); i++)
    BringHome(paid[i], rewards[i]->object, countUp);
  partic->Play();
  Refill();
  if (LevelTrack::IsMaxLevel())
    page.SetInformationData(false);
  else
    page.StartRefreshExpIE(reached);
}
