#include "game/rewards/GetChestBox.h"

#include "engine/object/World.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "game/foundation/ToolControler.h"
#include "game/menus/LayerControler.h"
#include "game/menus/NavalGuideControler.h"

REGISTER(GetChestBox, Component)

void GetChestBox::StartAnim(SceneObject* begenObj, int iconID) {
  Ref<Image> icon;
  for (const Ref<Image>& one : chestBoxIconList)
    if (!icon && !one->object->IsOn()) icon = one;
  if (!icon) {
    icon = World::Instantiate(chestBoxIcon->object, object)->Get<Image>();
    icon->object->SetScale(1);
    chestBoxIconList.push_back(icon);
  }
  icon->object->Show(true);
  icon->SetSprite("UI/公用/宝箱/" + std::to_string(iconID));
  const vec3 start = ToolControler::LocalPositonToLocalPosition(begenObj, object),
             end = targetPos->LocalPosition();
  StartRoutine(&GetChestBox::BesierIE, icon, start, vec3((start.x + end.x) / 2, start.y + 200, 0),
               end);
  if (NavalGuideControler::_instence) NavalGuideControler::_instence->StartGuideStep(70);
}

Routine GetChestBox::BesierIE(Ref<Image> icon, vec3 start, vec3 control, vec3 end) {
  icon->object->SetScale(1);
  Sequence().Wait(0.5f).Append(ScaleTo(icon->object, 0.5f, 1));
  for (float t = 0; t <= 1;) {
    t += 0.025f;
    icon->object->SetLocalPosition(Bezier(start, control, end, t));
    co_await Seconds(0.016f);
  }
  icon->object->Show(false);
  if (!LayerControler::_instence) co_return;
  SceneObject* tab = LayerControler::_instence->_buttonIcon[3]->object;
  Sequence().Append(ScaleTo(tab, 1.2f, 0.1f)).Append(ScaleTo(tab, 1.f, 0.1f));
}
