// What a test may leave in the log. Any error fails the running test, and so does a clip that an
// animator does not have, unless the test said that it would come:
//   ExpectError("there is no row 999");
// An announced error that stays away fails the test too.
#pragma once
#include <string>

void ExpectError(std::string part, int times = 0);  // of "source: text"; 0 = once or more often
