// Loot on the ground. What nobody picked up is credited when the battle ends.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/battle/drops/DropType.h"

class DropItemManage : public Component {
 public:
  static inline Ref<DropItemManage> _instance;

  // One template for each kind, set in the scene; chests by rank
  Ref<SceneObject> _drop_obj_gold, _drop_obj_diamond, _drop_obj_chest_1, _drop_obj_chest_2,
      _drop_obj_chest_3, _drop_obj_chest_4, _drop_obj_eq, _drop_obj_military_exploits, _drop_shovel,
      _drop_tacticalGuide, _drop_meat;
  FIELDS(_drop_obj_gold, _drop_obj_diamond, _drop_obj_chest_1, _drop_obj_chest_2, _drop_obj_chest_3,
         _drop_obj_chest_4, _drop_obj_eq, _drop_obj_military_exploits, _drop_shovel,
         _drop_tacticalGuide, _drop_meat)

  void Created() override { _instance = this; }

  void DropItemByType(DropType type, int number, vec3 position);  // of a chest: its id
  void GameOverDrop();
  void RemoveDrop(SceneObject* drop);
  const std::vector<Ref<SceneObject>>& Drops() const { return _drop_list; }

 private:
  SceneObject* TemplateOf(DropType type, int number) const;
  std::vector<Ref<SceneObject>> _drop_list;  // not yet collected
};
