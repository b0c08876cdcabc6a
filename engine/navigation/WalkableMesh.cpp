/*
 * Bakes boxes and obstacles into a Detour navigation mesh and answers questions about it: the
 * nearest place, a step along the surface, the corners of a way. Bake takes the tiles from the
 * cached file or makes them with Recast, adds them to the mesh and numbers the polygons across all
 * tiles. WaysTo fills a table of ways when a goal's polygon is first asked for; WayFrom,
 * LeadsNearer, HasWay and Corners read it. Const methods fill these tables and share one query, so
 * two threads must not ask the same mesh at once.
 */
#include "engine/navigation/WalkableMesh.h"

#include <fmt/format.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include <cstring>

#include "engine/platform/Files.h"

namespace {

// All in units of the world. Heights are exact multiples of the cell height, so that ground at 0
// stays at 0.
constexpr float kCell = 0.25f, kCellHeight = 0.25f;
constexpr float kRadius = 1, kHeight = 2, kClimb = 0.5f;
constexpr int kTileCells = 64;             // small tiles keep polygons small and ways true
constexpr float kSearch[] = {2, 20, 200};  // how far from the mesh a point may lie, tried in turn
constexpr int kLongestWay = 256;           // polygons
// Goes into the file's name. The other constants do not, so a change to them or to the steps of
// baking needs a new number here, or old files are still taken.
constexpr uint32_t kFormat = 2;            // of the cached file

struct Triangles {
  std::vector<glm::vec3> corners;  // three each
  std::vector<int> indices;

  void Add(const Volume& box) {
    // Bits 0, 1 and 2 of i choose the side in x, y and z: corner 5 is (+, -, +).
    const auto corner = [&](int i) {
      return box.centre + box.turn * ((box.half + box.radius) *
                                      glm::vec3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1));
    };
    // The order makes both triangles of a side face outwards. Recast judges ground by the normal:
    // on a box that is not turned, the top begins with 2 7 3 and faces up, the bottom with 4 1 5
    // and faces down. The other way round the top would not be walkable.
    static constexpr int kSides[6][4] = {{0, 1, 3, 2}, {5, 4, 6, 7}, {4, 0, 2, 6},
                                         {1, 5, 7, 3}, {2, 3, 7, 6}, {4, 5, 1, 0}};
    for (const auto& s : kSides)
      for (int i : {s[0], s[2], s[1], s[0], s[3], s[2]}) {
        indices.push_back(static_cast<int>(corners.size()));
        corners.push_back(corner(i));
      }
  }
};

// Takes the footprint of an upright obstacle out of the ground.
void CutOut(rcContext& context, const Volume& obstacle, rcCompactHeightfield& field) {
  const Bounds bounds = BoundsOf(obstacle);
  // Ground up to kHeight below the foot goes too, for want of headroom: with the foot at 3, ground
  // at 1.5 is taken out and ground at 0 stays. Ground close to the top stays as well.
  const float low = bounds.low.y - kHeight, high = bounds.high.y - kStepHeight + kCellHeight;
  // Without width in x and z only the radius is left, so the footprint is a circle.
  if (obstacle.half.x == 0 && obstacle.half.z == 0) {
    const glm::vec3 foot(obstacle.centre.x, low, obstacle.centre.z);
    rcMarkCylinderArea(&context, &foot.x, obstacle.radius, high - low, RC_NULL_AREA, field);
    return;
  }
  // Upright means that these two axes lie flat. The radius is added to the sides, so rounded edges
  // count as a full rectangle, whose corners follow each other round the outline.
  const glm::vec3 x = obstacle.turn[0] * (obstacle.half.x + obstacle.radius),
                  z = obstacle.turn[2] * (obstacle.half.z + obstacle.radius);
  const glm::vec3 c = obstacle.centre, foot[4] = {c - x - z, c + x - z, c + x + z, c - x + z};
  rcMarkConvexPolyArea(&context, &foot[0].x, 4, low, high, RC_NULL_AREA, field);
}

struct Tile {
  int x, z;
  std::vector<unsigned char> data;
};
struct Area {
  glm::vec3 low, high;
};

// Recast's steps for one tile, from triangles to polygons.
std::vector<unsigned char> BakeTile(const Triangles& ground, const std::vector<Volume>& obstacles,
                                    const Area& area, int x, int z) {
  rcContext context(false);
  // In cells: radius 4, height 8, climb 2, border 7, size 64 + 14 = 78. The border shows a tile
  // some of its neighbours' ground, so that erosion does not take the seam between two tiles for
  // an edge.
  const int radius = static_cast<int>(kRadius / kCell),
            height = static_cast<int>(kHeight / kCellHeight);
  const int climb = static_cast<int>(kClimb / kCellHeight), border = radius + 3,
            size = kTileCells + 2 * border;
  // Begins one border before the tile itself: for x = 1 that is (64 - 7) * 0.25 = 14.25 units from
  // the low end of the area.
  const glm::vec3 low =
      area.low + glm::vec3(x * kTileCells - border, 0, z * kTileCells - border) * kCell;
  const glm::vec3 high(low.x + size * kCell, area.high.y, low.z + size * kCell);

  rcHeightfield field;
  if (!rcCreateHeightfield(&context, field, size, size, &low.x, &high.x, kCell, kCellHeight))
    return {};
  const int corners = static_cast<int>(ground.corners.size()), count = corners / 3;
  std::vector<unsigned char> kinds(count, RC_NULL_AREA);
  rcMarkWalkableTriangles(&context, 45, &ground.corners[0].x, corners, ground.indices.data(), count,
                          kinds.data());
  rcRasterizeTriangles(&context, &ground.corners[0].x, corners, ground.indices.data(), kinds.data(),
                       count, field, 0);
  rcFilterWalkableLowHeightSpans(&context, height, field);

  rcCompactHeightfield compact;
  if (!rcBuildCompactHeightfield(&context, height, climb, field, compact)) return {};
  // Cut out before the erosion, so that walkers keep their radius from obstacles as they do from
  // the edges of the ground.
  for (const Volume& obstacle : obstacles) CutOut(context, obstacle, compact);
  rcContourSet contours;
  rcPolyMesh polygons;
  // Each step works on the result of the one before. A tile where nothing walkable is left comes
  // back empty, just like one that failed, and BakeAll leaves it out.
  if (!rcErodeWalkableArea(&context, radius, compact) || !rcBuildDistanceField(&context, compact) ||
      !rcBuildRegions(&context, compact, border, 16, 64) ||
      !rcBuildContours(&context, compact, 1.3f, 0, contours) ||
      !rcBuildPolyMesh(&context, contours, DT_VERTS_PER_POLYGON, polygons) || polygons.npolys == 0)
    return {};
  // Recast leaves the flags at 0, and the default dtQueryFilter passes only polygons that have a
  // flag set.
  std::fill_n(polygons.flags, polygons.npolys, 1);

  dtNavMeshCreateParams create{};
  create.verts = polygons.verts;
  create.vertCount = polygons.nverts;
  create.polys = polygons.polys;
  create.polyAreas = polygons.areas;
  create.polyFlags = polygons.flags;
  create.polyCount = polygons.npolys;
  create.nvp = polygons.nvp;
  create.walkableHeight = kHeight;
  create.walkableRadius = kRadius;
  create.walkableClimb = kClimb;
  create.tileX = x;
  create.tileY = z;
  std::memcpy(create.bmin, polygons.bmin, sizeof create.bmin);
  std::memcpy(create.bmax, polygons.bmax, sizeof create.bmax);
  // Ground at height 0 is stored with its top one cell up, at 0.25; the lower origin brings it
  // back to 0.
  create.bmin[1] -= kCellHeight;  // a flat face fills the whole cell above it
  create.cs = kCell;
  create.ch = kCellHeight;
  create.buildBvTree = true;
  unsigned char* data = nullptr;
  int bytes = 0;
  if (!dtCreateNavMeshData(&create, &data, &bytes)) return {};
  // Copied, because the block belongs to Detour's allocator and must go back through dtFree.
  std::vector<unsigned char> result(data, data + bytes);
  dtFree(data);
  return result;
}

// Needs at least one volume; Bake returns early without any.
Area AreaOf(const std::vector<Volume>& ground) {
  Area area = {BoundsOf(ground[0]).low, BoundsOf(ground[0]).high};
  for (const Volume& volume : ground) {
    area.low = glm::min(area.low, BoundsOf(volume).low);
    area.high = glm::max(area.high, BoundsOf(volume).high);
  }
  // Down to a whole cell: -0.6 becomes -0.75. Heights are counted from here, so they fall on
  // multiples of the cell height in the world too.
  area.low = glm::floor(area.low / kCellHeight) * kCellHeight;
  area.high.y += kHeight;
  return area;
}

std::vector<Tile> BakeAll(const std::vector<Volume>& ground, const std::vector<Volume>& obstacles) {
  const Area area = AreaOf(ground);
  Triangles floor;
  for (const Volume& volume : ground) floor.Add(volume);
  std::vector<Tile> tiles;
  // Rounded up, so that the rest gets a tile as well: 40 units / 16 = 2.5 gives 3 tiles.
  const glm::ivec3 count(glm::ceil((area.high - area.low) / (kTileCells * kCell)));
  for (int z = 0; z < count.z; ++z)
    for (int x = 0; x < count.x; ++x) {
      auto data = BakeTile(floor, obstacles, area, x, z);
      if (!data.empty()) tiles.push_back({x, z, std::move(data)});
    }
  return tiles;
}

// The cached file: its tiles one after another, and a fingerprint of them at the end.
std::filesystem::path FileFor(const std::filesystem::path& folder,
                              const std::vector<Volume>& ground,
                              const std::vector<Volume>& obstacles) {
  // Each sum is the seed of the next, and the count goes in too, so the same volume as ground or
  // as obstacle gives different names. The raw bytes are read: Volume has to stay plain data, as a
  // pointer in it would change the name from run to run.
  uint64_t sum = Fingerprint(&kFormat, sizeof kFormat);
  for (const auto* volumes : {&ground, &obstacles})
    sum = Fingerprint(volumes->data(), volumes->size() * sizeof(Volume), sum ^ volumes->size());
  return folder / fmt::format("walkable-{:016x}", sum);
}

void Write(const std::filesystem::path& file, const std::vector<Tile>& tiles) {
  std::string content;
  const auto put = [&](const void* data, size_t bytes) {
    content.append(static_cast<const char*>(data), bytes);
  };
  for (const Tile& tile : tiles) {
    // Of a fixed width, since Read takes the fields back in just this order and size: x, z, size,
    // then the bytes.
    const uint64_t size = tile.data.size();
    put(&tile.x, sizeof tile.x);
    put(&tile.z, sizeof tile.z);
    put(&size, sizeof size);
    put(tile.data.data(), size);
  }
  const uint64_t sum = Fingerprint(content.data(), content.size());
  put(&sum, sizeof sum);
  WriteCached(file, content);
}

std::vector<Tile> Read(const std::filesystem::path& file) {
  const std::string content = ReadFile(file).value_or("");
  uint64_t sum = 0;
  // Too short, or with a fingerprint that does not fit, the file counts as having no tiles, and
  // Bake makes them anew and writes it again.
  if (content.size() < sizeof sum) return {};
  const char *at = content.data(), *end = at + content.size() - sizeof sum;
  std::memcpy(&sum, end, sizeof sum);
  if (sum != Fingerprint(at, end - at)) return {};
  std::vector<Tile> tiles;
  while (at < end) {
    Tile& tile = tiles.emplace_back();
    uint64_t size;
    // Copied rather than cast: the data of the tile before may leave these numbers unaligned.
    std::memcpy(&tile.x, at, sizeof tile.x);
    std::memcpy(&tile.z, at + sizeof tile.x, sizeof tile.z);
    std::memcpy(&size, at + sizeof tile.x + sizeof tile.z, sizeof size);
    at += sizeof tile.x + sizeof tile.z + sizeof size;
    tile.data.assign(at, at + size);
    at += size;
  }
  return tiles;
}

float* Data(glm::vec3& v) { return &v.x; }
const float* Data(const glm::vec3& v) { return &v.x; }

}  // namespace

WalkableMesh::WalkableMesh()
    : mesh_(dtAllocNavMesh(), dtFreeNavMesh),
      query_(dtAllocNavMeshQuery(), dtFreeNavMeshQuery),
      filter_(std::make_unique<dtQueryFilter>()) {}
WalkableMesh::~WalkableMesh() = default;

std::unique_ptr<WalkableMesh> WalkableMesh::Bake(const std::vector<Volume>& ground,
                                                 const std::vector<Volume>& obstacles,
                                                 const std::filesystem::path& cacheFolder) {
  if (ground.empty()) return nullptr;
  std::vector<Tile> tiles;
  const auto file = FileFor(cacheFolder, ground, obstacles);
  if (!cacheFolder.empty()) tiles = Read(file);
  if (tiles.empty()) {
    tiles = BakeAll(ground, obstacles);
    if (tiles.empty()) return nullptr;
    if (!cacheFolder.empty()) Write(file, tiles);
  }

  std::unique_ptr<WalkableMesh> result(new WalkableMesh);
  dtNavMeshParams params{};
  // The cached file does not hold the origin. It has to be the same corner from which BakeAll laid
  // out the tiles, so it is worked out from the ground in the same way.
  const glm::vec3 low = AreaOf(ground).low;
  std::memcpy(params.orig, &low, sizeof params.orig);
  params.tileWidth = params.tileHeight = kTileCells * kCell;
  params.maxTiles = static_cast<int>(tiles.size());
  params.maxPolys = 1 << 10;
  result->mesh_->init(&params);
  size_t polygons = 0;
  for (const Tile& tile : tiles) {
    // With DT_TILE_FREE_DATA the mesh owns this block and releases it with dtFree, so it has to
    // come from dtAlloc.
    auto* data = static_cast<unsigned char*>(dtAlloc(tile.data.size(), DT_ALLOC_PERM));
    std::memcpy(data, tile.data.data(), tile.data.size());
    result->mesh_->addTile(data, static_cast<int>(tile.data.size()), DT_TILE_FREE_DATA, 0, nullptr);
  }
  // Tiles with 5, 3 and 7 polygons begin at 0, 5 and 8, and 15 is the total; polygon 2 of the
  // second tile then has index 7. A slot without a header adds nothing.
  for (int i = 0; i < result->mesh_->getMaxTiles(); ++i) {
    result->firstOfTile_.push_back(polygons);
    const dtMeshTile* tile = static_cast<const dtNavMesh&>(*result->mesh_).getTile(i);
    if (tile->header) polygons += tile->header->polyCount;
  }
  result->ways_.resize(polygons);
  // WaysTo may reach every polygon in one search, so the nodes grow with their number: 1000
  // polygons get 2000. Detour accepts no more than 65535.
  result->query_->init(result->mesh_.get(),
                       static_cast<int>(glm::clamp<size_t>(polygons * 2, 256, 65535)));
  return result;
}

// A number from 0 on without gaps, for the tables of ways. The polygon must be one of this mesh,
// not 0.
size_t WalkableMesh::IndexOf(Polygon polygon) const {
  unsigned salt, tile, index;
  mesh_->decodePolyId(polygon, salt, tile, index);
  return firstOfTile_[tile] + index;
}

Spot WalkableMesh::Nearest(glm::vec3 point) const {
  Spot spot;
  // A wider box is tried only when the smaller one held no polygon. If the widest holds none
  // either, the spot comes back with polygon 0, which callers have to check.
  for (float reach : kSearch) {
    const glm::vec3 extents(reach);
    query_->findNearestPoly(Data(point), Data(extents), filter_.get(), &spot.polygon,
                            Data(spot.position));
    if (spot.polygon) break;
  }
  return spot;
}

Spot WalkableMesh::Walk(const Spot& from, glm::vec3 to) const {
  Spot spot = from;
  dtPolyRef visited[16];
  int count = 0;
  query_->moveAlongSurface(from.polygon, Data(from.position), Data(to), filter_.get(),
                           Data(spot.position), visited, &count, 16);
  // The polygons come in the order of the move, so the last one is where it ended.
  if (count) spot.polygon = visited[count - 1];
  // Exactly on the line between two polygons it may find itself in neither, and stay or be thrown
  // back.
  const float missing = glm::distance(from.position, to);
  // It came no nearer. The target itself is then looked up, within 0.01 sideways but 1 up and
  // down, as its height may be off the ground. If that is no nearer either, the walker stays where
  // it was.
  if (missing > 0 && glm::distance(spot.position, to) >= missing) {
    const glm::vec3 here(0.01f, 1, 0.01f);
    Spot onLine;
    query_->findNearestPoly(Data(to), Data(here), filter_.get(), &onLine.polygon,
                            Data(onLine.position));
    spot = onLine.polygon && glm::distance(onLine.position, to) < missing ? onLine : from;
  }
  // moveAlongSurface does not follow the height of the ground, so it is set at the end.
  query_->getPolyHeight(spot.polygon, Data(spot.position), &spot.position.y);
  return spot;
}

// One length for a whole polygon, wherever in it the spot lies: good for comparing ways, too
// coarse for measuring them.
float WalkableMesh::WayFrom(const Spot& from, const Spot& goal) const {
  return WaysTo(goal)[IndexOf(from.polygon)].length;
}

int WalkableMesh::Crossed(const Spot& from, glm::vec3 to, Polygon* crossed) const {
  float part = 0, rim[3];
  int count = 0;
  query_->raycast(from.polygon, Data(from.position), Data(to), filter_.get(), &part, rim, crossed,
                  &count, kLongestWay);
  // raycast gives the share of the line up to a wall, 0.5 for half way, and a huge number if it
  // meets none. So 0 means that the line is blocked.
  return part > 1 ? count : 0;
}

bool WalkableMesh::LeadsNearer(const Spot& from, glm::vec3 to, const Spot& goal) const {
  Polygon crossed[kLongestWay];
  const int count = Crossed(from, to, crossed);
  const std::vector<Way>& ways = WaysTo(goal);
  // A blocked line has no polygons, and all_of would accept it, hence the test of count. The
  // start's own polygon is among those crossed and has exactly the length compared with, so equal
  // must pass.
  return count > 0 && std::all_of(crossed, crossed + count, [&](Polygon polygon) {
           return ways[IndexOf(polygon)].length <= WayFrom(from, goal);
         });
}

const std::vector<WalkableMesh::Way>& WalkableMesh::WaysTo(const Spot& goal) const {
  // A filled table is as long as the number of polygons, so empty means not yet asked for. It then
  // serves every goal in this polygon, with lengths measured from the place of the first one.
  std::vector<Way>& ways = ways_[IndexOf(goal.polygon)];
  if (!ways.empty()) return ways;
  ways.resize(ways_.size());
  std::vector<Polygon> reached(ways_.size()), parents(ways_.size());
  std::vector<float> lengths(ways_.size());
  int count = 0;
  // Searches outwards from the goal, so the parent of a polygon is the next one on the way to the
  // goal. The radius is meant to take in the whole mesh.
  query_->findPolysAroundCircle(goal.polygon, Data(goal.position), 1e6f, filter_.get(),
                                reached.data(), parents.data(), lengths.data(), &count,
                                static_cast<int>(reached.size()));
  for (int i = 0; i < count; ++i) ways[IndexOf(reached[i])] = {parents[i], lengths[i]};
  return ways;
}

bool WalkableMesh::HasWay(const Spot& from, const Spot& goal) const {
  if (!from.polygon || !goal.polygon) return false;
  // The goal's polygon has no next one, so whoever stands in it already is let through by the
  // first test.
  return from.polygon == goal.polygon || WaysTo(goal)[IndexOf(from.polygon)].next;
}

void WalkableMesh::Corners(const Spot& from, const Spot& goal, size_t most,
                           std::vector<glm::vec3>& corners) const {
  Polygon way[kLongestWay];
  // The ways between polygons go by the middles of their edges: some lead round a house to what is
  // next to it.
  if (Crossed(from, goal.position, way)) return corners.assign(1, goal.position);
  const std::vector<Way>& ways = WaysTo(goal);
  int length = 0;
  // Without a way only the start's polygon is collected, and the straight path then ends at its
  // point nearest to the goal. A way of more than 256 polygons is cut short likewise.
  for (Polygon at = from.polygon; at && length < kLongestWay; at = ways[IndexOf(at)].next) {
    way[length++] = at;
    if (at == goal.polygon) break;
  }
  // For most = 3 there is room for 4 points; the start is erased below, and up to 3 corners are
  // left.
  corners.resize(most + 1);  // the first one is the start
  int count = 0;
  query_->findStraightPath(Data(from.position), Data(goal.position), way, length, Data(corners[0]),
                           nullptr, nullptr, &count, static_cast<int>(corners.size()));
  corners.resize(count);
  if (count) corners.erase(corners.begin());
}

std::vector<glm::vec3> WalkableMesh::Vertices() const {
  std::vector<glm::vec3> vertices;
  for (int i = 0; i < mesh_->getMaxTiles(); ++i) {
    const dtMeshTile* tile = static_cast<const dtNavMesh&>(*mesh_).getTile(i);
    // A slot without a tile has no header. Each tile keeps its own vertices, so a place on the
    // seam of two tiles can appear twice.
    for (int v = 0; tile->header && v < tile->header->vertCount; ++v)
      vertices.emplace_back(tile->verts[v * 3], tile->verts[v * 3 + 1], tile->verts[v * 3 + 2]);
  }
  return vertices;
}
