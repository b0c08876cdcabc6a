#include "game/heroes/ChangRoleModel.h"

#include "game/heroes/ActorCloth.h"

REGISTER(ChangRoleModel, Component)

void ChangRoleModel::ChangeRole() {
  std::vector<const SceneObject*> parts(_used_model.begin(), _used_model.end());
  if (_is_get) parts = ActorCloth::PartsOf(_role_type, "Prefab/ChangeModel/");
  ActorCloth::Instance().ChangeClothDontCombine(object, parts, object);
}
