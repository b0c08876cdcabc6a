#include "game/rewards/GetChestBox.h"

#include "engine/object/World.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/LayerControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/tutorial/Moment.h"

REGISTER(GetChestBox, Component)

namespace {
constexpr float kBowHeight = 200;
constexpr float kStep = 0.025f, kFlightTick = 0.016f;  // of the way, and seconds for it
}  // namespace

Image* GetChestBox::FreeIcon() {
  for (const Ref<Image>& icon : chestBoxIconList)
    if (!icon->object->IsOn()) return icon;
  chestBoxIconList.push_back(World::Instantiate(chestBoxIcon->object, object)->Get<Image>());
  return chestBoxIconList.back();
}

void GetChestBox::StartAnim(SceneObject* begenObj, int iconID) {
  Image* icon = FreeIcon();
  icon->object->Show(true);
  icon->sprite = UIDatamManager::_instance->GetSpriteByChestID(iconID);
  const vec3 start = object->ToLocal(ToolControler::PlaceInSight(begenObj));
  const vec3 end = targetPos->LocalPosition();
  const vec3 control((start.x + end.x) / 2, start.y + kBowHeight, 0);
  StartRoutine(&GetChestBox::BesierIE, icon, start, control, end);
  Teach(Moment::MapInView);
}

Routine GetChestBox::BesierIE(Ref<Image> icon, vec3 start, vec3 control, vec3 end) {
  StopTweens(icon->object);  // it may still shrink from its last flight
  icon->object->SetScale(1);
  ScaleTo(icon->object, 0.5f, 1).Delay(0.5f);
  for (float t = 0; t <= 1;) {
    t += kStep;
    icon->object->SetLocalPosition(Bezier(start, control, end, t));
    co_await Seconds(kFlightTick);
  }
  icon->object->Show(false);
  LayerControler::_instence->PulseTab(LayerControler::Chests);
}
