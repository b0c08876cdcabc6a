// What the profile remembers. Names and order are the saved file's: players' progress depends on
// them.
#pragma once
#include <optional>
#include <string>

#include "engine/object/Describe.h"
#include "game/foundation/tables/RoleType.h"
#include "game/foundation/tables/StagePoint.h"
#include "game/rewards/Reward.h"

struct StageMode {
  int _type = 0, _type_index = 0;
  bool _is_up_public = false;
  int _up_mode = 0;
  bool _is_down_public = false;
  int _down_mode = 0;
  FIELDS(_type, _type_index, _is_up_public, _up_mode, _is_down_public, _down_mode)
};

struct StagePointData {
  StageMode _mode;
  StagePoint _point;
  FIELDS(_mode, _point)
};

// One thing in an offer's box. Reward type: what AllResouresIcon counts.
struct UIRewardStruct {
  int _reward_type = 0;
  std::optional<std::string> _reward_id;
  int _reward_number = 0;
  std::optional<std::string> _reward_des;
  FIELDS(_reward_type, _reward_id, _reward_number, _reward_des)
};

// An offer that is being paid for; kept until its goods have arrived.
struct LimitedGiftPackData_Back {
  std::optional<std::string> _orderID;
  std::optional<std::string> _onceID;  // the offer's own id
  int64_t _surplus_timer = 0;
  float _init_price = 0, _now_price = 0;
  std::optional<std::string> _priceID;  // the store's product
  List<UIRewardStruct> _reward_list;
  FIELDS(_orderID, _onceID, _surplus_timer, _init_price, _now_price, _priceID, _reward_list)
};

// A server offer that has come up for this player.
struct activitiesRes_detail {
  std::string activitiesResID;
  int64_t starttime = 0, endtime = 0;  // Unix seconds
  int purchaseTimes = 0, purchaseTimesMax = 0;
  int day = 0;            // of the month on which it came up
  bool isUnseen = false;  // its popup waits for its turn
  FIELDS(activitiesResID, starttime, endtime, purchaseTimes, purchaseTimesMax, day, isUnseen)
};

struct PlayerSaveData {
  int _user_level = 1;
  int64_t _user_exp = 0;    // within the level
  int _reward_level = 1;    // whose gifts are being taken
  List<int> _reward_pro;    // which of them are taken, by their percent
  int _unlock_level = 300;  // up to here gifts need no video
  int _task_level = 1;
  int64_t _gold = 0, _diamond = 0, _shovel = 0;
  int64_t _military_exploits = 0;  // medals
  int64_t _tacticalGuide = 0;      // books for rank-ups
  List<int> _past_stage_list;      // in the order of first passing
  int IsHard = 0;                  // the map shows its hard chapters
  List<StagePointData> _stage_mode_list;
  int _sign_day = 0;  // day number of the last daily reset
  bool _music = true, _sound_effect = true, _effect = true;
  int _eq_chest_open_number = 0;
  int _task_update_number = 0;
  int systemLanguage = 0;
  int _guideStep = 0;
  bool _guideShovel = false, _guideChanlenge = false;
  bool _firstClickBoss = false, _firstVectoryBoss = false, _firstClickEndless = false;
  bool _downDifficult = false, _unlockOneRole = false;
  bool _freeGetLevelReward = false, _buyFreeGetLevelReward = false;
  int _chapterGuide = 0, _roleSelectionGuide = 0;
  bool _isClickTwoFight = false, _is_comment = false, _is_land_facebook = false;
  std::optional<std::string> fb_data;  // enciphered
  List<int> _no_see_eq;                // equipment that nobody has looked at yet
  // counted each day, for analytics
  int Day_Reward = 0, Complete_Task = 0, Used_Shovl = 0, Used_Ten_Shovl = 0, Level_Reward = 0;
  int Play_Survive = 0, Play_Cavern = 0, Play_DEFENSE = 0, Touch_loading_level = 0;
  int Get_Eq_Chest_number = 0, Open_Eq_Chest_number = 0;  // for ever
  int Login_number = 0;                                   // days that began
  List<DataStruct::RoleType> _select_role_list;           // the remembered squad
  bool _is_receive_old_player = false, _is_show_old_player = false;
  List<std::string> _giftCode, _AnoncementIDs, _ActivitiesIDs, _PurchaseIAPIDList;
  List<LimitedGiftPackData_Back> _now_buy_gift_data;
  // what was spent, and how many steps of it were reported
  float FBAddPaymentInfo = 0;
  int FBAddtoCart_num = 0;
  float FBAddtoCart = 0;
  int FBAddtoWishList_num = 0;
  float FBAddtoWishList = 0;
  int FBSearch_num = 0;
  float FBSearch = 0;
  int FBContentView_num = 0;
  float FBContentView = 0;
  int FBInitiatedCheckout_num = 0;
  float FBInitiatedCheckout = 0;
  int FBTutorialCompletion_num = 0;
  float FBTutorialCompletion = 0;
  float GlobleTimeScale = 1;  // battle speed
  float DoubleBackReward = 0;
  bool isReceiveDVGiftPack = false;
  List<activitiesRes_detail> _activitiesRes_CoinTimeLimit_ID, _activitiesRes_DayPurchase_ID,
      _activitiesRes_HeroDiscount_ID, _activitiesRes_Condition_ID;
  List<int> _begun_days;  // day numbers of the last daily resets: a changed clock brings no second
  List<Reward> _tasks_paid;  // what tasks brought him at midnight; told in the next menu

  // What somebody has chosen on this device stays when another game of his comes.
  void KeepSettings(const PlayerSaveData& before) {
    systemLanguage = before.systemLanguage;
    _music = before._music;
    _sound_effect = before._sound_effect;
    _effect = before._effect;
  }

  FIELDS(_user_level, _user_exp, _reward_level, _reward_pro, _unlock_level, _task_level, _gold,
         _diamond, _shovel, _military_exploits, _tacticalGuide, _past_stage_list, IsHard,
         _stage_mode_list, _sign_day, _music, _sound_effect, _effect, _eq_chest_open_number,
         _task_update_number, systemLanguage, _guideStep, _guideShovel, _guideChanlenge,
         _firstClickBoss, _firstVectoryBoss, _firstClickEndless, _downDifficult, _unlockOneRole,
         _freeGetLevelReward, _buyFreeGetLevelReward, _chapterGuide, _roleSelectionGuide,
         _isClickTwoFight, _is_comment, _is_land_facebook, fb_data, _no_see_eq, Day_Reward,
         Complete_Task, Used_Shovl, Used_Ten_Shovl, Level_Reward, Play_Survive, Play_Cavern,
         Play_DEFENSE, Touch_loading_level, Get_Eq_Chest_number, Open_Eq_Chest_number, Login_number,
         _select_role_list, _is_receive_old_player, _is_show_old_player, _giftCode, _AnoncementIDs,
         _ActivitiesIDs, _PurchaseIAPIDList, _now_buy_gift_data, FBAddPaymentInfo, FBAddtoCart_num,
         FBAddtoCart, FBAddtoWishList_num, FBAddtoWishList, FBSearch_num, FBSearch,
         FBContentView_num, FBContentView, FBInitiatedCheckout_num, FBInitiatedCheckout,
         FBTutorialCompletion_num, FBTutorialCompletion, GlobleTimeScale, DoubleBackReward,
         isReceiveDVGiftPack, _activitiesRes_CoinTimeLimit_ID, _activitiesRes_DayPurchase_ID,
         _activitiesRes_HeroDiscount_ID, _activitiesRes_Condition_ID, _begun_days, _tasks_paid)
};
