// Chooses the picture quality by the frame rate that the machine reaches: level 0 is full quality,
// kMost the lowest.
#pragma once
#include <vector>

class Strain {
 public:
  static constexpr int kMost = 3;
  // Once a frame: seconds since the last one, and the display's own interval. Returns the level.
  int Take(double seconds, double interval);
  // Once a frame of a screen that rests, which is drawn in full quality: seconds that drawing took.
  // Where it would keep up so, it stays when the player is back.
  void Rest(double seconds);
  int Level() const { return level_; }

 private:
  double TakeMean(int many);
  void Spare();
  void Try();
  void TryNow();

  std::vector<double> pictures_;
  int level_ = 0, slow_ = 0;  // measurements in a row that were too slow
  double calm_ = 0;           // seconds without a slow one
  double least_ = 0;          // seconds that a frame takes even at the lowest quality
  double trial_ = 8;          // calm seconds after which it tries full quality again
  int triedFrom_ = 0;         // the level that a trial left; 0: none runs
};
