// How values are written in recipes: times in ms, levels in dB, pitches in hertz or as notes.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace bake {

// The parts between separators. Brackets stay whole, empty parts are left out; ' ' stands for any
// white space.
std::vector<std::string> Split(const std::string& text, char by);

// "c4" is 60, "f#3" 54, "bb4" 70; nothing when it is no note.
std::optional<int> KeyOf(const std::string& name);

// Chance that repeats itself: the same seed gives the same sound on every machine.
class Dice {
 public:
  explicit Dice(uint64_t seed) : state_(seed * 0x9E3779B97F4A7C15 + 0x1234567) { Roll(); }
  double Roll() {  // -1 to 1
    state_ ^= state_ << 13;
    state_ ^= state_ >> 7;
    state_ ^= state_ << 17;
    return double(int64_t(state_)) / 9223372036854775808.0;
  }

 private:
  uint64_t state_;
};

// A value that may move: "880>220" glides, "880>220@60" is there after 60 ms, "c5 e5 g5" steps.
// "440~3" is off by up to 3 percent, anew in each take.
class Curve {
 public:
  Curve(const std::string& text, double length, Dice& dice);
  double At(double ms) const;

 private:
  struct Point {
    double ms, value;
    bool glide;  // from the point before, instead of stepping
  };
  std::vector<Point> points_;
};

}  // namespace bake
