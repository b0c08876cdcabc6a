// Shows a reward: its picture and how much of it. `content/parts/rewardcell.xml` is one with a
// frame; a row or a line of another look has this component and its own picture and text.
#pragma once
#include "engine/object/Component.h"

class Image;
class Text;
struct Reward;

// In a row of the result and of a sweep.
inline constexpr const char *kRowFrame = "奖励1", *kRowPicture = "奖励1/奖励图片";

class RewardCell : public Component {
 public:
  // set in the template
  Ref<Image> picture;
  Ref<Text> amount;
  std::string before;      // the amount, such as "X"
  bool countsOne = true;   // no: a single chest, hero or piece has its picture alone
  bool isSmall = false;    // heroes show their heads alone
  float pictureScale = 0;  // 1: money is 88 units wide, a chest larger; 0: the template's own size
  FIELDS(picture, amount, before, countsOne, isSmall, pictureScale)

  void Show(const Reward& reward);
};
