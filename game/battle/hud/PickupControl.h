// The last five things that were picked up, newest on top. The list fades 5 s after the last one.
#pragma once
#include <deque>
#include <vector>

#include "engine/object/Component.h"
#include "game/battle/drops/DropType.h"

struct DropStruct {
  DropType dropType = DropType::None;
  int64_t drop_number = 0;  // the amount; of a chest its id
};

class PickupControl : public Component {
 public:
  static inline Ref<PickupControl> _instence;

  Ref<SceneObject> drop_obj_parent;
  std::vector<Ref<SceneObject>> DropList;  // the five lines, each a RewardCell
  FIELDS(drop_obj_parent, DropList)

  void Created() override { _instence = this; }

  void DropTip(DropType type, int64_t number);
  void GameOver();  // nothing of it shows in the next battle

 private:
  Routine Timer();
  Routine TurnDropData();
  void InitTrunList();
  void Add(const DropStruct& drop);
  void SetAlpha(float alpha);

  std::deque<DropStruct> drop_list;  // wait to be shown
  int now_number = -1;               // shown so far less one, at most 5
};
