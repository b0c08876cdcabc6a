// Grass leans away from the heroes who run through it.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class InteractionGrass : public Component {
 public:
  static inline Ref<InteractionGrass> _instance;

  void AddNewObjectTransform(SceneObject* walker) { objects.push_back(walker); }
  void RemoveObjectTransform(SceneObject* walker) { std::erase(objects, Ref(walker)); }

  void Created() override { _instance = this; }
  void Update() override;
  void Destroyed() override;

 private:
  std::vector<Ref<SceneObject>> objects;  // the first 100 count
};
