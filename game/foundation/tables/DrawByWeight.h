// How loot, crates and daily tasks are drawn. The first place also wins the draw that equals its
// weight, so it comes up even with weight 0. Chests draw by a rule of their own (ChestDraws.cpp).
#pragma once
#include <vector>

#include "engine/time/Chance.h"

// Some grow likelier with every draw that passes them over. By so many they are as good as certain.
constexpr int kMostPasses = 10'000;

// A place among the weights; -1 when there are none.
inline int DrawByWeight(const std::vector<int>& weights) {
  int sum = 0;
  for (int weight : weights) sum += weight;
  int rest = Chance::Int(0, sum);
  for (size_t i = 0; i < weights.size(); i++) {
    if (weights[i] >= rest) return static_cast<int>(i);
    rest -= weights[i];
  }
  return -1;
}
