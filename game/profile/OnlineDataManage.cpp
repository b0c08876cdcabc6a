#include "game/profile/OnlineDataManage.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/platform/WallClock.h"
#include "engine/time/Chance.h"
#include "game/battle/CavernStageDataManage.h"
#include "game/battle/DefenseStageDataManage.h"
#include "game/battle/SurviveStageDataManage.h"
#include "game/foundation/facade/SdkHolder.h"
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

namespace {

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
          {"OnlineDataManage", OnlineDataManage::_instance},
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
  SdkHolder::SetLogoutCallback([](int code, const std::string&) {
    if (code == 1) SdkHolder::RestartApp();
  });
}

void OnlineDataManage::StartAnew() {
  _save_data = {};
  _save_data._device_id = Device().uniqueId;
  _save_data._device_list.Add(Device().uniqueId);
  _save_data.daySave = DateText(LocalNow());
  if (PlayerDataManage::_instance) _save_data.UserID = PlayerDataManage::_instance->AppID;
  _is_loading_over = true;
}

void OnlineDataManage::LoadingData(const std::string& _str) {  // LoadOnlineData writes it
  if (FromJson(_str, _save_data)) Info("OnlineDataManage", "LoadOnlineData");
}

std::string OnlineDataManage::SaveOnlineData() {
  SaveData(false);
  std::string bundle;
  for (const Entry& entry : Managers()) {
    const std::string text = entry.manager ? entry.manager->GetData() : "";
    if (!text.empty()) bundle += entry.name + ("&" + Escaped(text)) + "*";
  }
  return bundle;
}

OnlineDataManage::Entries OnlineDataManage::Split(const std::string& bundle) {
  Entries entries;
  for (size_t at = 0; at < bundle.size();) {
    const size_t end = std::min(bundle.find('*', at), bundle.size());
    const std::string piece = bundle.substr(at, end - at);
    at = end + 1;
    const size_t mark = piece.find('&');
    if (mark == piece.npos || piece.find('&', mark + 1) != piece.npos) continue;
    const std::string name = piece.substr(0, mark);
    std::erase_if(entries,
                  [&](const auto& known) { return known.first == name; });  // the later one counts
    entries.emplace_back(name, piece.substr(mark + 1));
  }
  return entries;
}

bool OnlineDataManage::Replaces(const OnlineSaveData& cloud) {
  const bool sameDevice = cloud._device_id.empty() || cloud._device_id == _save_data._device_id;
  bool replaces =
      !sameDevice || (PlayerDataManage::_instance && _save_data._play_time < cloud._play_time);
  if (SdkHolder::IsChiese()) {
    if (_save_data.UserID.empty()) _save_data.UserID = PlayerDataManage::_instance->AppID;
    replaces |= !cloud.UserID.empty() && cloud.UserID != _save_data.UserID;
  }
  return replaces;
}

bool OnlineDataManage::LoadOnlineData(const std::string& _str) {
  const Entries entries = Split(_str);
  const auto textOf = [&](const std::string& name) -> const std::string* {
    const auto found = std::find_if(entries.begin(), entries.end(),
                                    [&](const auto& entry) { return entry.first == name; });
    return found == entries.end() ? nullptr : &found->second;
  };
  // One bad entry would leave a mix of two profiles: then nothing changes at all.
  const std::vector<Entry> managers = Managers();
  const bool sound = std::all_of(managers.begin(), managers.end(), [&](const Entry& entry) {
    const std::string* text = textOf(entry.name);
    return !text || !entry.manager || entry.manager->IsRecord(*text);
  });
  if (!sound) Error("OnlineDataManage", "the cloud save is damaged and was not used");
  OnlineSaveData cloud;
  bool replaced = false;
  if (const std::string* own = textOf("OnlineDataManage");
      sound && own && FromJson(*own, cloud) && Replaces(cloud)) {
    replaced = true;
    ResetData::Forget();  // the profile that comes has what was paid for
    for (const Entry& entry : managers)
      if (const std::string* text = textOf(entry.name); text && entry.manager)
        entry.manager->LoadingData(*text);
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
    const bool found = code == 1 && !text.empty() && text != "No Save Files";
    if (found) _instance->LoadOnlineData(text);
    CloudPop::ShowResult(found ? CloudPop::Restored : CloudPop::NothingThere);
  });
}

void OnlineDataManage::StartOver() {
  for (const Entry& entry : Managers())
    if (entry.manager) entry.manager->SaveData(true);
  if (SdkHolder::IsChiese())
    SdkHolder::SaveToCloud([](int, const std::string&) {});  // else the slot keeps the old game
}

void OnlineDataManage::UpdateCurPutchase(float price) {
  _save_data.curDayLastPurchase += price;
  _save_data.curMonthLastPurchase += price;
}

// Seconds in the menu count in intervals; the start scene counts its first one, battles none.
void OnlineDataManage::Update() {
  _time_number += Time::delta;
  if (_time_number < _time_cd) return;
  const bool starting = World::SceneName() == "Loding", menu = World::SceneName() == "MainUIScene";
  _is_loading_over |= menu;
  if (_is_loading_over && (starting || menu)) {
    _save_data._play_time += static_cast<int64_t>(_time_cd);
    SaveData(false);
    _time_cd = Chance::Float(15, 50);
  }
  if (!menu) _is_loading_over = false;
  _time_number = 0;
}
