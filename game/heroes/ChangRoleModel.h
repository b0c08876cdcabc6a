// Dresses a hero's model in what the player's hero wears.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"

class ChangRoleModel : public Component {
 public:
  std::vector<Ref<SceneObject>> _used_model;  // costume parts
  DataStruct::RoleType _role_type{};
  bool _is_get = true;  // false: the parts above, as the template has them
  FIELDS(Optional(_used_model), _role_type, _is_get)

  void ChangeRole();
};
