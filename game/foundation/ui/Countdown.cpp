#include "game/foundation/ui/Countdown.h"

#include "engine/ui/Text.h"
#include "game/foundation/ui/ToolControler.h"

REGISTER(Countdown, Component)

void Countdown::Run(UtcTime until, Words words) {
  until_ = until;
  words_ = words ? std::move(words) : ToolControler::SecondToTimeStr;
  shown_ = -1;
  isRunning_ = true;
  Update();
}

void Countdown::Update() {
  if (!isRunning_) return;
  const auto left = std::chrono::floor<std::chrono::seconds>(until_ - UtcNow()).count();
  const int64_t seconds = std::max<int64_t>(left, 0);
  if (seconds != shown_) Get<Text>()->SetText(words_(shown_ = seconds));
  if (until_ > UtcNow()) return;
  isRunning_ = false;  // first: a handler may begin the next one
  ended();
}

Countdown& CountDown(Text& text, UtcTime until, Countdown::Words words) {
  Countdown* known = text.Get<Countdown>();
  Countdown& clock = known ? *known : *text.object->Add<Countdown>();
  clock.Run(until, std::move(words));
  return clock;
}
