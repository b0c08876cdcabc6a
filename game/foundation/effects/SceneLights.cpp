/*
 * Both components write the same light value of a material: one the direction towards the sun, in
 * every update, the other a point behind the lamp, once when it is created.
 */
#include "game/foundation/effects/SceneLights.h"

#include "game/foundation/effects/MaterialHelper.h"

REGISTER(MatDirectionManager, Component)
REGISTER(VolumeLightDir, Component)

void MatDirectionManager::Update() {
  if (!sceneMat || !directionLight) return;
  const vec3 towardsSun = -directionLight->object->Forward();
  sceneMat->SharedMaterial().SetVector(MaterialDefine::lightDir, vec4(towardsSun, 0));
}

void VolumeLightDir::Created() {
  offsetPos = lightObj->Position() - lightObj->Forward() * 0.8f;
  if (Visual* cone = Get<Visual>())
    cone->OwnMaterial().SetVector(MaterialDefine::lightDir, vec4(offsetPos, 0));
}
