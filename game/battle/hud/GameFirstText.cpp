/*
 * Hands the battle's labels a key behind an "@" instead of finished words. Started runs InitText
 * once, and UpdataRewardButtonTip can change the reward buttons' wording later without touching
 * the other labels.
 */
#include "game/battle/hud/GameFirstText.h"

#include <string>
#include <utility>

#include "engine/ui/Text.h"

REGISTER(GameFirstText, Component)

namespace {
// A label the template left out is skipped, so optional ones need no check by the caller. The key
// "Exit" is set as "@Exit".
void Write(const Ref<Text>& label, const char* key) {
  if (label) label->SetText(std::string("@") + key);
}
}  // namespace

void GameFirstText::InitText() {
  const std::pair<Ref<Text>, const char*> labels[] = {
      {kill_tip_text, "RemainZombies"},   {stages_tip_text, "SurvivalStages"},
      {bosscoming_text, "BossComing"},    {paused_tip_text, "PAUSED"},
      {mission_tip_text, "Missions"},     {task_tip_text, "Missions"},
      {mainmenu_button_text, "MainMenu"}, {continuegame_button_text, "ContinueGame"},
      {gameover_button_text, "GameOver"}, {reward_tip_text, "Reward"},
      {receive_button_text, "Receive"},   {exit_button_text, "Exit"},
      {replay_button_text, "Replay"},     {noreward_tip_tect, "None"},
      {progress_tip_text, "PROGRESS"},    {SURVIVALSTAGES_tip_text, "SURVIVALSTAGES"}};
  for (const auto& [label, key] : labels) Write(label, key);
  UpdataRewardButtonTip(1);
}

void GameFirstText::UpdataRewardButtonTip(int type) {
  const bool doubles = type == 1;
  // The normal and the gray button get the same words, so either can be shown without another
  // call.
  for (const auto& label : {betterreward_button_text, betterreward_graybutton_text})
    Write(label, doubles ? "BetterReward" : "RecoverLostItems");
  for (const auto& label : {betterreward_down_button_text, betterreward_down_graybutton_text})
    Write(label, doubles ? "BetterRewardTip" : "RecoverLostItemsTip");
}
