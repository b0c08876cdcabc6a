// The queue of callbacks from outside the main loop: web, ads, store, cloud. They run on the main
// thread at the start of a later frame than the one that asked, also in a pause.
#pragma once
#include <functional>

void AnswerLater(std::function<void()> answer, float realSeconds = 0);  // from any thread
void DeliverAnswers(float realSeconds);  // every frame, with the time since the last
void DropAnswers();                      // between tests
