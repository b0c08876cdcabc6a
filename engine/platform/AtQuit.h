// What the program would forget by ending, it has to forget when the game starts again within it,
// as in tests: statics that outlive the objects. One line beside them, in their .cpp:
//   AT_QUIT(_run = {{30}})
#pragma once

#define AT_QUIT(...) AT_QUIT_NAMED(__COUNTER__, __VA_ARGS__)
#define AT_QUIT_NAMED(number, ...) AT_QUIT_AS(number, __VA_ARGS__)
#define AT_QUIT_AS(number, ...) \
  [[maybe_unused]] static const bool forgetsAtQuit##number = AtQuit([] { __VA_ARGS__; });

bool AtQuit(void (*forget)());
void ForgetStatics();
