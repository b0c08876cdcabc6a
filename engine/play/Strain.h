// How much a machine has to be spared: told by how long its pictures take, never by what it is.
#pragma once
#include <vector>

class Strain {
 public:
  static constexpr int kMost = 5;
  int Take(double seconds);  // since the picture before; answers the level from now on, 0: none

 private:
  bool IsSlow();
  std::vector<double> pictures_;
  int level_ = 0, slow_ = 0;  // windows in a row
  double calm_ = 0;           // seconds without a slow window
  double trial_ = 8;          // ... after which it tries a level better
  bool tries_ = false;
};
