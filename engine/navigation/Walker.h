// Somebody who goes his way on the walkable mesh. The crowd (Crowd.h) moves him.
#pragma once
#include <cstdint>
#include <glm/vec3.hpp>

class WalkableMesh;

struct Spot {  // a place on the mesh
  glm::vec3 position{0};
  uint32_t polygon = 0;  // 0: not on the mesh
};

struct Walker {
  // Written by its owner, at any time
  glm::vec3 position{0};  // any; the next step seats it on the mesh
  float speed = 3.5f;     // units per second, from one frame to the next
  float radius = 0.6f;    // room it keeps from others; 0: it neither gives way nor is in the way
  float inertia = 0;      // seconds until it has turned or stopped; 0: at once
  float stoppingDistance = 0;  // it stands once it is so near its goal
  float fromCorners = 0;       // room it leaves where its way turns, if there is any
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
  uint8_t wide = 0;       // looks for which it may still go to `corner` although it sees past it
  static constexpr float kAnywhere = 1e9f;
  float wideFrom = kAnywhere;  // the way that was left when it last did so
  uint8_t around = 0;          // steps for which it goes round those in its way,
  float side = 0;              // to the right (1) or to the left (-1),
  glm::vec3 aroundFrom{0};     // and from where
};
