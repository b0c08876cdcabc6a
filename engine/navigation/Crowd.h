// Walkers on a mesh: each goes its way to its goal at its own speed and gives way to those it
// would run into. Costs grow with their number alone: neighbours come from a grid, ways from the
// mesh.
#pragma once
#include <vector>

#include "engine/navigation/WalkableMesh.h"

class Crowd {
 public:
  void Step(const WalkableMesh& mesh, const std::vector<Walker*>& walkers, float seconds);

 private:
  struct Disc {
    glm::vec2 at, velocity;
    float radius;
    uint32_t walker;
  };
  void SortIntoCells(const std::vector<Walker*>& walkers);
  void FindNeighbours(const Walker& walker, uint32_t number, float reach);
  glm::vec2 GiveWay(const Walker& walker, glm::vec2 step, float seconds) const;
  glm::vec2 StepOf(Walker& walker, uint32_t number, glm::vec2 step, float seconds);

  std::vector<Disc> discs_;        // by cell; one that reaches into several cells is in each
  std::vector<uint32_t> firstOf_;  // cell -> its first disc
  std::vector<Disc> near_;
  uint32_t steps_ = 0;
};
