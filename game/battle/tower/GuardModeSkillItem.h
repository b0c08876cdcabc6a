// One machine: how often it can still be called, and how long it waits.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadAirdropData.h"

class Button;
class Image;
class Text;

class GuardModeSkillItem : public Component {
 public:
  enum State { Ready = 0, Cooling = 2 };

  // set in the template
  Ref<SceneObject> anim_root;
  Ref<Button> skill_button;
  Ref<SceneObject> skill_mask_ash, skill_mask_bright;  // dark and bright face
  Ref<Image> skill_icon_ash, skill_icon_bright, outframe_icon, progress_icon;
  Ref<SceneObject> Effect;  // the glow of what is ready
  Ref<SceneObject> UPLevel_Effect_Att, UPLevel_Effect_AttRange, UPLevel_Effect_Timer;
  Ref<Text> times_text;
  FIELDS(anim_root, skill_button, skill_mask_ash, skill_mask_bright, skill_icon_ash,
         skill_icon_bright, outframe_icon, progress_icon, Effect, UPLevel_Effect_Att,
         UPLevel_Effect_AttRange, UPLevel_Effect_Timer, times_text)

  DataStruct::AirdropType ID{};
  float skill_CD = 0, temp_skill_CD = 0;  // seconds to wait, and left of them
  State skill_state = Ready;
  int use_times = 0;  // left

  void Created() override;
  void PhysicsStep() override;  // the wait follows game time

  void SetData(DataStruct::AirdropType m_id, float m_cd);
  void UpUseTimes();
  void IntoCD();
  void PlayUpLevelEffect(int type);
  void OnClick();

 private:
  void UpSkillUI(State state);
  void UpdataCDProgress();
  Routine TurnAnimtion(State turn_state);

  float _temp_timer = 0;  // to the next step of the wait
};
