// Answers from outside the main loop (web, ads, store, cloud) wait here and reach the game at the
// head of a frame, also while the game is paused. Never inside the call that asked, never in its
// frame.
#pragma once
#include <functional>

void AnswerLater(std::function<void()> answer, float realSeconds = 0);  // from any thread
void DeliverAnswers(float realSeconds);  // once a frame: so long since the last
void DropAnswers();                      // between tests
