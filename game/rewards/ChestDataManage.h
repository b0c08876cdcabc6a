// The chests that the player owns and has not opened yet. Every chest of the game is granted here.
#pragma once
#include <chrono>

#include "engine/platform/WallClock.h"
#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadChestData.h"

struct ChestSaveData {
  int64_t once_id = 0;  // the UTC time of its grant in ms
  int _chest_id = 0;
  DataStruct::ChestOpenType _open_type{};
  std::string _chest_end_time, _open_start_time;  // local
  bool _is_calculation_time = false;              // its countdown was started
  FIELDS(once_id, _chest_id, _open_type, _chest_end_time, _open_start_time, _is_calculation_time)

  using Span = std::chrono::milliseconds;
  bool IsOverdue() const;      // ready; an unreadable date counts as now
  Span RemainingTime() const;  // 0 when ready
  void ExpediteAD(double minutes);
  void UpdateChestTime();  // starts the countdown, once
  void CountFromNow();
};

class ChestDataManage : public SavingManager<List<ChestSaveData>> {
 public:
  static inline Ref<ChestDataManage> _instance;
  static constexpr int kGoldForNothing = 1000;  // for a card chest when no hero needs cards
  static constexpr int kGearPrice = 50, kGearRefund = 70;  // gems; when every piece is complete
  static constexpr int kSlots = 4, kVipSlots = 8;          // card chests that count down at a time
  int landDay = 0;                                         // day of the month that has begun

  ChestDataManage();
  void Started() override;

  int64_t AddChestByID(int chest);
  void AddChests(int chest, int64_t count);
  // All that hold gold, or all that hold gems. Returns how much it was.
  int64_t OpenAll(DataStruct::ChestType kind);
  void SaveData(bool bReset) override;  // whoever's turn has come begins to count down
  static int Slots();                   // for this player
  // As the chest tab opens it: with the price and the refund of gear, and counted for tasks and
  // achievements. found: the gold or gems in it. Returns what was drawn.
  std::vector<int> Open(int64_t once_id, int64_t found = 0);
  std::vector<int> ReceiveAwards(int64_t once_id);  // only pays for the time, draws and grants
  int GetReceiveDiamond(int64_t once_id);           // gems to open it now
  ChestSaveData::Span GetChestRemainingTime(int64_t once_id);
  int UpChestID(int64_t once_id);  // becomes the better chest of its row
  bool IsEqChest(int chest) const;
  bool isNextDay() const;
  void DeleChestByOnceID(int64_t once_id);
  ChestSaveData* GetChestByData(int64_t once_id);  // or none
  void UpdateByDay() { landDay = DayOfMonth(LocalNow()); }

 protected:
  void Repair() override;

 private:
  friend class ChestsTogether;
  void BeginCountdowns();
  int together_ = 0;
};

inline ChestDataManage& Chests() { return *ChestDataManage::_instance; }

// Chests that come or go while one lives are written down once: a list of hundreds takes its time.
class ChestsTogether {
 public:
  ChestsTogether() { Chests().together_++; }
  ~ChestsTogether() {
    if (--Chests().together_ == 0) Chests().SaveData(false);
  }
  ChestsTogether(const ChestsTogether&) = delete;
};
