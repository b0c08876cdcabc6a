// The walkable mesh of the running scene. It is baked by itself: solid boxes on the layer "Grounds"
// are the ground, solid colliders on "TransparentObj" and "SceneBounds" are taken out of it.
#pragma once
#include <vector>

#include "engine/navigation/WalkableMesh.h"
#include "engine/object/Math.h"

class MeshWalker;

class Navigation {
 public:
  static std::vector<vec3> Vertices();  // of the whole mesh; none without ground
  // Where somebody ends who walks straight on towards a point and slides along what is in the way.
  static vec3 StraightOn(vec3 from, vec3 to);

 private:
  friend class MeshWalker;
  friend class Agent;
  friend class PathFollower;
  friend struct NavigationTurn;
  static const WalkableMesh* Mesh();
  static void Step();
  static std::vector<MeshWalker*>& Walkers();
};
