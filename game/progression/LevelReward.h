// A gift along the player's level bar. It can be taken once the bar has come so far; heroes,
// shovels and rulebooks come from here. One more node pays for a linked account.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadUserData.h"

class Image;
class Text;

class LevelReward : public Component {
 public:
  // set in the template
  Ref<Image> cell, icon;
  Ref<Image> blackPro;  // the stem between cell and bar, yellow once the bar has reached it
  Ref<Text> proText;
  Ref<SceneObject> getReward;  // the mark of what was taken
  Ref<SceneObject> adImage;    // a video comes first
  Ref<SceneObject> fbImage;    // in place of the icon: the account to link
  Ref<SceneObject> partic;     // the glow of what can be taken
  bool isFaceBook = false;
  FIELDS(cell, icon, blackPro, proText, getReward, adImage, fbImage, partic, isFaceBook)
  OPERATIONS(GetRewardButton)

  void SetData(const DataStruct::UserRewardData& gift, float pro, bool takesTaps);  // pro: percent
  void Light(float pro);  // how far the bar is drawn
  void SetFaceBookData();
  void SetADImageFalse();
  void GetRewardButton();
  bool IsWaiting() const { return waits_; }

 private:
  void WatchAD();
  void LinkAccount();
  void PayForAccount();
  void Statistics();
  void ShowFace();

  DataStruct::UserRewardData data;
  bool waits_ = false, taken_ = false, takesTaps_ = false;
  bool isLit_ = false;  // the bar has reached it
};
