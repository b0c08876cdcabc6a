// A second saved record of the player, beside PlayerSaveData: VIP and what it would have earned him
// so far, the airdrops of today, monsters already introduced, things that happen only once.
#pragma once
#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/PlayType.h"

struct ConfigSave {
  Map<int, int> _boss_guide_list;  // monsters whose card was shown
  bool _threeStagePassPop = false;
  // Battles since the last airdrop.
  int airdrop_normal_play = 0, airdrop_cavern_play = 0, airdrop_survival_play = 0;
  int airdrop_normal_number = 0, airdrop_normal_max = 2;  // today
  int airdrop_survival_number = 0, airdrop_survival_max = 2;
  int airdrop_cavern_number = 0, airdrop_cavern_max = 1;
  bool airdrop_show = false;  // true: NO airdrop in this battle
  bool hasLevelBookReward = true, hasEpicLevelMedalReward = true, hasAdCompensate = true,
       hasHunterCompensate = true;
  bool airdrop_show_main = false;  // the menu explained airdrops
  int _show_ad_number = 0;
  bool _is_vip = false;
  int64_t _vip_gold = 0, _vip_military_exploits = 0, _vip_exp = 0;  // paid when VIP is bought
  bool _is_open_vip = false;  // the VIP popup opened by itself today
  FIELDS(_boss_guide_list, _threeStagePassPop, airdrop_normal_play, airdrop_cavern_play,
         airdrop_survival_play, airdrop_normal_number, airdrop_normal_max, airdrop_survival_number,
         airdrop_survival_max, airdrop_cavern_number, airdrop_cavern_max, airdrop_show,
         hasLevelBookReward, hasEpicLevelMedalReward, hasAdCompensate, hasHunterCompensate,
         airdrop_show_main, _show_ad_number, _is_vip, _vip_gold, _vip_military_exploits, _vip_exp,
         _is_open_vip)
};

class PlayerConfig : public SavingManager<ConfigSave> {
 public:
  static inline Ref<PlayerConfig> _instance;

  PlayerConfig();
  void Created() override { _instance = this; }
  void Started() override { LoadingData(); }

  // Every setter saves. Two names are alike: AirDropShow keeps airdrops out of a battle,
  // AirdropShow tells that the menu has explained them.
#define CONFIG_FLAG(Name, field)                 \
  bool Name() const { return _save_data.field; } \
  void Set##Name(bool on) {                      \
    _save_data.field = on;                       \
    SaveData(false);                             \
  }
  CONFIG_FLAG(ThreeStagePassPop, _threeStagePassPop)
  CONFIG_FLAG(AirDropShow, airdrop_show)
  CONFIG_FLAG(AirdropShow, airdrop_show_main)
  CONFIG_FLAG(hasLevelBookReward, hasLevelBookReward)
  CONFIG_FLAG(hasEpicLevelMedalReward, hasEpicLevelMedalReward)
  CONFIG_FLAG(hasAdCompensate, hasAdCompensate)
  CONFIG_FLAG(hasHunterCompensate, hasHunterCompensate)
  CONFIG_FLAG(IsOpenVipLayer, _is_open_vip)
#undef CONFIG_FLAG
  void UpdataVipOpen() { SetIsOpenVipLayer(false); }
  const Map<int, int>& BossGuideList() const { return _save_data._boss_guide_list; }
  void AddBossGuideList(int bossId);

  // VIP: what it would have earned. The caller saves.
  bool GetVIPState() const { return _save_data._is_vip; }
  void StatisticsGoldByVIP(int64_t amount);
  void StatisticsMilitaryExploitsByVIP(int64_t amount);
  void StatisticsExpByVIP(int64_t amount);
  int64_t GetGoldByVIP() const { return _save_data._vip_gold; }
  int64_t GetMilitaryExploitsByVIP() const { return _save_data._vip_military_exploits; }
  int64_t GetExpByVIP() const { return _save_data._vip_exp; }
  void ActivationVIP();

  // Airdrops: the more battles of a mode went without one, the likelier it is
  void AddAirDropNumber(DataStruct::PlayType mode);
  int GetAirDropNumber(DataStruct::PlayType mode) const;
  void StartAirDrop(DataStruct::PlayType mode);
  void UpdateAirdropNumberByDay();

 protected:
  void Repair() override;
};
