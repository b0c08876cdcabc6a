// A chip at the edge of the display: what all gains of one kind have made of the tower in this run.
#pragma once
#include <string>

#include "engine/object/Component.h"
#include "game/battle/tower/DefenseStaticHelper.h"

class Image;
class Text;

class Buff : public Component {
 public:
  using EnumTowerStrength = DefenseStaticHelper::EnumTowerStrength;

  // set in the template
  Ref<Text> showNumber;
  Ref<Image> icon, backGround;
  FIELDS(showNumber, icon, backGround)

  // set by who makes it
  EnumTowerStrength type{};
  float number = 0;  // a factor, from Show on in percent; or an amount

  void Show();
  void AddNumber(float n);  // factors multiply, amounts add

  // 1.5K reads 1K; what has no unit stays.
  static std::string IsCharactor(const std::string& text);
};
