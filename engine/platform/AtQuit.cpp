/*
 * Collects reset functions in a local static, ready however early another file registers, and runs
 * them in order.
 */
#include "engine/platform/AtQuit.h"

#include <vector>

namespace {
std::vector<void (*)()>& All() {
  static std::vector<void (*)()> all;
  return all;
}
}  // namespace

bool AtQuit(void (*forget)()) {
  All().push_back(forget);
  return true;
}

void ForgetStatics() {
  for (const auto forget : All()) forget();
}
