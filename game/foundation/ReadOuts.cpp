#include "game/foundation/ReadOuts.h"

#include <fmt/format.h>

#include "engine/platform/Machine.h"
#include "engine/ui/Text.h"

REGISTER(Fps_Display, Graphic)
REGISTER(Ram_Display, Component)

void Fps_Display::Draw(Painter&, const Place&, vec2, const Context&) {
  constexpr std::chrono::duration<float> kShownAnew{0.1f};
  if (!bOpenFPSDisplay) return;
  m_FrameUpdate++;
  const std::chrono::duration<float> passed = Clock::now() - m_LastUpdateShowTime;
  if (passed < kShownAnew) return;
  m_FPS = static_cast<float>(m_FrameUpdate) / passed.count();
  m_FrameUpdate = 0;
  m_LastUpdateShowTime = Clock::now();
  label->SetText(fmt::format("FPS：{:.0f}", m_FPS));
}

void Ram_Display::Sample() {
  const MemoryUse memory = MemoryOfProgram();
  const auto inMB = [](size_t bytes) { return static_cast<double>(bytes) / 1'000'000; };
  label->SetText(fmt::format("总内存：{:.0f}MB\n已占用内存：{:.0f}MB\n空闲中内存：{:.0f}MB",
                             inMB(memory.reserved), inMB(memory.allocated), inMB(memory.unused)));
  CallLater(&Ram_Display::Sample, UpdateTime);
}
