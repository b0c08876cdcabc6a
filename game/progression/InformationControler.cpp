/*
 * Runs the player's page: its header, the bar with the gifts of his level, the slide to the next
 * level and the tab's badge. Entering the tab goes through ShowThisLayer; later changes come back
 * through SetInformationData, which redraws header and track together. expPro keeps the track's
 * fraction for the bar and for the hints about videos. After a claim that pays experience the bar
 * lags behind: StartRefreshExpIE waits, redraws the rest without moving the bar, then lets it run
 * to the new fraction.
 */
#include "game/progression/InformationControler.h"

#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/platform/Web.h"
#include "engine/render/Pixels.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/LightSweep.h"
#include "game/menus/LayerControler.h"
#include "game/menus/tutorial/Moment.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/LevelReward.h"
#include "game/progression/LevelTrack.h"
#include "game/services/SdkHolder.h"
#include "game/store/FreeAdPop.h"

REGISTER(InformationControler, Component)

namespace {
constexpr const char* kPage = "InformationControler";
constexpr float kToNextLevel = 700;  // units that the track slides
constexpr size_t kLargestIcon = 2 << 20;
constexpr int kLongestIconSide = 2048;

// Who is beyond a level sees its bar filled to the end.
float BarAt(float fraction) { return fraction >= 1 || LevelTrack::IsMaxLevel() ? 1.1f : fraction; }
}  // namespace

InformationControler::InformationControler() = default;
InformationControler::~InformationControler() = default;

void InformationControler::Started() {
  ReadTextConfig::languageChanged.Add(this, &InformationControler::GetText);
  Player().moneyChanged.Add(this, &InformationControler::UpdataTaskButton);
  StartLevels();
}

void InformationControler::ShowThisLayer() {
  ShowPanel(false);
  // ShowFace reports a video mark only when it turns on. Clearing the marks before SetData lets
  // the same gifts be reported again at this visit.
  for (const Ref<LevelReward>& gift : LevelRewardObj->rewardIconList) gift->SetADImageFalse();
  SetData();
  CallLater(&InformationControler::SatrtRefresh, 0.2f);
}

void InformationControler::SetData() {
  SetInformationData(false);
  SetAchiveData(true);
}

void InformationControler::GetText() {
  ShowAccount();
  Describe(11, "@FreeADOneButtonBuied");
  GetTaskText();
  GetDeLayerText();
}

// ---------------------------------------------------------------------------------- the header
void InformationControler::SetInformationData(bool is_getTaskReward) {
  playerLevel->SetText("LV" + std::to_string(Player()._save_data._user_level));
  ShowAccount();
  Describe(10, "@InformationNoAll");
  FreeAdPop::_instence->ShowOpener();
  SetRewardListData(is_getTaskReward);
}

// Whether gifts need videos from here on.
void InformationControler::Describe(int freeFrom, const char* allFree) {
  const PlayerSaveData& player = Player()._save_data;
  if (player._unlock_level >= 100)
    playerDes->SetText(allFree);
  else if (player._reward_level < freeFrom)
    playerDes->SetText("@PlayerDes");
  else
    playerDes->SetText(player._unlock_level < player._reward_level ? "@FreeADPopDes"
                                                                   : "@FreeADPopOneDes");
}

void InformationControler::BuyAdButton() {
  PlayBigClick();
  FreeAdPop::_instence->OpenLayer();
}

// Account data is asked for only while the account is linked. Without it, or with an empty
// nickname, @PlayerName is set, and the picture stays as it was.
void InformationControler::ShowAccount() {
  const auto account = Player().IsLandFaceBook() ? SdkHolder::GetFbUserdata() : std::nullopt;
  const std::string name = account ? account->nickname.value_or("") : "";
  playerName->SetText(name.empty() ? "@PlayerName" : name);
  if (account) LoadUserIcon(account->picURL.value_or(""));
}

void InformationControler::LoadUserIcon(const std::string& url) {
  if (url.empty() || url == iconAddress_) return;
  Debug(kPage, "LoadUserIcon = {}", url);
  if (!IsWebAddress(url)) return Warn(kPage, "用户头像下载失败，错误日志：{}", "not a web address");
  iconAddress_ = url;
  Send({.address = url, .largest = kLargestIcon},
       [page = Ref<InformationControler>(this), url](const WebReply& reply) {
         // The answer may come after the page is gone or after another address was asked for. It
         // is dropped then, so an older picture cannot replace a newer one.
         if (!page || page->iconAddress_ != url) return;
         if (reply.IsGood()) return page->SetFbIcon(reply.body);
         Warn(kPage, "用户头像下载失败，错误日志：{}", reply.error);
         page->iconAddress_.clear();  // the next visit tries again
       });
}

void InformationControler::SetFbIcon(const std::string& picture) {
  const std::filesystem::path file = PrivateFolder() / "usericon";
  if (Pixels::Decode(picture, kLongestIconSide).rgba.empty() || !WriteFile(file, picture))
    return Warn(kPage, "用户头像下载失败，错误日志：{}", "the picture cannot be read");
  auto icon = std::make_unique<Sprite>();
  icon->path = iconAddress_;
  icon->file = file;
  // The image gets the new sprite before Fbicon lets go of the old one; the other way round it
  // would for a moment point at a destroyed sprite.
  playerIcon->sprite = icon.get();
  Fbicon = std::move(icon);
}

// ----------------------------------------------------------------------------------- the track
void InformationControler::SetRewardListData(bool is_getTaskReward) {
  LevelRewardObj->SetData(true);
  expPro = LevelTrack::Fraction();
  // With false, a waiting RefreshExp and a moving bar are stopped and the bar jumps to its place.
  // With true nothing may be stopped here, as the call comes from RefreshExp itself.
  if (!is_getTaskReward) {
    StopRoutine(&InformationControler::RefreshExp);
    bar_.Stop();
    LevelRewardObj->SetExpProIma(BarAt(expPro));
  }
  // Each redraw starts the 0.2 seconds anew, so several in a row lead to one hint.
  CancelCalls(&InformationControler::GuideFreeAd);
  CallLater(&InformationControler::GuideFreeAd, 0.2f);
}

// pro is in percent, expPro a fraction. Noted at 40, with expPro 0.65 after the claim, the bar
// runs from 0.4 to 0.65; with expPro 1 it would run to 1.1. A second claim within the waiting
// second drops the first wait and starts from its own pro.
void InformationControler::StartRefreshExpIE(float pro) {
  StopRoutine(&InformationControler::RefreshExp);
  if (IsRunning()) StartRoutine(&InformationControler::RefreshExp, pro);
}

// The rewards have flown for a second when the bar begins to move.
Routine InformationControler::RefreshExp(float pro) {
  co_await Seconds(1);
  SetInformationData(true);
  AddExpPro(pro / 100, BarAt(expPro));
}

void InformationControler::AddExpPro(float oringePro, float lastPro) {
  LevelRewardObj->Sparkle(true);
  bar_.Stop();
  bar_ = CountTo(this, oringePro, lastPro, 0.5f,
                 [this](float progress) { LevelRewardObj->SetExpProIma(progress); });
  bar_.Then(this, [this] { LevelRewardObj->Sparkle(false); });
}

// The second track shows the new level while the first still shows the finished one. Both slide
// left together, the first to -700 in 0.45 seconds, the second to 0 in 0.5.
void InformationControler::RewardUpLevelAnim() {
  animLevelRewardObj->SetData(false);
  animLevelRewardObj->SetExpProIma(BarAt(LevelTrack::Fraction()));
  animLevelRewardObj->object->Show(true);
  slide_.Stop();
  slide_ = Sequence()
               .Append(MoveXTo(LevelRewardObj->object, -kToNextLevel, 0.45f))
               .Join(MoveXTo(animLevelRewardObj->object, 0, 0.5f));
  slide_.Then(this, [this] { ArriveAtNextLevel(); });
}

// Swaps the tracks back: the first is filled with the new level and set to x = 0, where the second
// has just arrived, and the second returns hidden to x = 700 for the next slide.
void InformationControler::ArriveAtNextLevel() {
  SetInformationData(false);
  LevelRewardObj->object->SetLocalPosition({0, LevelRewardObj->object->LocalPosition().y, 0});
  SceneObject* next = animLevelRewardObj->object;
  next->SetLocalPosition({kToNextLevel, next->LocalPosition().y, 0});
  next->Show(false);
}

void InformationControler::GuideFreeAd() {
  const PlayerSaveData& player = Player()._save_data;
  if (player._reward_level < 10 || player._unlock_level > 99 || player._buyFreeGetLevelReward ||
      LayerControler::_instence->lastButtonIndex != LayerControler::Information)
    return;
  // The higher bound is tested first: 0.6 teaches ManyGiftsBehindVideos, 0.3 FewGiftsBehindVideos,
  // and 0.2 nothing.
  if (expPro >= 0.5f)
    Teach(Moment::ManyGiftsBehindVideos);
  else if (expPro >= 0.25f)
    Teach(Moment::FewGiftsBehindVideos);
}

// ----------------------------------------------------------------------------------- the badge
bool InformationControler::RefreshRedPoint() const {
  return LevelTrack::HasGift() || TasksWait() || AwardsWait();
}
