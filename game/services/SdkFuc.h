// The facade as a component: it sits on the start-up object and lives as long as the program.
#pragma once
#include "game/services/SdkHolder.h"

class SdkFuc : public SdkHolder {
 public:
  static inline Ref<SdkFuc> instance;
  static inline int32_t ChannelInt = 0;  // sent with requests for announcements and offers

  static void Attach(SceneObject* object);
};
