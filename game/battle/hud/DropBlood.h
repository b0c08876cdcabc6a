// Numbers that hop out of whoever was hit and fade beside it.
#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/object/Component.h"

class DropBlood : public Component {
 public:
  static inline Ref<DropBlood> _instence;

  // set in the template; each with a Text and a CanvasGroup
  Ref<SceneObject> dropblood_parent, dropblood_public_obj, dropblood_crit_obj;
  FIELDS(dropblood_parent, dropblood_public_obj, dropblood_crit_obj)

  void Created() override { _instence = this; }
  void Disabled() override;

  // Points are those of the screen: ui::ScreenPoint(object)
  void DropBloodInterface(bool is_Crit, vec3 point, int64_t number);
  void DropBloodInterface(vec3 point, const std::string& text, float scale, Color color,
                          Color outline);
  static std::pair<vec2, vec2> CalculationPos(vec2 point);  // where it turns, where it ends
  Routine DropAnimal(Ref<SceneObject> number);
  // 1 or more: in a throng numbers come more seldom, as larger sums in smaller letters, so that one
  // sees who is hit.
  float Crowding() const;

 private:
  float GivesWay(const SceneObject& number, vec2 place) const;  // up or down, in this step
  SceneObject* Show(SceneObject* look, vec3 point, const std::string& text);

  std::vector<Ref<SceneObject>> flying_;
};
