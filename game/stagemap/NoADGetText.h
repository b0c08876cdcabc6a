// The hard chapters open: an emblem drops onto the map, holds, and flies into the chapters' button,
// which returns with its red map.
#pragma once
#include "engine/object/Component.h"

class Image;
class Text;

class NoADGetText : public Component {
 public:
  static inline Ref<NoADGetText> _instence;

  // set in the scene file
  Ref<Image> zhezhao;      // covers the screen meanwhile
  Ref<SceneObject> image;  // the emblem
  Ref<Text> HellModeText;  // on it
  Ref<Image> zjButton;     // on the chapters' button
  FIELDS(zhezhao, image, HellModeText, zjButton)

  void Created() override { _instence = this; }
  void DoAnima();  // once: nothing of it is left afterwards
  bool IsShown() const;

 private:
  void ShowButton();
  void Hide();
};
