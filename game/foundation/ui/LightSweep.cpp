#include "game/foundation/ui/LightSweep.h"

#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"

REGISTER(LightSweep, Component)

namespace {
constexpr float kSweepStep = 0.016f, kSweepGain = 0.0015f;  // it gathers speed
constexpr float kSweepEnd = -0.6f;
constexpr float kSpread = 2;  // of its way on the material: out of sight at both ends
}  // namespace

void LightSweep::Run() {
  if (!IsRoutineRunning(&LightSweep::Sweep)) StartRoutine(&LightSweep::Sweep);
}

void LightSweep::Stop() {
  StopRoutine(&LightSweep::Sweep);
  Get<Image>()->SetMaterial(nullptr);
}

Routine LightSweep::Sweep() {
  for (;;) {
    for (float place = from, step = 0; place > kSweepEnd; place -= step, step += kSweepGain) {
      Get<Image>()->OwnMaterial().SetFloat("_X", kSpread * place);
      co_await Seconds(kSweepStep);
    }
    Get<Image>()->SetMaterial(nullptr);
    Pulse(object, pulse, 0.2f, 0.2f);
    co_await Seconds(1.4f);
  }
}
