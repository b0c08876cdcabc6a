// What a hero wears: a place on his page, and the card that tells what the piece does at each
// level.
#pragma once
#include <vector>

#include "game/foundation/UIBase.h"

class Text;

class RoleEquip : public Component {  // the place
 public:
  Ref<Image> equip_Image;
  Ref<Text> equip_level_text;
  Ref<SceneObject> red_point;  // nobody has looked at it yet
  FIELDS(equip_Image, equip_level_text, red_point)
  OPERATIONS(TouchEqEnter)

  int equip_ID = 0;
  void SetData(int piece);
  void TouchEqEnter();
};

class EquipDetails : public UIBase {  // the card
 public:
  static inline Ref<EquipDetails> _instance;
  static constexpr int kLevels = 20;

  Ref<Text> name, description;
  Ref<Image> icon;
  Ref<SceneObject> line;   // template of the levels
  Ref<SceneObject> basis;  // its children: the skill's values now
  FIELDS(name, description, icon, line, basis)
  OPERATIONS(TouchEqExit)

  void Created() override { _instance = this; }
  void Show(int piece);
  void TouchEqExit();

 private:
  void UpdataEqPlaneUI(int piece, int level);
  void UpdataSkillEqPlaneUI(int piece, int level);
  void Line(int level, bool reached, const std::string& what, const std::string& gain);
  std::vector<Ref<SceneObject>> lines_;
};
