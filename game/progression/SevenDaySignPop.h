// Seven gifts for seven days with a visit: a button beside the map, and the card where the day's
// gift is taken. Players of the Chinese edition have it, from their third stage on.
#pragma once
#include <vector>

#include "game/foundation/ui/UIBase.h"

class Button;
class Text;

class SevenDayUnit : public Component {  // one day on the card
 public:
  // set in the template
  Ref<Text> number;
  Ref<SceneObject> isSignImage, partic, lastPartic;  // taken; today's light, and that of day 7
  FIELDS(number, isSignImage, partic, Optional(lastPartic))

  void SetData(int index);  // from 0

 private:
  void Signed();
  void NoSign();
  void NowDaySign();
  void Show(const char* plate, bool isTaken, bool isToday);
};

class SevenDaySignPop : public UIBase {
 public:
  static inline Ref<SevenDaySignPop> _instence;

  // set in the scene file
  Ref<SceneObject> mainSevenButtonOBJ, mainSignPar;  // the button beside the map, and its badge
  Ref<Button> reciveButton;
  Ref<Text> RecivedText;
  Ref<SceneObject> closeButton;  // only when the day's gift was taken
  std::vector<Ref<SevenDayUnit>> sevenListUnit;
  FIELDS(mainSevenButtonOBJ, mainSignPar, reciveButton, RecivedText, closeButton, sevenListUnit)
  OPERATIONS(OnButtonOpenThisLayer, ReciveButton)

  void Created() override { _instence = this; }
  void Started() override { SetMainButton(); }
  void OnButtonOpenThisLayer();
  void SetMainButton();
  bool OpenThisLayer();  // by itself, when the menu opens; false: there is nothing to take
  void CloseLayer() override;
  void ReciveButton();

 private:
  void SetData();
};
