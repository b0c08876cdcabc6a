/*
 * Flies icons over a layer of their own from one object to another. The places of both ends are
 * first turned into the layer's coordinates, then a sequence moves and scales the icon and at last
 * hides it. Both VIP flights call SetInformButtonData of VipControlor only after landing, while
 * the gift pack's flight just hides its icon.
 */
#include "game/store/vip/VipFlights.h"

#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/store/vip/VipControlor.h"

REGISTER(VipImageMove, Component)
REGISTER(SuperIconMoveAnim, Component)

namespace {
vec3 PlaceIn(SceneObject* layer, SceneObject* of) {
  return ToolControler::LocalPositonToLocalPosition(of, layer);
}

void PutAt(SceneObject* icon, vec3 place, float scale) {
  // Tweens left from an earlier flight would go on pulling the icon away from its new start.
  StopTweens(icon);
  icon->Show(true);
  icon->SetLocalPosition(place);
  icon->SetScale(scale);
}
}  // namespace

void VipImageMove::VipImagePoint(SceneObject* start, SceneObject* end) {
  SceneObject* image = vipImage->object;
  VipControlor* vip = VipControlor::_instance.get();
  SceneObject* button = vip->vipButton->object;
  // Worked out once and copied into the callbacks, which run when this method has long returned.
  const vec3 home = PlaceIn(object, end);
  PutAt(image, PlaceIn(object, start), 1);
  Sequence()
      .Append(ScaleTo(image, 0.2f, 0.6f).Ease(InQuadratic))
      .Join(MoveXTo(image, home.x, 0.6f).Ease(InQuadratic))
      .Join(MoveYTo(image, home.y, 0.6f).Ease(InBack))  // it rises when the card has gone
      .Call(this,
            [=, this] {
              image->Show(false);
              landing->object->SetLocalPosition(home);
              landing->Play();
            })
      .Call(button, [button] { ScaleTo(button, 1.2f, 0.2f); })
      .Wait(0.2f)
      .Call(vip, [=] {
        vip->SetInformButtonData();
        vip->flowerParitic->Show(false);
        button->SetScale(1.2f);  // where it was before it was told to rest
        ScaleTo(button, 1.f, 0.2f);
      });
}

void SuperIconMoveAnim::VipImagePoint(SceneObject* start, SceneObject* end) {
  SceneObject* icon = vip_icon;
  PutAt(icon, PlaceIn(object, start), 0.2f);
  // It takes 1.1 s: 0.3 to the layer's origin, 0.5 at rest, 0.3 to the end. That end is fixed now,
  // so an object that moves meanwhile is not followed.
  Sequence()
      .Append(ScaleTo(icon, 0.5f, 0.3f))
      .Join(MoveTo(icon, vec3(0), 0.3f))
      .Wait(0.5f)
      .Append(MoveTo(icon, PlaceIn(object, end), 0.3f))
      .Join(ScaleTo(icon, 0.3f, 0.3f))
      .Call(icon, [icon] {
        icon->Show(false);
        VipControlor::_instance->SetInformButtonData();
      });
}

void SuperIconMoveAnim::GiftPackImagePoint(SceneObject* start, SceneObject* end,
                                           const Sprite* picture) {
  SceneObject* icon = giftpack_icon->object;
  giftpack_icon->sprite = picture;
  PutAt(icon, PlaceIn(object, start), 1);
  Sequence()
      .Append(ScaleTo(icon, 0.6f, 0.5f))
      .Join(MoveTo(icon, PlaceIn(object, end), 0.5f))
      .Call(icon, [icon] { icon->Show(false); });
}
