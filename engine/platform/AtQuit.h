// Resets a static variable when the game is started again within the same program, as tests do.
// One line beside its definition, in the .cpp:
//   AT_QUIT(_run = {{30}})
#pragma once

#define AT_QUIT(...) AT_QUIT_NAMED(__COUNTER__, __VA_ARGS__)
#define AT_QUIT_NAMED(number, ...) AT_QUIT_AS(number, __VA_ARGS__)
#define AT_QUIT_AS(number, ...) \
  [[maybe_unused]] static const bool forgetsAtQuit##number = AtQuit([] { __VA_ARGS__; });

bool AtQuit(void (*forget)());
void ForgetStatics();  // runs all of these lines
