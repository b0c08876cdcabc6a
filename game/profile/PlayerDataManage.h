// The player: money, level, progress, tutorial, settings. The hub of the game; half of it reads
// `_save_data` directly. Almost every change is on disk when the call returns.
//   PlayerDataManage.cpp            life cycle, loading and saving, flags
//   PlayerDataManage_NewDay.cpp     daily reset
//   PlayerDataManage_Money.cpp      currencies, experience, level gifts, battle speed
//   PlayerDataManage_Stages.cpp     passed stages and the tiles they open
//   PlayerDataManage_Offers.cpp     server offers and what triggers them
//   PlayerDataManage_Purchases.cpp  purchases on their way, what was spent
#pragma once
#include <array>

#include "engine/object/Event.h"
#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/PlayType.h"
#include "game/foundation/tables/RewardData.h"
#include "game/foundation/tables/RoleType.h"
#include "game/profile/PlayerSaveData.h"
#include "game/services/KestromRecords.h"

// The kind of a limited offer's panel.
enum class LimitGiftPackType {
  coinlimit_type,
  dailylimit_type,
  rolelimit_type,
  condition_type,
  publicoff_type
};

struct PurchaseOrder {  // purchases on their way in the Chinese edition, a file of their own
  List<LimitedGiftPackData_Back> _now_buy_gift_data;
  FIELDS(_now_buy_gift_data)
};

class PlayerDataManage : public ProfileManager {
 public:
  static inline Ref<PlayerDataManage> _instance;

  PlayerSaveData _save_data;
  // The record as last loaded or saved. Its lists are the live ones, not copies.
  PlayerSaveData _save_data_Obscured;
  // Spent on digs that have not shown their finds yet. The saved record still has them: if the game
  // ends now, the player digs again.
  int shovelsInTheGround = 0;

  // The battle that is chosen or fought
  DataStruct::PlayType _play_mode = DataStruct::PlayType::NORMAL;  // chosen: see Mode.h
  int _play_stage_id = 0;
  int _stage_difficulty = 0;  // 0 easy to 3: the last rating of GetMapStar
  int _survive_chapter = 1;
  int _is_past_boss = 0;    // a boss stage that was just won for the first time
  int now_chapter_ID = -1;  // that the map shows

  std::string AppID;  // account of the Chinese edition
  bool isSpecialHoliday = false;
  bool isResetCavernADChance = false;  // a new day: the epic challenge offers its video again

  void Started() override;
  void LoadingData();
  const char* File() const override;
  bool IsRecord(const std::string& _str) const override;
  void LoadingData(const std::string& _str) override;
  void SaveData(bool bReset) override;
  void InitPlayer();
  bool IsShowOldPlayer() const { return _save_data._is_show_old_player; }
  void SetisSpecialHoliday(bool on) { isSpecialHoliday = on; }
  bool GetisSpecialHoliday() const { return isSpecialHoliday; }
  Routine UpdateTimeOnline();

  // A new day: at the start, for the profile that comes with a login, and in a game that stays open
  // (NewDay.h)
  void BeginDay();
  bool IsNewDay() const;
  bool InitSignDay();
  void UpdatePlayer();

  // Money: a negative amount spends, never below 0
  Event<> moneyChanged;  // the counters that are on the screen show it
  void ChangeGold(int64_t amount, bool changeUI, bool _is_save);
  void ChangeDiamond(int64_t amount, bool changeUI, bool _is_save);
  void ChangeShovel(int64_t amount, bool is_needGuide, bool _is_save);
  void ChangeMilitaryExploits(int64_t amount, bool _is_save);
  void ChangeTacticalGuide(int64_t amount, bool _is_save);
  int64_t GetGoldNumber() const { return _save_data._gold; }
  int64_t GetDiamondNumber() const { return _save_data._diamond; }
  int64_t GetShovelNumber() const { return _save_data._shovel; }
  int64_t GetMilitaryExploitsNumber() const { return _save_data._military_exploits; }
  int64_t GetTacticalGuideNumber() const { return _save_data._tacticalGuide; }
  bool IsVIP() const;
  void SaveToCloud_invoke();

  // Experience and the gifts along the level bar
  void ChangeUserExp(int64_t amount, bool _is_vip);
  int64_t ExpFrom(int64_t gain) const;  // with the share of a VIP; none at the highest level
  void RewardUserData(int level, int _pro);
  std::vector<DataStruct::RewardData> GetOpenVIPReward() const;  // what buying VIP would add now
  void UpUnlockLevel();  // ten more levels whose gifts need no video
  void UpUnlockLevelAll();

  float GetGlobleTimeScale();
  void SetGlobleTimeScale(float scale) { _save_data.GlobleTimeScale = scale; }
  void LoopGlobaleTimeScale();  // 1, 1.5, 1; with VIP up to 3

  // Settings and tutorial. Every setter saves.
  void UseLanguage() const;  // the player's, else the machine's
  void SetMusic(bool is_open) { Store(_save_data._music, is_open); }
  void SetSoundEffect(bool is_open) { Store(_save_data._sound_effect, is_open); }
  void SetEffect(bool is_open) { Store(_save_data._effect, is_open); }
#define PROFILE_FLAG(Name, field)                \
  auto Name() const { return _save_data.field; } \
  void Set##Name(const decltype(PlayerSaveData::field)& value) { Store(_save_data.field, value); }
  PROFILE_FLAG(SysTemLanguageChange, systemLanguage)
  PROFILE_FLAG(NavalGuideStep, _guideStep)
  PROFILE_FLAG(NavalGuideShovel, _guideShovel)
  PROFILE_FLAG(NavalGuideChallenge, _guideChanlenge)
  PROFILE_FLAG(FirstClickBoss, _firstClickBoss)
  PROFILE_FLAG(FirstVectoryBoss, _firstVectoryBoss)
  PROFILE_FLAG(FirstClickEndless, _firstClickEndless)
  PROFILE_FLAG(DownDifficult, _downDifficult)
  PROFILE_FLAG(UnlockOneRole, _unlockOneRole)
  PROFILE_FLAG(FreeGetLevelReward, _freeGetLevelReward)
  PROFILE_FLAG(BuyFreeGetLevelReward, _buyFreeGetLevelReward)
  PROFILE_FLAG(ChapterGuide, _chapterGuide)
  PROFILE_FLAG(RoleSelectionGuide, _roleSelectionGuide)
  PROFILE_FLAG(IsClickTwoFight, _isClickTwoFight)
  PROFILE_FLAG(Comment, _is_comment)
  PROFILE_FLAG(IsLandFaceBook, _is_land_facebook)
  PROFILE_FLAG(NoSeeEq, _no_see_eq)
  PROFILE_FLAG(giftCode, _giftCode)
#undef PROFILE_FLAG
  std::string FbUserData() const;
  void SetFbUserData(const std::string& text);
  void ChangeNoSeeEqList(int id, bool add);
  void AddSelectRoleByType(DataStruct::RoleType type);  // the next save keeps it
  void DeleteSelectRoleByType(DataStruct::RoleType type);
  void AddTaskUpdateNumber();

  // Passed stages, and the tiles of the map that they open
  List<StagePoint> _complete_stage_list, _unlock_stage_list;
  List<StagePoint> _old_unlock_list;  // shown already
  List<StagePoint> _add_new_list;     // still to be shown
  void AddPastStage(int _stage_id);
  void ClearNewPoint();
  void UpdateStagePoint(int _chapter_id);
  static std::array<StagePoint, 6> NeighboursOf(StagePoint tile);
  static const List<StagePoint>& NoRepetitionADD(List<StagePoint>& list, StagePoint point);
  const List<StagePoint>& GetLockPoint() const { return _unlock_stage_list; }
  const List<StagePoint>& GetCompletePoint() const { return _complete_stage_list; }
  List<StagePoint> GetNewPoint() const;
  int GetMapStar(int _stage_id);
  void SetStagePointMode(StagePoint point, StageMode mode);
  void ChangeStagePointMode(StagePoint point, StageMode mode);
  const StageMode* GetStagePointMode(StagePoint point) const;

  // Limited offers of the server. Their code begins with a for coins, b daily purchases, c heroes,
  // d conditions; _Discount has those without a code.
  AnoncementRps anoncementRps;
  KestromActivitiesRes activitiesRes, activitiesRes_CoinTimeLimit, activitiesRes_DayPurchase,
      activitiesRes_HeroDiscount, activitiesRes_Condition, activitiesRes_Discount;
  void SetanoncementRps(AnoncementRps reply) { anoncementRps = std::move(reply); }
  KestromActivitiesRes formerOffers;  // of this run: who still looks at one may buy it
  void SetactivitiesRes(const KestromActivitiesRes& reply);
  void RefreshActivitiesID();
  int64_t offersLast = INT64_MAX;  // Unix seconds: then the server is asked for new ones
  // Seconds until it is asked again, if it has not answered or its clock is behind.
  static constexpr int kAskAgain = 600;
  void TriggerActivityWindows(int triggerType, int roleOrEquipmentID);
  void PurchaseDayPurchaseActivityOK(const std::string& activityID);
  void PurchaseNotDayPurchaseActivityOK(const std::string& activityID);
  void SetAnoncementIDs(const std::string& id) { AddOnce(_save_data._AnoncementIDs, id); }
  bool CheckHasAnoncementID(const std::string& id) const {
    return _save_data._AnoncementIDs.Contains(id);
  }
  void SetActivitiesIDs(const std::string& id) { AddOnce(_save_data._ActivitiesIDs, id); }
  bool CheckHasActivitiesID(const std::string& id) const {
    return _save_data._ActivitiesIDs.Contains(id);
  }

  // Purchases on their way
  PurchaseOrder GPurchaseOrder;
  void LoadGPurchaseOrder();
  void SaveGPurchaseOrder();
  void Set_now_buy_gift_data(const LimitedGiftPackData_Back& one);
  std::optional<LimitedGiftPackData_Back> Get_now_buy_gift_data(const std::string& orderID,
                                                                const std::string& priceID) const;
  void Remove_now_buy_gift_data(const std::string& gOrderID, const std::string& onceID);
  void Clear_now_buy_gift_data();
  bool IsGet_buy_gift_data() const;  // several wait in the Chinese edition
  void SetPurchaseIAPIDList(const std::string& id) { AddOnce(_save_data._PurchaseIAPIDList, id); }
  bool CheckHasPurchaseIAPIDList(const std::string& id) const {
    return _save_data._PurchaseIAPIDList.Contains(id);
  }
  void UpdateFBAny(float price);  // after each paid purchase
  void SetDoubleBackReward();
  float GetDoubleBackReward() const { return _save_data.DoubleBackReward; }
  void ReceiveDVGiftPack() { Store(_save_data.isReceiveDVGiftPack, true); }
  bool ISReceiveDVGiftPack() const { return _save_data.isReceiveDVGiftPack; }

 private:
  template <class T>
  void Store(T& field, const T& value) {
    field = value;
    SaveData(false);
  }
  void AddOnce(List<std::string>& list, const std::string& id) {
    if (list.Contains(id)) return;
    list.Add(id);
    SaveData(false);
  }
  static PlayerSaveData FreshRecord();
  void KeepLanguage();
  void UseSoundSwitches() const;
  void Take(const PlayerSaveData& record);
  void Repair();
  void Add(int64_t& field, int64_t amount, bool save);

  // The daily reset has still to run. Until then the saved record has the day before.
  bool isDayBeginning = false;
  bool haveOffersCome = false;
  double lastTotalSeconds = 0, standTotalSeconds = 60;  // the window of the automatic cloud upload
  Unknown<PlayerSaveData> unknown_;
};

// Exists from the first scene on. Code that may run earlier checks `_instance`.
inline PlayerDataManage& Player() { return *PlayerDataManage::_instance; }
inline const List<int>& PassedStages() { return Player()._save_data._past_stage_list; }
