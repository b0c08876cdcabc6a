#include "engine/navigation/Crowd.h"

namespace {

constexpr float kNeighbourCell = 2;    // of the grid of neighbours
constexpr int kCells = 64;             // each way; the grid repeats itself beyond
constexpr int kStepsBetweenLooks = 6;  // about 0.1 s
constexpr float kSameGoal = 0.01f;
constexpr float kOneCorner = 1.5f;  // two that are nearer to each other
constexpr float kArrives = 0.4f;    // at a corner that it goes round
constexpr int kLooksWide = 12;      // so often it looks past one on its way
constexpr float kLookAhead = 0.3f;  // beyond its radius
constexpr float kMuchWider = 2;     // times: who is goes straight on, and the small make room
constexpr int kPatience = 64;       // steps: who is stuck tries another way so often,
constexpr float kStepsAround = 28;  // on one side, for each unit of its radius;
constexpr float kHeadway = 5;       // less than so many steps led nowhere

uint32_t CellAt(int x, int z) { return (x & (kCells - 1)) + (z & (kCells - 1)) * kCells; }
int Along(float v) { return static_cast<int>(std::floor(v / kNeighbourCell)); }

// Calls visit(cell) for every cell in which a disc can be in the way of one not much wider.
template <class Visit>
void VisitCells(const Walker& walker, Visit visit) {
  const glm::vec3 p = walker.spot.position;
  const float reach = walker.radius * (1 + kMuchWider) + kLookAhead;
  for (int z = Along(p.z - reach); z <= Along(p.z + reach); ++z)
    for (int x = Along(p.x - reach); x <= Along(p.x + reach); ++x) visit(CellAt(x, z));
}

glm::vec2 Flat(glm::vec3 v) { return {v.x, v.z}; }
float FlatLength(glm::vec3 v) { return std::sqrt(v.x * v.x + v.z * v.z); }

// Past the outside of the turn; less far out where its way hardly turns. Never twice from the same
// ground: between two ways of one length it could go to and fro for ever.
bool GoesWide(Walker& walker, const WalkableMesh& mesh, glm::vec3 next) {
  constexpr float kTurns = .35f;  // radians
  const float left = mesh.WayFrom(walker.spot, walker.goal);
  if (walker.wide == 0 && left >= walker.wideFrom) return false;
  const glm::vec3 in = walker.corner - walker.position, out = next - walker.corner;
  const float inLength = FlatLength(in), outLength = FlatLength(out);
  if (inLength < walker.fromCorners / 2 || outLength < kSameGoal) return false;
  const glm::vec3 outside = in / inLength - out / outLength;
  const glm::vec3 wide =
      walker.corner + outside * (walker.fromCorners / std::max(FlatLength(outside), kTurns));
  if (!mesh.LeadsNearer(walker.spot, wide, walker.goal)) return false;
  walker.corner = wide;
  walker.wideFrom = left;
  return true;
}

// Just before a corner it sees past it already. Would it take the straight way from there, it would
// cut the corner like all others.
bool GoesOnWide(Walker& walker, const WalkableMesh& mesh) {
  constexpr float kNear = 4;
  const float left = FlatLength(walker.corner - walker.position);
  if (walker.wide == 0 || left > kNear) return false;
  const bool goesOn = left > kArrives &&
                      left < FlatLength(walker.goal.position - walker.position) &&
                      mesh.LeadsNearer(walker.spot, walker.corner, walker.goal);
  walker.wide = goesOn ? walker.wide - 1 : 0;
  return walker.wide > 0;
}

void LookForCorner(Walker& walker, const WalkableMesh& mesh) {
  static thread_local std::vector<glm::vec3> corners;
  walker.seenFrom = walker.spot.polygon;
  walker.look = kStepsBetweenLooks;
  if (GoesOnWide(walker, mesh)) return;
  mesh.Corners(walker.spot, walker.goal, 3, corners);
  // A corner it stands on is behind it already.
  const size_t next =
      corners.size() > 1 && FlatLength(corners[0] - walker.position) < 0.05f ? 1 : 0;
  walker.corner = corners.empty() ? walker.goal.position : corners[next];
  walker.isLastCorner =
      corners.empty() || FlatLength(walker.corner - walker.goal.position) < kSameGoal;
  size_t after = next + 1;  // round the end of a wall two of them are one
  if (after + 1 < corners.size() && FlatLength(corners[after] - walker.corner) < kOneCorner)
    after++;
  const bool turns = walker.fromCorners > 0 && after < corners.size();
  walker.wide = turns && GoesWide(walker, mesh, corners[after]) ? kLooksWide : 0;
}

// What it does of a step now that it still goes its old way; before its goal it slows down. Who
// stands sets off at once.
glm::vec2 Swing(const Walker& walker, glm::vec2 step, glm::vec2 carried, float left,
                float seconds) {
  if (walker.isLastCorner) {
    const float most = left * seconds / std::max(seconds, 2 * walker.inertia);
    if (const float size = glm::length(step); size > most) step *= most / size;
  }
  constexpr float kStands = 1;
  if (glm::length(carried) < kStands * seconds) return step;
  return glm::mix(step, carried, std::exp(-seconds / walker.inertia));
}

}  // namespace

void Walker::GoTo(const WalkableMesh& mesh, glm::vec3 point) {
  if (goal.polygon && point == asked) return;
  asked = point;
  const Spot next = mesh.Nearest(point);
  if (next.polygon != goal.polygon)
    look = 0, wideFrom = kAnywhere;
  else if (isLastCorner)
    corner = next.position;  // it sees its goal: straight on
  goal = next;
}

bool Walker::Seat(const WalkableMesh& mesh) {
  if (spot.polygon && position == spot.position) return true;
  spot = mesh.Nearest(position);
  look = 0;
  return spot.polygon;
}

void Walker::MoveTo(const WalkableMesh* newMesh) {
  const bool goes = goal.polygon;
  spot = goal = {};
  if (newMesh && goes) GoTo(*newMesh, asked);
}

void Crowd::SortIntoCells(const std::vector<Walker*>& walkers) {
  firstOf_.assign(kCells * kCells + 1, 0);
  for (const Walker* walker : walkers)
    if (walker->radius > 0 && walker->spot.polygon)
      VisitCells(*walker, [&](uint32_t cell) { ++firstOf_[cell]; });
  uint32_t sum = 0;
  for (uint32_t& first : firstOf_) first = sum += first;
  discs_.resize(sum);
  for (uint32_t i = static_cast<uint32_t>(walkers.size()); i-- > 0;) {
    const Walker& w = *walkers[i];
    if (w.radius > 0 && w.spot.polygon)
      VisitCells(w, [&](uint32_t cell) {
        discs_[--firstOf_[cell]] = {Flat(w.spot.position), Flat(w.velocity), w.radius, i};
      });
  }
}

void Crowd::FindNeighbours(const Walker& walker, uint32_t number, float reach) {
  near_.clear();
  const glm::vec2 at = Flat(walker.position);
  const uint32_t cell = CellAt(Along(at.x), Along(at.y));
  for (uint32_t i = firstOf_[cell]; i < firstOf_[cell + 1]; ++i) {
    const Disc& disc = discs_[i];
    const float room = walker.radius + disc.radius + reach;
    const glm::vec2 apart = disc.at - at;
    if (glm::dot(apart, apart) < room * room && disc.walker != number &&
        disc.radius * kMuchWider >= walker.radius)
      near_.push_back(disc);
  }
}

// What is left of a step when it runs into nobody: up to those who stand, and up to the middle
// between two who walk. Two who overlap part slowly.
glm::vec2 Crowd::GiveWay(const Walker& walker, glm::vec2 step, float seconds) const {
  const glm::vec2 at = Flat(walker.position);
  for (int round = 0; round < 2; ++round)
    for (const Disc& disc : near_) {
      glm::vec2 towards = disc.at - at;
      float distance = glm::length(towards);
      if (distance < 0.001f) {  // on the same point: each in a direction of its own
        const float angle = static_cast<float>(disc.walker) * 2.4f;
        towards = {std::cos(angle), std::sin(angle)};
        distance = 1;
      }
      towards /= distance;
      const float gap = distance - walker.radius - disc.radius;
      const bool stands = disc.velocity == glm::vec2(0);
      const float room = gap < 0 ? gap * 0.2f
                         : stands
                             ? gap
                             : gap / 2 + std::max(0.0f, glm::dot(disc.velocity, towards)) * seconds;
      const float tooFar = glm::dot(step, towards) - room;
      if (tooFar > 0) step -= towards * tooFar;
    }
  return step;
}

glm::vec2 Crowd::StepOf(Walker& walker, uint32_t number, glm::vec2 step, float seconds) {
  const float most = walker.speed * seconds;
  FindNeighbours(walker, number, std::min(2 * most, kLookAhead));
  if (near_.empty()) return step;
  glm::vec2 free = GiveWay(walker, step, seconds);
  if (walker.around == 0 && glm::dot(free, free) < most * most * 0.1f &&
      (steps_ + number * 7) % kPatience == 0) {
    // On the side that led it on; else by chance: a wall may be on one.
    if (walker.side == 0 || FlatLength(walker.position - walker.aroundFrom) < most * kHeadway)
      walker.side = ((number + 1) * 2654435761u ^ steps_ * 40503u) >> 13 & 1 ? 1 : -1;
    walker.aroundFrom = walker.position;
    walker.around = static_cast<uint8_t>(std::min(kStepsAround * walker.radius, 1.f * kPatience));
  }
  if (walker.around > 0) {
    --walker.around;
    free = GiveWay(walker, step * 0.3f + glm::vec2(step.y, -step.x) * walker.side, seconds);
  }
  const float size = glm::length(free);
  return size > most ? free * (most / size) : free;
}

void Crowd::Step(const WalkableMesh& mesh, const std::vector<Walker*>& walkers, float seconds) {
  for (Walker* walker : walkers)
    if (walker->Seat(mesh)) walker->position = walker->spot.position;
  SortIntoCells(walkers);
  ++steps_;

  for (uint32_t i = 0; i < walkers.size(); ++i) {
    Walker& walker = *walkers[i];
    const glm::vec2 carried = Flat(walker.velocity) * seconds;
    walker.velocity = walker.heading = glm::vec3(0);  // the others still see the old one
    if (!walker.spot.polygon || !walker.goal.polygon || walker.speed <= 0) continue;
    const float most = walker.speed * seconds;
    if (walker.look == 0 || walker.seenFrom != walker.spot.polygon ||
        (!walker.isLastCorner && FlatLength(walker.corner - walker.position) < most))
      LookForCorner(walker, mesh);
    else
      --walker.look;

    const glm::vec3 way = walker.corner - walker.position;
    const float length = FlatLength(way),
                left = walker.isLastCorner ? length - walker.stoppingDistance : length;
    if (left <= 0.001f) continue;
    walker.heading = glm::vec3(way.x, 0, way.z) / length;
    glm::vec2 step = Flat(walker.heading) * std::min(most, left);
    if (walker.inertia > 0) step = Swing(walker, step, carried, left, seconds);
    if (walker.radius > 0) step = StepOf(walker, i, step, seconds);
    const Spot next = mesh.Walk(walker.spot, walker.position + glm::vec3(step.x, 0, step.y));
    walker.velocity = (next.position - walker.position) / seconds;
    walker.spot = next;
    walker.position = next.position;
  }
}
