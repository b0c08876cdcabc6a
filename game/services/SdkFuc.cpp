#include "game/services/SdkFuc.h"

#include "game/foundation/saves/WriteReadDJsonData.h"

REGISTER(SdkBase, Component)
REGISTER(SdkHolder, SdkBase)
REGISTER(SdkFuc, SdkHolder)

void SdkFuc::Attach(SceneObject* object) {
  instance = object->Add<SdkFuc>();
  Init();
}

[[maybe_unused]] static const bool attaches =
    (WriteReadDJsonData::whenCreated = SdkFuc::Attach, true);
