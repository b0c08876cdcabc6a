// The sign of a video on a button that is paid with one. Owners of "No ads" do not see it.
#pragma once
#include <algorithm>
#include <chrono>

#include "engine/object/Component.h"

class AdMark : public Component {
 public:
  void Enabled() override { Update(); }
  void Update() override;
};

// What one video takes off the wait for a gift or a chest.
constexpr int kAdMinutes = 30;
inline int MinutesSooner(std::chrono::milliseconds left) {
  return std::min(static_cast<int>(std::chrono::ceil<std::chrono::minutes>(left).count()),
                  kAdMinutes);
}
