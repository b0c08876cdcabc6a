// A hero as the menu shows him large: in his rank's colours, with his gear and his present weapon.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"

class Material;
struct AnimatorGraph;

class RoleModelControl : public Component {
 public:
  enum Move { Idle = 1, LevelUp, ChangeWeapon };

  // set in the scene file
  DataStruct::RoleType roleType{};
  Ref<SceneObject> Bones_Root;  // the figure that is dressed
  const Material* _role_material = nullptr;
  FIELDS(roleType, Bones_Root, _role_material)

  std::vector<const SceneObject*> Bones_List;  // templates of what he wears
  const AnimatorGraph* _one_weapon = nullptr;  // his moves
  float _cahngeweapon_length = 0;              // seconds

  void InitRoleModel();
  void InitMaterial();
  void PlayAnimal(int move);
  float GetChangeWeapon(int move) const;  // seconds that it takes
};
