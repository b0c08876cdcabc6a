// Announces what a shovel found and no other card can show: the epic challenge. On OK its picture
// flies to the key beside the map that leads there from now on.
#pragma once
#include <functional>

#include "game/foundation/ui/UIBase.h"

class Image;

class OpenChallengePop : public UIBase {
 public:
  static inline Ref<OpenChallengePop> _instence;

  Ref<Image> icon;  // set in the scene file
  FIELDS(icon)
  OPERATIONS(CloseButton)

  void Created() override { _instence = this; }
  void OpenLayer() override;
  void CloseButton();

 private:
  bool isFlying_ = false;
};

// To a key beside the map, which shines when the picture has come.
void FlyToKey(Image& picture, Image& key, std::function<void()> arrived = {});
