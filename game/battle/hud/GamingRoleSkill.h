// The column of skill buttons at the right edge: one for each kind of hero in the squad whose skill
// can be used. Skills fire by themselves; the column tells when. It folds in steps.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"

class Button;
class GamingRoleSkillItem;
struct Skill_Pro;

class GamingRoleSkill : public Component {
 public:
  using RoleType = DataStruct::RoleType;
  static inline Ref<GamingRoleSkill> _intance;

  // set in the template
  Ref<SceneObject> roleskill_plane;
  Ref<Button> openclose_button;
  Ref<SceneObject> mask_roleskill_plane, roleskill_root, _roleskill_obj;
  FIELDS(roleskill_plane, openclose_button, mask_roleskill_plane, roleskill_root, _roleskill_obj)
  OPERATIONS(InOutClick)

  std::vector<Ref<GamingRoleSkillItem>> _roleskill_list;
  int _have_skill = 0;  // buttons
  int _gear_count = 5;  // 5 all shown, 3 partly folded, 1 folded; kept for the next start
  int _gear_max = 5;
  bool is_open = false;  // the next steps unfold
  bool is_updata = false;

  void RoleSkillPlaneIsDisplay(bool show);
  void UseSkill(RoleType hero);
  void InOutClick();
  void SetData(bool is_init);
  void AddSkillData(const Skill_Pro& skill);
  void DestroySkillData(RoleType hero);
  float GetGearY(int gear) const;
  void UpdataArrow(bool up);
  void UpdataListHeight(int count);
  void CloseEndSkillAnimal(RoleType hero);

  void Created() override { _intance = this; }
  void Started() override;
  void Update() override;

 private:
  GamingRoleSkillItem* Find(RoleType hero) const;
  void Fold(int gear);
};
