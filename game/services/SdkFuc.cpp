#include "game/services/SdkFuc.h"

REGISTER(SdkBase, Component)
REGISTER(SdkHolder, SdkBase)
REGISTER(SdkFuc, SdkHolder)

void SdkFuc::Created() {
  instance = this;
  Init();
}
