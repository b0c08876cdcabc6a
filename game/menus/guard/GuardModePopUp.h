// All ranks of guard mode, group by group: which wave earns them, what they bring once, and what
// their group is paid twice a week.
#pragma once
#include <vector>

#include "game/foundation/ui/UIBase.h"

class RewardCell;
class Text;
namespace DataStruct {
struct MilitaryRankData;
}

class GuardModePopUpItem : public Component {
 public:
  using Group = std::vector<const DataStruct::MilitaryRankData*>;
  // set in the template
  Ref<Text> title_text;
  Ref<RewardCell> weekly_reward_item;
  Ref<SceneObject> min_step_item;  // a rank's row
  FIELDS(title_text, weekly_reward_item, min_step_item)

  void SetData(const Group& ranks);

 private:
  static void UpMinStepItem(const SceneObject& row, const DataStruct::MilitaryRankData& rank,
                            bool isAlone);
};

class GuardModePopUp : public UIBase {
 public:
  static inline Ref<GuardModePopUp> _instance;
  // set in the scene file
  Ref<SceneObject> clone_parent, clone_obj;  // the list, and the template of its groups
  FIELDS(clone_parent, clone_obj)
  OPERATIONS(ClosePlane)

  void Created() override { _instance = this; }
  void Started() override;
  void OpenPlane();
  void ClosePlane();
  void SetData();

 private:
  bool is_open = false;
};
