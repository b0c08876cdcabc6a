// Hero 11's skill. A shadow shoots to where the target stands; there, in a puff of smoke, appears a
// second ninja for a moment, who throws two rings of darts or slashes around himself.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadRolesData.h"

class NinjaSkillMove : public Component {  // the shadow
 public:
  // set in the template
  Ref<SceneObject> _skill_effect;               // the puff
  Ref<SceneObject> _skill_1_obj, _skill_2_obj;  // who may appear: with darts, with a blade
  FIELDS(_skill_effect, _skill_1_obj, _skill_2_obj)

  DataStruct::RolesStruct _struct_data;

  void SetWeaponData(const DataStruct::RolesStruct& hero) { _struct_data = hero; }
  void SetPoint(vec3 start, vec3 end) { StartRoutine(&NinjaSkillMove::Dash, start, end); }

 private:
  Routine Dash(vec3 start, vec3 end);
  Routine Boom();
};

class NinjaClone : public Component {  // what both second ninjas have in common
 public:
  DataStruct::RolesStruct _struct_data;
  void SetWeaponData(const DataStruct::RolesStruct& hero) { _struct_data = hero; }
  void Started() override;

 protected:
  virtual Routine Fight() { co_return; }
};

class NinjaSkill1 : public NinjaClone {
 public:
  Ref<SceneObject> _skill_weapon;  // a dart; set in the template
  FIELDS(_skill_weapon)
  void UsedSkill(int darts);

 protected:
  Routine Fight() override;
};

class NinjaSkill2 : public NinjaClone {
 public:
  Ref<SceneObject> _skill_effect;  // of a slash; set in the template
  FIELDS(_skill_effect)
  void SkillAttack();

 protected:
  Routine Fight() override;
};
