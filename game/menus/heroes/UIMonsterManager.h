// Makes the monsters that the squad screen shows of a stage: copies of the battle's own templates
// that only stand and look. They are made when a tile is chosen and wait far out of sight. The
// manager outlives the menu; its models do not.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Material;

class UIMonsterManager : public Component {
 public:
  static inline Ref<UIMonsterManager> _instance;

  const Material* zombie_material = nullptr;  // set in the scene file; the map has the others
  FIELDS(zombie_material)

  void Created() override { _instance = this; }
  void Update() override;

  void InitMonsterObj(int level_id);  // in place of those of the stage before
  void Clear();
  // Bosses, then elites, then ordinary monsters with the highest id first; each once.
  const std::vector<Ref<SceneObject>>& ShowList();
  void PlayBosses(const char* state);

 private:
  SceneObject* Add(int id, float scale, const Material& look);

  std::vector<Ref<SceneObject>> _show_list;
  std::vector<Ref<SceneObject>> bosses_;  // among them
};
