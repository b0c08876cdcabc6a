// Lies behind the leaderboard of the Chinese edition, which is a web page there, and closes it.
#pragma once
#include "engine/object/Component.h"

class H5Mask : public Component {
 public:
  static inline Ref<H5Mask> _instence;
  Ref<SceneObject> H5MaskPlane;
  FIELDS(H5MaskPlane)
  OPERATIONS(Open, Close)

  void Created() override { _instence = this; }
  void Open() { H5MaskPlane->Show(true); }
  void Close();
};
