#include "game/services/TestManager.h"

#include <fmt/format.h>

#include "game/services/SdkHolder.h"
#include "game/services/StaticHelper.h"

REGISTER(TestManager, Component)

namespace {
template <class Reader>
SdkCallback LogAndRead(Reader read) {
  return {TestManager::instance.get(), [read](int code, const std::string& text) {
            StaticHelper::DebugInfoGreen(fmt::format("code:{} msg:{}", code, text));
            read(code, text);
          }};
}
}  // namespace

void TestManager::OnButtonTestClick() {
  SdkBase::GetAnoncementRps("1", "CN", LogAndRead(StaticHelper::UnSerialAnoncement));
  SdkBase::GetActivityRps("CN", LogAndRead(StaticHelper::UnSerialKestromActivities));
}
