// VIP and the end of ads on their way to their buttons, over everything else.
#pragma once
#include "engine/object/Component.h"

class Image;
class Particles;
class Sprite;

// What was bought or given back flies to its button on the player's page, which wakes.
class VipImageMove : public Component {
 public:
  static inline Ref<VipImageMove> _instance;
  Ref<Image> vipImage;
  Ref<Particles> landing;
  FIELDS(vipImage, landing)

  void Created() override { _instance = this; }
  void VipImagePoint(SceneObject* start, SceneObject* end);
};

// What an offer or an announcement has brought.
class SuperIconMoveAnim : public Component {
 public:
  static inline Ref<SuperIconMoveAnim> _instance;
  Ref<SceneObject> vip_icon;  // it halts in the middle of the screen
  Ref<Image> giftpack_icon;
  FIELDS(vip_icon, giftpack_icon)

  void Created() override { _instance = this; }
  void VipImagePoint(SceneObject* start, SceneObject* end);
  void GiftPackImagePoint(SceneObject* start, SceneObject* end, const Sprite* picture);
};
