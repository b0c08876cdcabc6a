#include "game/battle/scenery/CameraShake.h"

#include "engine/time/Tween.h"
#include "game/battle/StageDataManage.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"

void ShakeCamera(float strength) {
  constexpr float kShakes = .2f;  // seconds
  const SoldierMgr* squad = SoldierMgr::_instance;
  if (!squad || !squad->_captain || StageDataManage::IsOver()) return;
  if (SceneObject* followed = squad->_captain->object->Child("CamTarget"))
    Shake(followed, kShakes, strength);
}
