// How much a machine has to be spared: told by how often it shows a picture, never by what it is.
#pragma once
#include <vector>

class Strain {
 public:
  static constexpr int kMost = 3;
  // Seconds since the picture before, and the least that the display allows between two. Answers
  // the level from now on, 0: none.
  int Take(double seconds, double interval);

 private:
  double TakeMean(int many);
  void Spare();
  void Try();

  std::vector<double> pictures_;
  int level_ = 0, slow_ = 0;  // windows in a row
  double calm_ = 0;           // seconds without a slow window
  double least_ = 0;          // seconds between two pictures, however plain they are
  double trial_ = 8;          // calm seconds after which it tries full quality again
  int triedFrom_ = 0;         // the level that a trial left; 0: none runs
};
