// A place on a hero's page for a piece of his gear, and the bubble above it that tells what the
// piece does at each level. Nothing is bought here: pieces and their levels come as rewards.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/foundation/ui/UIBase.h"
#include "game/profile/RolesDataManage.h"

class Sprite;
class Text;

class RoleEquip : public UIBase {
 public:
  static constexpr int EQ_Amount = 20;  // levels of a piece

  // set in the scene file
  Ref<Image> equip_Image;
  Ref<Text> equip_level_text;
  Ref<SceneObject> red_point;
  Ref<SceneObject> equipDetails_Plane;                      // the bubble
  Ref<SceneObject> Skill_Equip_Plane, UnSkill_Equip_Plane;  // its two faces
  Ref<SceneObject> equip_closebutton;                       // all around it
  const Sprite *hp_sprite = nullptr, *hit_sprite = nullptr, *addhp_sprite = nullptr;
  FIELDS(equip_Image, equip_level_text, red_point, equipDetails_Plane, Skill_Equip_Plane,
         UnSkill_Equip_Plane, equip_closebutton, hp_sprite, hit_sprite, addhp_sprite)
  OPERATIONS(TouchEqEnter, TouchEqExit)

  int equip_ID = 0, equip_Level = 0;  // level 0: not owned
  bool is_skill_equip = false, is_Unlock = false;
  bool is_new_eq = false;  // nobody has looked at it yet
  Ref<SceneObject> Temp_Now_Plane;

  void Created() override;
  void SetData(bool owned, int piece);
  void TouchEqEnter(int place);  // 1 to 3, from the left
  void TouchEqExit();
  void PutAway();  // the bubble, without a sound

  // How a skill's values read
  static std::string GetSkillStr(DataStruct::RoleType hero, EqSkill_Type kind);
  static std::string GetSkillNumberStr(DataStruct::RoleType hero, EqSkillData gain);
  static std::string GetSkillNumberStr2(DataStruct::RoleType hero, EqSkillData total);

 private:
  std::vector<SceneObject*> LevelRows() const;
  void ScrollToPresentLevel();
  void UpdataEqPlaneUI();
  void UpdataSkillEqPlaneUI();
  void ShowSkillTotals();
  void ShowSkillIcon();
  Routine SkillEqStreamerAnimation(Ref<Image> icon);
};
