#include "game/store/offers/DVGiftPlane.h"

#include "engine/content/Json.h"
#include "engine/platform/Build.h"
#include "engine/platform/Log.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadGiftPackage.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/GiftPackageUnit.h"
#include "game/rewards/Reward.h"
#include "game/services/DovkaServiceLocal.h"
#include "game/services/SdkHolder.h"

REGISTER(DVGiftPlane, UIBase)

namespace {
constexpr const char *kPartnerGift = "su0001", *kGiftPanel = "DVGiftPlane";
constexpr Reward kPartnerGems{RewardKind::Gems, 0, 500};
enum PartnerStatus { Unreadable = -1, NotSignedIn = 0, Waits = 1, Delivered = 2 };

void Tell(const char* event, const char* tracked) {
  SdkHolder::LogEvent(event);
  DovkaServiceLocal::TrackAction(tracked, "mainPanel", "giftBag", nullptr);
}

int64_t StatusIn(const std::string& reply) {
  return JsonNode::Parse(reply)["data"]["giftStatus"].Integer(Unreadable);
}
}  // namespace

void DVGiftPlane::Created() {
  _instance = this;
  Tell("dovkaGiftClick", "GIFT_PACKAGE_BUTTON_CLICK");
}

void DVGiftPlane::Started() {
  UpOpenButton();
  if (!Player().ISReceiveDVGiftPack())
    DovkaServiceLocal::QueryGiftCode(kPartnerGift, {this, &DVGiftPlane::TakeStartStatus});
}

void DVGiftPlane::TakeStartStatus(int code, const std::string& reply) {
  const int64_t status = StatusIn(reply);
  if (code != 1 || status == Unreadable) return;
  if (status == Delivered) return Player().ReceiveDVGiftPack();
  isKnown_ = true;
  Tell("dovkaGiftShow", "GIFT_PACKAGE_BUTTON_SHOW");
  UpOpenButton();
}

void DVGiftPlane::UpOpenButton() { openButton->Show(isKnown_ && !Player().ISReceiveDVGiftPack()); }

void DVGiftPlane::OpenOnClick() {
  PlayBigClick();
  if (thisLayer->IsOn()) return;
  gift_package->SetData(DataStruct::GiftType::Dimond, {kPartnerGems.amount});
  OpenLayer();
}

void DVGiftPlane::CloseOnClick() {
  if (thisLayer->IsOn()) CloseLayer();
}

// ----------------------------------------------------------------------------------------- claim
void DVGiftPlane::BuyOnClick() {
  Tell("dovkaGiftCheck", "GIFT_PACKAGE_RECEIVE_BUTTON_CLICK");
  PlayBigClick();
  DovkaServiceLocal::QueryGiftCode(kPartnerGift, {this, &DVGiftPlane::TakeStatus});
}

void DVGiftPlane::TakeStatus(int code, const std::string& reply) {
  if (code != 1) return Warn(kGiftPanel, "查询礼包码失败:{}", reply);
  const int64_t status = StatusIn(reply);
  if (status == Delivered) return Info(kGiftPanel, "已领取已发放");
  if (status != Waits) return OpenSignIn();
  DovkaServiceLocal::ConsumeGift(kPartnerGift, [](int consumed, const std::string&) {
    Info(kGiftPanel, "{}", consumed == 1 ? "已消耗,client 发放道具" : "消耗失败");
    Result();
    SdkHolder::LogEvent("dovkaGiftGet");
  });
}

// For the last press alone, and only if he still waits for it.
void DVGiftPlane::OpenSignIn() {
  const auto open = [this, press = ++presses_](const std::string& page, const std::string& path) {
    if (press != presses_ || !IsOpen()) return;
    const vec2 screen = ui::ScreenSize();
    WebViewv::OpenHtml(DovkaServiceLocal::SignInUrl(
        page, path, static_cast<int>(screen.x), static_cast<int>(screen.y),
        Build::Text("system") == "ios" ? "iOS" : "Android"));
    Tell("dovkaGiftH5Go", "GIFT_PACKAGE_BUTTON_SHOW");
  };
  DovkaServiceLocal::GetLoginUrl({this, [=, this](int code, const std::string& reply) {
                                    if (code != 1)
                                      return Warn(kGiftPanel, "获取h5 url 失败:{}", reply);
                                    const std::string page = JsonNode::Parse(reply)["data"].Text();
                                    DovkaServiceLocal::GetLoginPath(
                                        {this, [=](int answer, const std::string& path) {
                                           if (answer != 1)
                                             return Warn(kGiftPanel, "获取h5 uri 失败:{}", path);
                                           open(page, JsonNode::Parse(path)["data"].Text());
                                         }});
                                  }});
}

// The partner gives it once, so it comes wherever the player is by now.
void DVGiftPlane::Result() {
  if (Player().ISReceiveDVGiftPack()) return;  // two presses may both have been answered
  Player().ReceiveDVGiftPack();
  if (!_instance) return Grant(kPartnerGems);
  UIDatamManager::RewardAnimMove(_instance->gift_package->object, kPartnerGems);
  _instance->UpOpenButton();
  _instance->CloseOnClick();
}
