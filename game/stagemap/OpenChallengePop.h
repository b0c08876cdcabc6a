// Announces what a shovel found and no other card can show: the epic challenge, or a gift for sale.
// On OK its picture flies to the button beside the map that leads there from now on.
#pragma once
#include <functional>

#include "game/foundation/ui/UIBase.h"

class Image;
class Text;

class OpenChallengePop : public UIBase {
 public:
  static inline Ref<OpenChallengePop> _instence;

  // set in the scene file
  Ref<Image> icon;
  Ref<Text> epicchallengeText, unlockText;  // what it is, and what to do with it
  FIELDS(icon, epicchallengeText, unlockText)
  OPERATIONS(CloseButton)

  void Created() override { _instence = this; }
  void OpenLayer() override { OpenLayer(0); }
  void OpenLayer(int gift);  // 0: the challenge
  void CloseButton();

 private:
  int gift_ = 0;
  bool isFlying_ = false;
};

// To a button beside the map, which shines when the picture has come.
void FlyToButton(Image& picture, Image& button, std::function<void()> arrived = {});
