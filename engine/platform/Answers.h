// Answers from outside the main loop (web, ads, store, cloud) wait here and reach the game at the
// head of a frame, also while the game is paused. Never inside the call that asked, never in its
// frame.
#pragma once
#include <functional>

#include "engine/object/Ref.h"

class Component;

void AnswerLater(std::function<void()> answer, float realSeconds = 0);  // from any thread
void DeliverAnswers(float realSeconds);  // once a frame: so long since the last
void DropAnswers();                      // between tests

// An answer may come after the component that asked is gone; this one then falls silent:
//   SdkHolder::ClickAd("Daily Gift", WhileAlive(this, [this](int code, const std::string&) { ...
//   }));
template <class Call>
auto WhileAlive(Component* owner, Call call) {
  return [owner = Ref<Component>(owner), call](const auto&... answer) {
    if (owner) call(answer...);
  };
}
