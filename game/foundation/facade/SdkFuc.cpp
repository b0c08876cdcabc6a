/*
 * Adds the component to an object and sets instance before Init runs.
 */
#include "game/foundation/facade/SdkFuc.h"

REGISTER(SdkBase, Component)
REGISTER(SdkHolder, SdkBase)
REGISTER(SdkFuc, SdkHolder)

void SdkFuc::Attach(SceneObject* object) {
  instance = object->Add<SdkFuc>();
  Init();
}
