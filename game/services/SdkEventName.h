// The names under which the game reports what players do. They are sent as texts; one that ends in
// an underscore waits for a number: EventText(SdkEventName::Level_Achieve_) + "5".
#pragma once
#include <string>

// clang-format off
#define SDK_EVENT_NAMES(X) \
  X(Login) X(FbLogin) X(FbLoginSuc) X(AdClick) X(AdShowFb) X(AdShowAb) X(AdShowSucFb) \
  X(AdShowSucAb) X(PaySuccess) X(PayFailed) X(Video_Look_) X(Video_Click_) X(First_TopUp) \
  X(TopUp_Location_) X(Task_Update) X(Reward_Day) X(Task_Complete) X(Used_Shovel) \
  X(Used_Ten_Shovel) X(Reward_Level) X(Stage_Star_0_Victory) X(Stage_Star_0_Fail) \
  X(Stage_Star_1_Victory) X(Stage_Star_1_Fail) X(Stage_Star_2_Victory) X(Stage_Star_2_Fail) \
  X(Stage_Star_3_Victory) X(Stage_Star_3_Fail) X(Play_Survive) X(Play_Cavern) X(Play_DEFENSE) \
  X(Buy_Diamond_Touch) X(Buy_Diamond_100_Touch) X(Buy_Diamond_300_Touch) X(Buy_Diamond_700_Touch) \
  X(Buy_Diamond_2000_Touch) X(Buy_Diamond_4500_Touch) X(Buy_Diamond_10000_Touch) \
  X(Buy_NoAD_Touch) X(Buy_NoAD_1) X(Buy_NoAD_2) X(Buy_Diamond_Complete) \
  X(Buy_Diamond_100_Complete) X(Buy_Diamond_300_Complete) X(Buy_Diamond_700_Complete) \
  X(Buy_Diamond_2000_Complete) X(Buy_Diamond_4500_Complete) X(Buy_Diamond_10000_Complete) \
  X(Buy_NoAD_Complete) X(Buy_NoAD_1_Complete) X(Buy_NoAD_2_Complete) X(User_Level) X(Pass_Stage) \
  X(Touch_Loading_Level) X(Guide_No_Anderson) X(Get_Eq_Chest) X(Open_Eq_Chest) X(DeviceLevel) \
  X(ExitLevel) X(Level_Achieve_1) X(Level_Achieve_3) X(Level_Achieve_5) X(Level_Achieve_7) \
  X(Level_Achieve_10) X(Level_Achieve_15) X(Level_Achieve_20) X(Level_Achieve_30) \
  X(Level_Achieve_50) X(Login_Next_Day) X(Login_Three_Day) X(Login_Seven_Day) X(Level_Achieve_) \
  X(ExchangeGolde) X(ExchangeShove) X(Ad_Button_Click) X(Ad_Button_Show) X(Ad_InCavern_Finish) \
  X(Ad_GetLevelReward_Finish) X(Ad_GetBoxTripleGold_Finish) X(Ad_GetBoxTripleDimond_Finish) \
  X(Ad_Public_LostReward_Finish) X(Ad_Public_DoubleReward_Finish) \
  X(Ad_Survival_DoubleReward_Finish) X(Ad_Cavern_DoubleReward_Finish) \
  X(Ad_DEFENSE_DoubleReward_Finish) X(NavalGuideSetp) X(ShovolGiftShow) X(RestoreProduct) \
  X(VersionEx) X(PurchaseBack) X(PurchaseActivity) X(NetWorkSuccess_y) X(NetWorkFailed_y) \
  X(NetWorkFaied_nowork_y) X(InLogoUI) X(InLoginUI) X(LoginOK) X(LoginFailed) X(AdShowLv) \
  X(ServerConfigStart) X(NotGetAppsflyerId) X(purchase)
// clang-format on

#define SDK_EVENT_VALUE(name) name,
enum class SdkEventName { SDK_EVENT_NAMES(SDK_EVENT_VALUE) };
#undef SDK_EVENT_VALUE

inline std::string EventText(SdkEventName event) {
#define SDK_EVENT_TEXT(name) #name,
  static constexpr const char* names[] = {SDK_EVENT_NAMES(SDK_EVENT_TEXT)};
#undef SDK_EVENT_TEXT
  return names[static_cast<int>(event)];
}
