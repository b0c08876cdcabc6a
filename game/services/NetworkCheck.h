// Outlives the start scene: asks the publisher's server for the time, and brings the copy of the
// game from the cloud, ten seconds after the title. Both try again. Not in the Chinese edition,
// whose login does it.
#pragma once
#include <string>

#include "engine/object/Component.h"
#include "engine/platform/WallClock.h"

class NetworkCheck : public Component {
 public:
  static inline Ref<NetworkCheck> _instance;
  // A cloud load succeeded in this run. Before that no upload may replace the copy: it could be the
  // newer one.
  static inline bool bsyncDataWithCloud = false;

  void Created() override;
  void Started() override;

  static int ServerTime();  // seconds since 1970; until the server answers, this machine's
  static void SetServerTime(int seconds);
  static DateTime ServerDateTime();
  static bool PingNetAddress();
  void Sync_New_Haiwai();
  void GetServerTime_New();
  void GetServerTime();  // from a public page instead, which says the seconds since 1970

  void LoadDataFormCloud_Time();  // the title has gone
  void LoadDataFormCloud();
  void LookAgain();  // he may have played on another device while this window lay open

 private:
  void TakeTime(int code, const std::string& text);
  static void Believe(int told);
  void TakeCopy(int code, const std::string& text);

  static inline int _serverTime = 0;  // at the start of the program
  int times = 0;                      // the cloud was asked
};
