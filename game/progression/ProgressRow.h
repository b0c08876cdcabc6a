// What the rows of tasks and achievements share: who asks for what, how far it is, what it pays,
// and the button that claims it.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/foundation/tables/RewardData.h"
#include "game/rewards/Reward.h"

class Button;
class Image;
class LightSweep;
class Particles;
class RewardCell;
class Text;

class ProgressRow : public Component {
 public:
  // set in the template
  Ref<Image> bgImage;                     // with everything on it; slides in
  Ref<SceneObject> ordinaryObj, roleObj;  // the picture's frame; the one of a hero to be won
  Ref<Image> icon, roleIco;
  Ref<Text> taskName;
  std::vector<Ref<RewardCell>> rewards;
  Ref<Image> expVipAdd;  // what VIPs get on top
  Ref<Text> expVipAddText;
  Ref<SceneObject> unfinish, finish, finishAndRewar;  // on its way; to be claimed; claimed
  Ref<Text> progeressText;
  Ref<Image> progress;
  Ref<Button> getRewardButton;
  Ref<Text> getText;
  Ref<LightSweep> liuguang;
  Ref<Particles> partic;
  FIELDS(bgImage, ordinaryObj, roleObj, icon, roleIco, taskName, rewards, expVipAdd, expVipAddText,
         unfinish, finish, finishAndRewar, progeressText, progress, getRewardButton, getText,
         liuguang, partic)
  OPERATIONS(OnGetRewardButton)

  virtual void GetText() = 0;  // anew, in the language of the moment
  void ComPosition();          // waits beside the screen
  void ComAnim();              // slides in
  void StopLiuguangIE();
  void OnGetRewardButton();

 protected:
  struct Progress {
    int number = 0, needed = 0;
    bool isComplete = false, isTaken = false;
    bool isTime = false;  // the bar alone tells how far it is: nobody counts seconds
  };
  void Show(const Progress& state, const List<DataStruct::RewardData>& pays);
  virtual void Pay() = 0;     // what the row claims
  virtual void Refill() = 0;  // the list that it stands in

 private:
  void StartLiuguangIE();
  void ShowRewards(bool isTaken);
  std::vector<Reward> pays_;
  bool lacksVip_ = false;  // as it was last shown
};
