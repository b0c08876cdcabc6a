// The ground on which figures can stand, less the room around everything solid: convex polygons,
// baked from the scene's own colliders. Where the way from one to the next leads is worked out
// once per goal polygon, so a thousand figures with one goal share one search.
#pragma once
#include <filesystem>
#include <memory>
#include <vector>

#include "engine/navigation/Walker.h"
#include "engine/physics/Volume.h"

class dtNavMesh;
class dtNavMeshQuery;
class dtQueryFilter;

class WalkableMesh {
 public:
  // None when there is no ground. `cacheFolder` keeps the baked mesh; empty: bake anew.
  static std::unique_ptr<WalkableMesh> Bake(const std::vector<Volume>& ground,
                                            const std::vector<Volume>& obstacles,
                                            const std::filesystem::path& cacheFolder);
  ~WalkableMesh();

  Spot Nearest(glm::vec3 point) const;              // polygon 0 when it is far from any ground
  Spot Walk(const Spot& from, glm::vec3 to) const;  // straight on, sliding along the rim
  float WayFrom(const Spot& from, const Spot& goal) const;  // roughly: the same on a whole polygon
  // Straight on, without any rim and without ground from which the goal is farther than from here.
  bool LeadsNearer(const Spot& from, glm::vec3 to, const Spot& goal) const;
  bool HasWay(const Spot& from, const Spot& goal) const;
  // The corners of the shortest way, the goal being the last one; at most `most` of them.
  void Corners(const Spot& from, const Spot& goal, size_t most,
               std::vector<glm::vec3>& corners) const;
  std::vector<glm::vec3> Vertices() const;

 private:
  using Polygon = uint32_t;
  WalkableMesh();
  size_t IndexOf(Polygon polygon) const;
  // By a straight way: how many, 0 if it ends at the rim. Room for the longest way.
  int Crossed(const Spot& from, glm::vec3 to, Polygon* crossed) const;
  struct Way {
    Polygon next = 0;
    float length = 0;
  };
  const std::vector<Way>& WaysTo(const Spot& goal) const;  // by polygon

  std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> mesh_;
  std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> query_;
  std::unique_ptr<dtQueryFilter> filter_;
  std::vector<size_t> firstOfTile_;
  mutable std::vector<std::vector<Way>> ways_;  // filled on demand
};
