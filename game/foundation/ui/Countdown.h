// Writes into the text of its object how long it is until a moment, and tells
// when that has come. It works while it can be seen.
//
//   Countdown& clock = CountDown(*timeText, offer.End());            // 01:59:07
//   clock.ended.Add(this, &Shop::CloseOffer);
//   CountDown(*tip, midnight, [](int64_t seconds) { return ...; });  // in words of one's own
#pragma once
#include "engine/object/Event.h"
#include "engine/platform/WallClock.h"

class Text;

class Countdown : public Component {
 public:
  using Words = std::function<std::string(int64_t seconds)>;

  Event<> ended;  // once for each run

  void Run(UtcTime until, Words words);
  void Stop() { isRunning_ = false; }
  void Update() override;
  bool GoesOnInPause() const override { return true; }

 private:
  bool isRunning_ = false;
  UtcTime until_;
  Words words_;
  int64_t shown_ = -1;  // seconds
};

// Begins it anew; no words: hours:minutes:seconds.
Countdown& CountDown(Text& text, UtcTime until, Countdown::Words words = nullptr);
