/*
 * Owns the one mesh and the one crowd of the running scene. Step, called in the Agents phase,
 * gathers the walkers that are on the mesh and prepared, moves them together, and only then writes
 * their places to the objects. Mesh may replace the mesh on any call, so a pointer to it is not
 * kept from one frame to the next.
 */
#include "engine/navigation/Navigation.h"

#include <algorithm>

#include "engine/navigation/Agent.h"
#include "engine/navigation/Crowd.h"
#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Files.h"

struct NavigationTurn {
  static inline const bool taken = World::AtPhase(Phase::Agents, Navigation::Step);
};

namespace {
Crowd crowd;
}

std::vector<MeshWalker*>& Navigation::Walkers() {
  static auto* walkers = new std::vector<MeshWalker*>;
  return *walkers;
}

// Baked when somebody first asks after the ground or an obstacle came or went.
const WalkableMesh* Navigation::Mesh() {
  static std::unique_ptr<WalkableMesh> mesh;
  static uint32_t bakedAt = 0;
  if (bakedAt == Physics::sceneryChanges) return mesh.get();
  // Noted before baking: if no mesh comes of it, null is returned without another try until the
  // scenery changes again.
  bakedAt = Physics::sceneryChanges;
  std::vector<Volume> ground, obstacles;
  Physics::Scenery(ground, obstacles);
  mesh = WalkableMesh::Bake(ground, obstacles, CacheFolder());
  crowd = {};  // its count of steps decides who gives way
  // Polygon references of the old mesh mean nothing in the new one, so each walker drops its spot
  // and looks up its goal again.
  for (MeshWalker* walker : Walkers()) walker->walker_.MoveTo(mesh.get());
  return mesh.get();
}

void Navigation::Step() {
  const WalkableMesh* mesh = Mesh();
  if (!mesh) return;
  static std::vector<MeshWalker*> going;
  static std::vector<Walker*> walkers;
  going.clear();
  walkers.clear();
  for (MeshWalker* walker : Walkers())
    if (walker->OnMesh() && walker->Prepare()) {
      going.push_back(walker);
      walkers.push_back(&walker->walker_);
    }
  crowd.Step(*mesh, walkers, Time::delta);
  for (MeshWalker* walker : going) walker->Apply();
}

std::vector<vec3> Navigation::Vertices() {
  return Mesh() ? Mesh()->Vertices() : std::vector<vec3>();
}

vec3 Navigation::StraightOn(vec3 from, vec3 to) {
  const WalkableMesh* mesh = Mesh();
  const Spot start = mesh ? mesh->Nearest(from) : Spot();
  return start.polygon ? mesh->Walk(start, to).position : to;
}
