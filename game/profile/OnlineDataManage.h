// The whole profile as one text for the cloud: twenty managers in a fixed order, each as
// "Name&json*". A profile of another device, or one with more play time, may replace this one.
#pragma once
#include <compare>
#include <optional>
#include <string>
#include <vector>

#include "engine/platform/WallClock.h"
#include "game/foundation/saves/SavingManager.h"

struct OnlineSaveData {
  std::string _device_id;
  List<std::string> _device_list;  // that loaded this profile
  int64_t _play_time = 0;          // seconds in the menu
  int64_t _buy_diamond = 0;
  bool _is_online = false;
  std::string UserID;  // account of the Chinese edition
  // For the limits of minors: the day that the sums belong to; seconds played, prices paid
  std::string daySave;
  float curDayLastTime = 0, curDayLastPurchase = 0, curMonthLastPurchase = 0;
  int _games = 0;  // that were given up to start over
  FIELDS(_device_id, _device_list, _play_time, _buy_diamond, _is_online, UserID, daySave,
         curDayLastTime, curDayLastPurchase, curMonthLastPurchase, _games)

  void CountMinorsTime(DateTime now, float seconds);  // a new day or month begins its sums anew
};

class OnlineDataManage : public SavingManager<OnlineSaveData> {
 public:
  static inline Ref<OnlineDataManage> _instance;

  OnlineDataManage();
  void Created() override;
  void Started() override;
  void Update() override;  // counts play time
  void LoadingData(const std::string& _str) override;
  using SavingManager::LoadingData;

  std::string SaveOnlineData();  // the bundle
  // True: it replaced this profile. By itself a copy never takes the place of a game that has come
  // further, or that was begun anew since.
  bool LoadOnlineData(const std::string& _str, bool isAskedFor = false);
  bool IsNewer(const std::string& copy);  // an upload must not overwrite it
  static bool IsCopy(const std::string& answer) {
    return !answer.empty() && answer != "No Save Files";
  }
  void UpdateOnlieData();     // the entries, from the managers' files
  void UpdateLocalData();     // the managers, from the entries
  void SaveOnlineByButton();  // the player asks; CloudPop shows what came of it
  void LoadOnlineByButton();
  static void StartOver();  // every manager forgets
  // Accounts of the Chinese edition take turns on a device. Each finds his game as he left it here,
  // and what he has paid for and not taken yet.
  void EnterAccount(const std::string& account);
  void UpdateCurPutchase(float price);
  bool isEnablePurchase(float price);                          // in yuan; minors are told why not
  static void LogoutResult(int code, const std::string& msg);  // 1: the account is gone
  bool bInGame = false;  // a minor has read that he should take a break

 protected:
  void StartAnew() override;

 private:
  void Split(const std::string& bundle);
  bool AreEntriesSound() const;
  bool HasMinorToStop();
  std::optional<OnlineSaveData> ReadCopy(const std::string& copy);
  bool Replaces(const OnlineSaveData& cloud, bool isAskedFor);
  std::partial_ordering Lead() const;
  void MakeWayFor(const std::string& account);

  Map<std::string, std::string> _online_data;  // of the last bundle built or read, by manager
  static constexpr float kFirstInterval = 5;
  float _time_cd = kFirstInterval, _time_number = 0;  // seconds of the running interval
  bool _is_loading_over = false;
  int64_t _title_time = 0;  // of the play time: this run's title, before anything was played
};
