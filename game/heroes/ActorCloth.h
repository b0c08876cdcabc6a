// Dresses figures: the pieces of a costume are put on over the body, bone by bone, by their names.
#pragma once
#include <vector>

#include "engine/object/SceneObject.h"
#include "game/foundation/tables/RoleType.h"

class ActorCloth {
 public:
  static ActorCloth& Instance();

  // Takes off what lies below `parent` and puts the pieces of all parts there instead.
  void ChangeClothDontCombine(SceneObject* figure, const std::vector<const SceneObject*>& parts,
                              SceneObject* parent);

  // What a hero wears now: rank, equipment and weapon each have their piece. `folder` is
  // "Prefab/ChangeModel/", or "Prefab/ChangeModelHD/" for screens that show him large.
  static std::vector<const SceneObject*> PartsOf(DataStruct::RoleType type,
                                                 const std::string& folder);
};
