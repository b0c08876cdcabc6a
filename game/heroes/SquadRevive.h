// Brings the whole squad back to life where its last hero fell, once a battle and only if the
// frozen hero has been in it.
#pragma once
#include "engine/object/Component.h"

class SquadRevive : public Component {
 public:
  bool _is_can_revive = false;  // the frozen hero has been in the squad
  int _revive_num = 1;          // revives left

  bool Begin();  // false: the battle is lost
  Routine Revive();
  void ReviveInit();
  void ShowWhereTheyFell(const SceneObject* effect);

  void Destroyed() override;
};
