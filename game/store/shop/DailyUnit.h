// One of the shop's four gifts of the day: taken, ready, counting down, or waiting for its turn.
#pragma once
#include "engine/object/Component.h"

class Button;
class RewardCell;
class Sprite;
class Text;
namespace DataStruct {
struct RewardData;
}

class DailyUnit : public Component {
 public:
  // set in the template
  Ref<RewardCell> gift;
  Ref<Button> backGround;
  Ref<SceneObject> getRewardImage;      // a tick
  Ref<SceneObject> timeObj, waiteText;  // how long yet; that others come first
  Ref<Text> timeText;
  const Sprite *backGree = nullptr, *backBlue = nullptr;
  FIELDS(gift, backGround, getRewardImage, timeObj, waiteText, timeText, backGree, backBlue)
  OPERATIONS(OnRwardButton)

  void SetData(const DataStruct::RewardData& reward, int place);
  void OnRwardButton();

 private:
  enum class State { None, Taken, Ready, Counting, Waiting };
  State StateNow() const;
  void Show(State state);

  int place_ = 0;
  State shown_ = State::None;
};
