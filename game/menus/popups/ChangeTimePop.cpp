#include "game/menus/popups/ChangeTimePop.h"

#include <algorithm>
#include <array>
#include <map>

#include "engine/content/Json.h"
#include "engine/platform/Files.h"
#include "engine/platform/Settings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/services/SdkHolder.h"
#include "game/services/SdkId.h"
#include "game/stagemap/MapControl.h"

REGISTER(ChangeTimePop, UIBase)
REGISTER(GameInfo, Component)

namespace {
// What nobody has told him yet. It is of this device, as the orders are that it tells of.
constexpr const char* kNews = "news";

List<int> News() {
  List<int> news;
  if (Settings::Has(kNews)) FromJson(Settings::Text(kNews), news);
  return news;
}
}  // namespace

void ChangeTimePop::OpenLayer_New(int code) {
  static const std::map<int, const char*> words = {
      {NoNetwork, "您网络不通畅，请到设置里开启您的4G或者WiFi"},
      {LoginFailed, "登录失败，请重新登录"},
      {CopyFailed, "存档拉取失败，请重新登录"},
      {TooManyDevices, "@desDeviceCount"},
      {UpdateFailed, "更新失败，请重新更新"},
      {NoUpdate, "更新链接失效"},
      {NoRoomForUpdate, "更新无法保存，请先清理磁盘空间，再重新更新"},
      {ForgedUpdate, "下载的文件不是我们的更新，已删除。请重新更新"},
      {VipBack, "@VIPSuccess"},
      {PurchaseBack, "@PurchaseBackOK"},
      {NewEpicGoods, "@CodeNewEpicGoods"},
      {NewSurvival, "@CodeNewSurvival"},
      {NewDay, "@CodeNewDay"}};
  if (IsOpen()) return;  // one that is closing makes room
  if (const auto known = words.find(code); known != words.end()) des->SetText(known->second);
  if (code == TooManyDevices) closeButton->Show(false);
  OpenLayer();
}

void ChangeTimePop::Tell(Notice notice) {
  List<int> news = News();
  if (news.Contains(notice)) return;
  news.Add(notice);
  Settings::Set(kNews, ToJson(news));
}

void ChangeTimePop::Update() {
  if (!MapControl::_instance) return;  // the title has one, too
  List<int> news = News();
  if (news.empty() || !MapControl::_instance->IsQuiet()) return;
  OpenLayer_New(news.front());
  news.RemoveAt(0);
  Settings::Set(kNews, ToJson(news));
}

void ChangeTimePop::CloseLayer() {
  if (!thisLayer->IsOn()) return;
  PlayClick();
  UIBase::CloseLayer();
}

bool GameInfo::IsDue() {
  constexpr std::array without{"Toutiao", "_default_", "mj", "kuaishou"};
  return SdkHolder::IsChiese() && std::ranges::count(without, SdkId::Channel) == 0;
}

void GameInfo::Started() {
  text = Get<Text>();
  text->SetText(ReadFile(ContentPath("GameInfo/GameInfo.txt")).value_or(""));
  object->Show(IsDue());
}

void GameInfo::Update() { text->color = object->Parent()->Get<Image>()->color; }
