// The fixed words of the battle's display and result screen. They follow a change of language.
#pragma once
#include "engine/object/Component.h"

class Text;

class GameFirstText : public Component {
 public:
  static inline Ref<GameFirstText> _insatnce;

  // set in the template
  Ref<Text> kill_tip_text, stages_tip_text, bosscoming_text, paused_tip_text, mission_tip_text,
      mainmenu_button_text, continuegame_button_text, gameover_button_text, task_tip_text,
      reward_tip_text, receive_button_text, betterreward_button_text, betterreward_down_button_text,
      betterreward_graybutton_text, betterreward_down_graybutton_text, replay_button_text,
      exit_button_text, noreward_tip_tect, progress_tip_text, SURVIVALSTAGES_tip_text;
  FIELDS(kill_tip_text, Optional(stages_tip_text), bosscoming_text, paused_tip_text,
         mission_tip_text, mainmenu_button_text, continuegame_button_text, gameover_button_text,
         Optional(task_tip_text), Optional(reward_tip_text), receive_button_text,
         betterreward_button_text, betterreward_down_button_text,
         Optional(betterreward_graybutton_text), Optional(betterreward_down_graybutton_text),
         replay_button_text, exit_button_text, noreward_tip_tect, Optional(progress_tip_text),
         Optional(SURVIVALSTAGES_tip_text))

  void Created() override { _insatnce = this; }
  void Started() override { InitText(); }
  void InitText();
  void UpdataRewardButtonTip(int type);  // 1: double the loot; else: get the lost things back
};
