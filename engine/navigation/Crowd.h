// Walkers on a mesh: each goes its way to its goal at its own speed and gives way to those it
// would run into. Costs grow with their number alone: neighbours come from a grid, ways from the
// mesh.
#pragma once
#include <vector>

#include "engine/navigation/WalkableMesh.h"

struct Walker {
  // Written by its owner, at any time
  glm::vec3 position{0};  // any; the next step seats it on the mesh
  float speed = 3.5f;     // units per second, from one frame to the next
  float radius = 0.6f;    // room it keeps from others; 0: it neither gives way nor is in the way
  float stoppingDistance = 0;                            // it stands once it is so near its goal
  void GoTo(const WalkableMesh& mesh, glm::vec3 point);  // the nearest point of the mesh
  bool Seat(const WalkableMesh& mesh);                   // finds its spot; false: no ground is near
  void MoveTo(const WalkableMesh* newMesh);              // the old one is gone

  // Told by the step
  glm::vec3 velocity{0};
  glm::vec3 heading{0};  // the way it wants to go; zero while it stands

  // Where it is and goes on the mesh
  Spot spot, goal;
  glm::vec3 asked{0};   // the point that `goal` is nearest to
  glm::vec3 corner{0};  // where it walks straight to
  bool isLastCorner = false;
  uint32_t seenFrom = 0;  // polygon in which it looked for the corner
  uint8_t look = 0;       // steps until it looks for the corner again
  int8_t around = 0;      // steps for which it goes round those in its way; below 0: to the left
};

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
