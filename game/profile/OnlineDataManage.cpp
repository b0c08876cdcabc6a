#include "game/profile/OnlineDataManage.h"

#include <algorithm>
#include <tuple>

#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/platform/SaveCipher.h"
#include "engine/platform/SaveFiles.h"
#include "engine/platform/Settings.h"
#include "engine/platform/WallClock.h"
#include "engine/time/Chance.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/battle/survival/SurviveStageDataManage.h"
#include "game/battle/tower/DefenseStageDataManage.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/ui/ADLoading.h"
#include "game/menus/start/Privacyagreement.h"
#include "game/profile/CloudPop.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/ResetData.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/SevenDaySignManager.h"
#include "game/progression/TaskDataManage.h"
#include "game/progression/TaskLibraryManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/ItemLibraryManage.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/LoopRoolGiftManager.h"
#include "game/store/ScoreManager.h"
#include "game/store/ShopDataManage.h"
#include "game/store/ShovolGiftManager.h"

REGISTER(OnlineDataManage, Component)

using namespace std::chrono_literals;

OnlineDataManage::OnlineDataManage() : SavingManager("OnlineDataManage.json") {}

namespace {

constexpr const char* kOwnEntry = "OnlineDataManage";
constexpr const char* kAccounts = "Accounts.json";
constexpr int kMinor = 3;  // among the age states of the facade

struct Entry {
  const char* name;
  SavedManager* manager;
};

// The order is the bundle's.
std::vector<Entry> Managers() {
  return {{"ChestDataManage", ChestDataManage::_instance},
          {"ItemLibraryManage", ItemLibraryManage::_instance},
          {"RolesDataManage", RolesDataManage::_instance},
          {"ShopDataManage", ShopDataManage::_instance},
          {"TaskDataManage", TaskDataManage::_instance},
          {"TaskLibraryManage", TaskLibraryManage::_instance},
          {"PlayerDataManage", PlayerDataManage::_instance},
          {kOwnEntry, OnlineDataManage::_instance},
          {"SurviveStageDataManage", SurviveStageDataManage::_instance},
          {"CavernStageDataManage", CavernStageDataManage::_instance},
          {"DefenseStageDataManage", DefenseStageDataManage::_instance},
          {"ChapterDataManager", ChapterDataManager::_instance},
          {"AchievementManager", AchievementManager::_instance},
          {"GiftPackageDataManager", GiftPackageDataManager::_instence},
          {"ShovolGiftManager", ShovolGiftManager::_instence},
          {"ScoreManager", ScoreManager::_instance},
          {"PlayerConfig", PlayerConfig::_instance},
          {"AdGiftDataManager", AdGiftDataManager::_instence},
          {"LoopRoolGiftManager", LoopRoolGiftManager::_instence},
          {"SevenDaySignManager", SevenDaySignManager::_instence}};
}

struct OtherAccounts {
  Map<std::string, Map<std::string, std::string>> left;  // by account and name
  FIELDS(left)
};

void ForgetAll() {
  for (const Entry& entry : Managers())
    if (entry.manager) entry.manager->SaveData(true);
}

bool IsMinor() { return SdkHolder::IsChiese() && SdkHolder::GetUserAgeState() == kMinor; }

// The two marks of the bundle occur only within JSON texts, where they can be written as codes.
std::string Escaped(const std::string& json) {
  std::string text;
  for (char c : json) {
    if (c == '&')
      text += "\\u0026";
    else if (c == '*')
      text += "\\u002a";
    else
      text += c;
  }
  return text;
}

}  // namespace

void OnlineDataManage::Created() {
  _instance = this;
  object->Keep();
}

void OnlineDataManage::Started() {
  StartAnew();
  LoadingData();
  _is_loading_over = true;
  SdkHolder::SetLogoutCallback(LogoutResult);
}

void OnlineDataManage::LogoutResult(int code, const std::string&) {
  if (code != 1) return;
  if (ADLoading::_instance) ADLoading::_instance->OpenADLoading(ADLoading::Connecting);
  SdkHolder::RestartApp();
}

void OnlineDataManage::StartAnew() {
  _save_data = {};
  _save_data._device_id = Device().uniqueId;
  _save_data._device_list.Add(Device().uniqueId);
  _save_data.daySave = DateText(LocalNow());
  if (PlayerDataManage::_instance) _save_data.UserID = PlayerDataManage::_instance->AppID;
  _is_loading_over = true;
  _title_time = 0;
}

void OnlineDataManage::LoadingData(const std::string& _str) {  // LoadOnlineData writes it
  if (FromJson(_str, _save_data)) Info("OnlineDataManage", "LoadOnlineData");
}

void OnlineDataManage::UpdateOnlieData() {
  _online_data.clear();
  for (const auto& [name, manager] : Managers()) {
    std::string text = manager ? manager->GetData() : "";
    if (!text.empty()) _online_data[name] = std::move(text);
  }
}

void OnlineDataManage::UpdateLocalData() {
  for (const auto& [name, manager] : Managers())
    if (const std::string* text = _online_data.Find(name); text && manager)
      manager->LoadingData(*text);
}

std::string OnlineDataManage::SaveOnlineData() {
  SaveData(false);  // with the play time until now
  _title_time = 0;
  UpdateOnlieData();
  std::string bundle;
  for (const auto& [name, text] : _online_data) bundle += name + "&" + Escaped(text) + "*";
  return bundle;
}

// Of a manager that is named twice the later entry counts.
void OnlineDataManage::Split(const std::string& bundle) {
  _online_data.clear();
  for (size_t at = 0; at < bundle.size();) {
    const size_t end = std::min(bundle.find('*', at), bundle.size());
    const std::string piece = bundle.substr(at, end - at);
    at = end + 1;
    const size_t mark = piece.find('&');
    if (mark == piece.npos || piece.find('&', mark + 1) != piece.npos) continue;
    _online_data[piece.substr(0, mark)] = piece.substr(mark + 1);
  }
}

bool OnlineDataManage::AreEntriesSound() const {
  return std::ranges::all_of(Managers(), [this](const Entry& entry) {
    const std::string* text = _online_data.Find(entry.name);
    return !text || !entry.manager || entry.manager->IsRecord(*text);
  });
}

// Over the copy that was read. None leads when one has come further and more was paid in the other.
std::partial_ordering OnlineDataManage::Lead() const {
  const std::string* text = _online_data.Find("PlayerDataManage");
  PlayerSaveData cloud;
  if (!text || !PlayerDataManage::_instance || !FromJson(*text, cloud))
    return std::partial_ordering::equivalent;
  const auto progress = [](const PlayerSaveData& player) {
    return std::tuple(player._past_stage_list.size(), player._user_level, player._user_exp);
  };
  const PlayerSaveData& here = PlayerDataManage::_instance->_save_data;
  const std::partial_ordering played = progress(here) <=> progress(cloud),
                              paid = here.FBAddtoCart <=> cloud.FBAddtoCart;
  if (played == 0 || played == paid) return paid;
  return paid == 0 ? played : std::partial_ordering::unordered;
}

// Devices that exchanged their games count as the same.
bool OnlineDataManage::Replaces(const OnlineSaveData& cloud, bool isAskedFor) {
  const bool sameDevice = cloud._device_id.empty() || cloud._device_id == _save_data._device_id;
  bool replaces = !sameDevice || (PlayerDataManage::_instance &&
                                  _save_data._play_time - _title_time < cloud._play_time);
  if (isAskedFor)
    replaces |= !(Lead() >= 0) || cloud._games > _save_data._games;
  else
    replaces &= Lead() <= 0 && cloud._games >= _save_data._games;
  if (SdkHolder::IsChiese()) {
    if (_save_data.UserID.empty()) _save_data.UserID = PlayerDataManage::_instance->AppID;
    replaces |= !cloud.UserID.empty() && cloud.UserID != _save_data.UserID;
  }
  return replaces;
}

// Nothing from a damaged copy.
std::optional<OnlineSaveData> OnlineDataManage::ReadCopy(const std::string& copy) {
  Split(copy);
  if (!AreEntriesSound()) {  // one bad entry would leave a mix of two profiles
    Error("OnlineDataManage", "the cloud save is damaged and was not used");
    _online_data.clear();
  }
  OnlineSaveData cloud;
  const std::string* own = _online_data.Find(kOwnEntry);
  return own && FromJson(*own, cloud) ? std::optional(cloud) : std::nullopt;
}

bool OnlineDataManage::IsNewer(const std::string& copy) {
  const auto cloud = ReadCopy(copy);
  if (!cloud) return false;
  if (cloud->_games != _save_data._games) return cloud->_games > _save_data._games;
  return Replaces(*cloud, true) && !(Lead() > 0);
}

bool OnlineDataManage::LoadOnlineData(const std::string& _str, bool isAskedFor) {
  const auto cloud = ReadCopy(_str);
  const bool replaced = cloud && Replaces(*cloud, isAskedFor);
  if (replaced) {
    const ResetPlayerData had = ResetData::FindPurchases();
    UpdateLocalData();
    ResetData::ProfileCame(had);
    _title_time = 0;
  }
  const std::string& device = Device().uniqueId;
  if (!device.empty() && device != "unknown" && !_save_data._device_list.Contains(device))
    _save_data._device_list.Add(device);
  _save_data._is_online = true;
  SaveData(false);
  return replaced;
}

void OnlineDataManage::SaveOnlineByButton() {
  SdkHolder::SaveToCloud([](int code, const std::string&) {
    CloudPop::ShowResult(code == 1 ? CloudPop::Uploaded : CloudPop::NotUploaded);
  });
}

void OnlineDataManage::LoadOnlineByButton() {
  SdkHolder::LoadFromCloud([](int code, const std::string& text) {
    const bool isBack = code == 1 && IsCopy(text) && _instance->LoadOnlineData(text, true);
    CloudPop::ShowResult(isBack ? CloudPop::Restored : CloudPop::NothingThere);
  });
}

void OnlineDataManage::StartOver() {
  const int games = _instance->_save_data._games + 1;
  const float paid = Player()._save_data.FBAddtoCart;
  ForgetAll();
  Player()._save_data.FBAddtoCart = paid;  // he gets back what it bought
  Player().SaveData(false);
  _instance->_save_data._games = games;
  _instance->SaveData(false);
  SdkHolder::Upload(true);  // else the slot keeps the old game
}

void OnlineDataManage::EnterAccount(const std::string& account) {
  if (!_save_data.UserID.empty() && _save_data.UserID != account) MakeWayFor(account);
  _save_data.UserID = account;
  SaveData(false);
}

void OnlineDataManage::MakeWayFor(const std::string& account) {
  OtherAccounts others;
  LoadRecord(kAccounts, others);
  const Map<std::string, std::string> left, own = others.left[account];
  const auto exchange = [&](const std::string& name, const std::string& text) {
    left[name] = text;
    return own[name];
  };
  // What is owed to him lies beside the profile.
  const std::string noRecord = EncipherSave("{}").value_or("");
  const std::pair<const char*, std::string> files[] = {{"orders.json", "{}"},
                                                       {"PurchaseOrder.json", noRecord},
                                                       {"AchievementManagerAdjust.json", noRecord}};
  for (const auto& [file, none] : files) {
    const std::string text = exchange(file, ReadSaved(file).value_or(none));
    SaveFile(file, text.empty() ? none : text);
  }
  for (const char* setting : {"owedGifts", "vip"})
    Settings::Set(setting, exchange(setting, Settings::Text(setting)));
  const std::string game = exchange("game", SaveOnlineData());
  others.left.Remove(account);
  others.left[_save_data.UserID] = left;
  SaveRecord(kAccounts, others);
  Player().LoadGPurchaseOrder();
  ForgetAll();
  Split(game);
  UpdateLocalData();
}

void OnlineDataManage::UpdateCurPutchase(float price) {
  _save_data.curDayLastPurchase += price;
  _save_data.curMonthLastPurchase += price;
}

void OnlineSaveData::CountMinorsTime(DateTime now, float seconds) {
  const auto counted = DayOf(ParseDate(daySave).value_or(DateTime{})), today = DayOf(now);
  if (counted != today) {
    daySave = DateText(now);
    curDayLastTime = curDayLastPurchase = 0;
  }
  if (counted.year() != today.year() || counted.month() != today.month()) curMonthLastPurchase = 0;
  curDayLastTime += seconds;
}

// The notices are there at the start and in the menu: no battle is broken off.
bool OnlineDataManage::HasMinorToStop() {
  using Notices = PreventionAddictionSystem;
  constexpr float longest = 5400, breakAfter = 1800, hour = 3600;  // seconds a day
  const auto tell = [this](Notices::Notice notice) {
    Notices::_instance->ShowPreventionAddictionLayer(notice, _save_data.curDayLastTime / hour);
    return true;
  };
  const auto now = LocalNow();
  if (Notices::_instance && (now - Midnight(now) >= 22h || now - Midnight(now) < 8h))
    return tell(Notices::Night);
  _save_data.CountMinorsTime(now, _time_number);
  if (!Notices::_instance) return false;
  if (_save_data.curDayLastTime >= longest) return tell(Notices::TimeIsUp);
  return !bInGame && _save_data.curDayLastTime >= breakAfter && tell(Notices::Break);
}

bool OnlineDataManage::isEnablePurchase(float price) {
  using Notices = PreventionAddictionSystem;
  constexpr float dearest = 50, mostInAMonth = 200;
  if (!IsMinor()) return true;
  _save_data.CountMinorsTime(LocalNow(), 0);  // a new month begins its sum anew
  const bool isTooDear = price > dearest;
  if (!isTooDear && _save_data.curMonthLastPurchase + price <= mostInAMonth) return true;
  if (Notices::_instance)
    Notices::_instance->ShowPreventionAddictionLayer(
        isTooDear ? Notices::TooDear : Notices::MonthIsSpent, 0);
  return false;
}

// Seconds in the menu count in intervals; the start scene counts its first one, battles none.
void OnlineDataManage::Update() {
  _time_number += std::min(Time::delta, Time::unscaledDelta);  // battles may run at double speed
  if (_time_number < _time_cd) return;
  if (IsMinor()) {
    const bool stops = HasMinorToStop();
    SaveData(false);  // in battles too, where the game may end at any time
    if (stops) return void(_time_number = 0);
  }
  const bool starting = World::SceneName() == "Loding", menu = World::SceneName() == "MainUIScene";
  _is_loading_over |= menu;
  if (_is_loading_over && (starting || menu)) {
    _save_data._play_time += static_cast<int64_t>(_time_cd);
    if (starting) _title_time += static_cast<int64_t>(_time_cd);
    SaveData(false);
    _time_cd = Chance::Float(15, 50);
  }
  if (!menu) {
    _is_loading_over = false;
    _time_cd = kFirstInterval;  // whoever has to stop is told soon after his battle
  }
  _time_number = 0;
}
