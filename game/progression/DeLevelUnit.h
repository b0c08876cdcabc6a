// One level on the road of all levels: its gifts beside their part of the bar.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class BaseDeUnit;
class Text;
namespace DataStruct {
struct UserStruct;
}

class DeLevelUnit : public Component {
 public:
  // set in the template
  Ref<SceneObject> listParent;  // of the gifts
  Ref<SceneObject> unitModel, unitNoModel;
  Ref<Text> lvText;  // the level that its end leads to
  FIELDS(listParent, unitModel, unitNoModel, lvText)

  int level = 0;
  std::vector<Ref<BaseDeUnit>> deUnitList;

  void SetData(const DataStruct::UserStruct& row);
  void GetText();
  void HadeLayerModelUnit();
};
