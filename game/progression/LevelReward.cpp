/*
 * Draws one gift at its place on the level's bar and handles the tap that claims it. SetData
 * settles whether the gift is taken or waits, Light follows the bar, and ShowFace draws the
 * result. A tap goes through GetRewardButton, with a video first if NeedsAd says so, to WatchAD,
 * which records the claim and hands the gift to Present. The same component also serves as the
 * gift for linking an account, whose path runs from LinkAccount to PayForAccount.
 */
#include "game/progression/LevelReward.h"

#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/menus/LayerControler.h"
#include "game/menus/heroes/SkillEqControl.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/Tally.h"
#include "game/progression/InformationControler.h"
#include "game/progression/LevelTrack.h"
#include "game/rewards/GetNewRole.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardPopUp.h"
#include "game/services/SdkHolder.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/Purchase.h"

REGISTER(LevelReward, Component)

namespace {
constexpr Reward kForAccount{.kind = RewardKind::Gems, .amount = 30};
constexpr const char* kAdLabel = "用户等级界面奖励";

// Reward levels up to _unlock_level need no video: with 10 unlocked, level 10 is claimed at once
// and level 11 asks for one.
bool NeedsAd() {
  const PlayerSaveData& player = Player()._save_data;
  return player._unlock_level < player._reward_level;
}

void Present(const Reward& gift, bool isUpLevel) {
  if (gift.kind == RewardKind::Hero)
    return GetNewRole::_instence->ShowThisLayer(static_cast<DataStruct::RoleType>(gift.id),
                                                isUpLevel);
  if (gift.kind == RewardKind::Gear && ReadRolesData::_instance->GetIsSkillEq(gift.id))
    return SkillEqControl::_instance->OpenSkillEqPlane(gift.id, isUpLevel);
  RewardPopUp::_instence->OpenLayer();
  RewardPopUp::_instence->SetData(gift, isUpLevel);
}
}  // namespace

void LevelReward::SetData(const DataStruct::UserRewardData& gift, float pro, bool takesTaps) {
  data = gift;
  const auto place = static_cast<float>(gift._exp_pro);
  taken_ = Player()._save_data._reward_pro.Contains(gift._exp_pro);
  waits_ = !taken_ && pro >= place;
  takesTaps_ = takesTaps;
  // Places 0, 50 and 100 come to x = -260, -1 and 258.
  object->SetLocalPosition({5.18f * place - 260, object->LocalPosition().y, 0});
  icon->sprite = PictureOf(FromLevel(gift._data), true);
  proText->SetText(gift._exp_pro < 100 ? std::to_string(gift._exp_pro) + "%" : "");
  ShowFace();
}

// A gift lights up when the bar gets to it, also while the bar still moves.
void LevelReward::Light(float pro) {
  // A gift placed at 110 lights up once pro is 100.
  const bool isLit = pro >= static_cast<float>(std::min(data._exp_pro, 100));
  if (isLit == isLit_) return;
  isLit_ = isLit;
  ShowFace();
}

void LevelReward::ShowFace() {
  const bool seesAds = !OwnsNoAds();
  const bool glows = waits_ && isLit_, needsAd = glows && seesAds && NeedsAd();
  cell->SetSprite(glows ? "ui/cell/done" : taken_ ? "ui/cell/common" : "ui/cell/rare");
  blackPro->color = isLit_ ? ColorFrom("#FFC02B") : ColorFrom("#7FB4BC");
  getReward->Show(taken_);
  // This must come before adImage->Show: the old state of the mark tells whether it turns on now,
  // and only that is reported.
  if (needsAd && !adImage->IsOn() && takesTaps_) CallLater(&LevelReward::Statistics, 0.2f);
  adImage->Show(needsAd);
  // partic remembers whether the cell glowed last time, so the punch plays once when the glow
  // begins and not at each redraw.
  if (partic->IsOn() == glows) return;
  partic->Show(glows);
  Breathe(cell->object, false);
  if (glows)
    PunchScale(cell->object, 0.35f, 0.4f, 3).Then(this, [this] { Breathe(cell->object, true); });
}

void LevelReward::SetADImageFalse() { adImage->Show(false); }

void LevelReward::Statistics() {
  // 0.2 seconds have passed since the mark came on, and the player may have gone to another page
  // by then.
  if (LayerControler::_instence->lastButtonIndex == LayerControler::Information)
    SdkHolder::LogEvent(SdkEventName::Ad_Button_Show, {{"Ad_Button_Show", kAdLabel}});
}

void LevelReward::GetRewardButton() {
  if (isFaceBook) return LinkAccount();
  if (!waits_ || !takesTaps_) return;
  PlayBigClick();
  Tally(Player()._save_data.Level_Reward, 1, SdkEventName::Reward_Level, "GetLevelReward");
  if (!NeedsAd()) return WatchAD();
  ::WatchAd(this, "LevelRewardButton", [this] {
    CountRaisedReward();
    WatchAD();
    SdkHolder::LogEvent(SdkEventName::Ad_Button_Click, {{"Ad_Button_Click", kAdLabel}});
    SdkHolder::LogEvent(SdkEventName::Ad_GetLevelReward_Finish);
  });
}

void LevelReward::WatchAD() {
  const Reward gift = ForPlayer(FromLevel(data._data));  // once he has it, it would be another one
  // Noted before RewardUserData, which can raise _reward_level. 12 here and 13 afterwards mean a
  // new level: the page is not redrawn now, and Present is told so.
  const int level = Player()._save_data._reward_level;
  Player().RewardUserData(level, data._exp_pro);
  waits_ = false;
  taken_ = true;
  ShowFace();
  const bool isUpLevel = Player()._save_data._reward_level > level;  // the page waits for the card
  if (!isUpLevel) InformationControler::_instence->SetInformationData(false);
  Present(gift, isUpLevel);
}

// --------------------------------------------------------------------------------- the account
void LevelReward::SetFaceBookData() {
  const bool isLinked = Player().IsLandFaceBook(), isChinese = SdkHolder::IsChiese();
  fbImage->Show(!isChinese);
  icon->object->Show(isChinese);  // there is nothing to link: he is given the gems
  getReward->Show(isLinked);
  Get<Button>()->interactable = !isLinked;
}

void LevelReward::LinkAccount() {
  PlayBigClick();
  if (Player().IsLandFaceBook()) return;
  if (SdkHolder::IsChiese()) return PayForAccount();
  SdkHolder::FbLogin({this, [this](int code, const std::string& account) {
                        // Two logins may have been asked for.
                        if (code != 1 || Player().IsLandFaceBook()) return;
                        Player().SetFbUserData(account);
                        PayForAccount();
                      }});
}

void LevelReward::PayForAccount() {
  // The flag comes first: it turns away the answer of a second login, and ShowAccount, reached
  // through SetInformationData, asks for name and picture only once it is set.
  Player().SetIsLandFaceBook(true);
  Grant(kForAccount);
  Present(kForAccount, false);
  InformationControler::_instence->SetInformationData(false);
}
