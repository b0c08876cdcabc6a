#include "engine/physics/CollisionWorld.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <algorithm>
#include <cassert>

namespace {

constexpr float kRoom = 0.5f;  // a body may move this far before its tree has to change

btVector3 ToBullet(glm::vec3 v) { return {v.x, v.y, v.z}; }
btDbvtVolume ToBullet(const Bounds& bounds) {
  return btDbvtVolume::FromMM(ToBullet(bounds.low), ToBullet(bounds.high));
}

// Calls `visit` with the number that was stored with each leaf.
template <class Visit>
struct Leaves : btDbvt::ICollide {
  explicit Leaves(Visit& visit) : visit(visit) {}
  void Process(const btDbvtNode* leaf) override { visit(static_cast<uint32_t>(leaf->dataAsInt)); }
  Visit& visit;
};

// The shortest horizontal way out of an upright obstacle; nothing when there is room.
glm::vec3 WayOut(const Volume& obstacle, glm::vec3 point, float radius) {
  point.y = obstacle.centre.y;
  const glm::vec3 local = (point - obstacle.centre) * obstacle.turn;
  const glm::vec2 side(local.x < 0 ? -1 : 1, local.z < 0 ? -1 : 1);
  const glm::vec2 out =
      glm::abs(glm::vec2(local.x, local.z)) - glm::vec2(obstacle.half.x, obstacle.half.z);
  const float room = radius + obstacle.radius;
  glm::vec2 push(0);
  if (out.x <= 0 && out.y <= 0) {
    push = out.x > out.y ? glm::vec2(room - out.x, 0) : glm::vec2(0, room - out.y);
  } else {
    const glm::vec2 away = glm::max(out, glm::vec2(0));
    const float distance = glm::length(away);
    if (distance >= room) return glm::vec3(0);
    push = away * ((room - distance) / distance);
  }
  const glm::vec3 world = obstacle.turn * glm::vec3(push.x * side.x, 0, push.y * side.y);
  return {world.x, 0, world.z};
}

}  // namespace

struct CollisionWorld::Shelf {
  uint32_t layers;
  uint8_t tag;
  btDbvt tree;
};

struct CollisionWorld::Slot {
  Body body;
  uint32_t birth = 0;  // 0: free
  Shelf* shelf = nullptr;
  btDbvtNode* leaf = nullptr;
};

CollisionWorld::CollisionWorld() = default;
CollisionWorld::~CollisionWorld() = default;

CollisionWorld::Shelf& CollisionWorld::ShelfFor(const Body& body) {
  for (const auto& shelf : shelves_)
    if (shelf->layers == body.Layers() && shelf->tag == body.tag) return *shelf;
  shelves_.push_back(std::make_unique<Shelf>());
  shelves_.back()->layers = body.Layers();
  shelves_.back()->tag = body.tag;
  return *shelves_.back();
}

void CollisionWorld::Store(uint32_t number) {
  Slot& slot = slots_[number];
  slot.shelf = &ShelfFor(slot.body);
  slot.leaf = slot.shelf->tree.insert(ToBullet(BoundsOf(slot.body.volume)), nullptr);
  slot.leaf->dataAsInt = static_cast<int>(number);
  if (slot.body.listens || slot.body.swept) seekers_.push_back(number);
}

void CollisionWorld::TakeOut(uint32_t number) {
  Slot& slot = slots_[number];
  slot.shelf->tree.remove(slot.leaf);
  if (slot.body.listens || slot.body.swept) std::erase(seekers_, number);
}

BodyId CollisionWorld::Add(const Body& body) {
  if (free_.empty()) {
    free_.push_back(static_cast<uint32_t>(slots_.size()));
    slots_.emplace_back();
  }
  const uint32_t number = free_.back();
  free_.pop_back();
  slots_[number].body = body;
  slots_[number].body.before = body.volume.centre;
  slots_[number].birth = ++births_;
  Store(number);
  return {number, births_};
}

void CollisionWorld::Remove(BodyId id) {
  if (!Find(id)) return;
  TakeOut(id.slot);
  slots_[id.slot].birth = 0;
  free_.push_back(id.slot);
}

const Body* CollisionWorld::Find(BodyId id) const {
  return id && slots_[id.slot].birth == id.birth ? &slots_[id.slot].body : nullptr;
}

void CollisionWorld::Move(BodyId id, const Volume& volume) {
  assert(Find(id));
  Slot& slot = slots_[id.slot];
  slot.body.volume = volume;
  btDbvtVolume bounds = ToBullet(BoundsOf(volume));
  slot.shelf->tree.update(slot.leaf, bounds, kRoom);
}

void CollisionWorld::Change(BodyId id, const Body& body) {
  assert(Find(id));
  TakeOut(id.slot);
  const Body old = slots_[id.slot].body;
  slots_[id.slot].body = body;
  slots_[id.slot].body.before = old.before;
  slots_[id.slot].body.fresh = old.fresh;
  Store(id.slot);
}

template <class F>
void CollisionWorld::Visit(const Bounds& bounds, Filter filter, F visit) const {
  static thread_local btNodeStack stack;
  const btDbvtVolume volume = ToBullet(bounds);
  Leaves<F> leaves(visit);
  for (const auto& shelf : shelves_)
    if (shelf->layers & filter.layers && filter.tags >> shelf->tag & 1)
      shelf->tree.collideTVNoStackAlloc(shelf->tree.m_root, volume, stack, leaves);
}

// Slots and trees remember bodies that are long gone: their order must never decide anything.
void CollisionWorld::SortByAge(std::vector<uint32_t>& slots) const {
  std::ranges::sort(slots, {}, [this](uint32_t number) {
    return std::pair(slots_[number].body.number, slots_[number].birth);
  });
}

void CollisionWorld::Touching(const Volume& volume, Filter filter,
                              std::vector<SceneObject*>& found) const {
  static thread_local std::vector<std::pair<uint32_t, SceneObject*>> answers;
  answers.clear();
  Visit(BoundsOf(volume), filter, [&](uint32_t number) {
    const Body& body = slots_[number].body;
    if (Gap(volume, body.volume) <= 0) answers.emplace_back(body.number, body.owner);
  });
  std::sort(answers.begin(), answers.end());
  found.clear();
  for (const auto& [number, owner] : answers)
    if (found.empty() || found.back() != owner) found.push_back(owner);
}

void CollisionWorld::Along(glm::vec3 from, glm::vec3 direction, float length, Filter filter,
                           std::vector<RayHit>& hits) const {
  hits.clear();
  const float size = glm::length(direction);
  if (size == 0) return;
  const glm::vec3 way = direction * (length / size);
  static thread_local std::vector<uint32_t> crossed;
  crossed.clear();
  auto note = [](uint32_t number) { crossed.push_back(number); };
  Leaves leaves(note);
  for (const auto& shelf : shelves_)
    if (shelf->layers & filter.layers && filter.tags >> shelf->tag & 1)
      btDbvt::rayTest(shelf->tree.m_root, ToBullet(from), ToBullet(from + way), leaves);
  SortByAge(crossed);

  const Volume point = Volume::Sphere(from, 0);
  for (uint32_t number : crossed) {
    const Body& body = slots_[number].body;
    if (!body.solid || Distance(body.volume, from) <= 0) continue;
    if (const auto part = FirstTouch(point, way, body.volume))
      hits.push_back({body.owner, *part * length, from + way * *part});
  }
  std::stable_sort(hits.begin(), hits.end(),
                   [](const RayHit& a, const RayHit& b) { return a.distance < b.distance; });
  for (size_t i = 0; i < hits.size(); ++i)  // of each object the nearest
    hits.erase(std::remove_if(hits.begin() + i + 1, hits.end(),
                              [&](const RayHit& hit) { return hit.object == hits[i].object; }),
               hits.end());
}

glm::vec3 CollisionWorld::Slide(const Body& who, glm::vec3 way, Filter obstacles) const {
  static thread_local std::vector<uint32_t> near;
  const Bounds body = BoundsOf(who.volume);
  const glm::vec3 reach = glm::abs(way) + who.volume.radius;
  near.clear();
  Visit({body.low - reach + glm::vec3(0, kStepHeight + reach.y, 0), body.high + reach}, obstacles,
        [&](uint32_t number) {
          const Body& other = slots_[number].body;
          if (!other.solid || other.character || other.number == who.number) return;
          const Bounds bounds = BoundsOf(other.volume);
          if (bounds.high.y > body.low.y + kStepHeight && bounds.low.y < body.high.y)
            near.push_back(number);
        });
  SortByAge(near);

  const float radius = who.volume.radius + glm::min(who.volume.half.x, who.volume.half.z);
  const auto pushOut = [&](glm::vec3& at) {  // tells how deep it was in something
    float deepest = 0;
    for (uint32_t number : near) {
      const glm::vec3 push = WayOut(slots_[number].body.volume, at, radius);
      at += push;
      deepest = glm::max(deepest, glm::length(push));
    }
    return deepest;
  };

  // Steps so short that none can pass through a wall; each ends outside of everything solid. Where
  // there is no such place, between two that are too close, it goes no deeper in than it was.
  constexpr float kTouches = 0.01f, kSame = 0.0001f;
  const int steps =
      near.empty() ? 1 : 1 + static_cast<int>(glm::length(way) / glm::max(radius * 0.5f, 0.05f));
  glm::vec3 at = who.volume.centre, aside = at;
  float stuck = glm::max(pushOut(aside), kTouches);
  for (int i = 0; i < steps; ++i) {
    glm::vec3 next = at + way / static_cast<float>(steps);
    float left = pushOut(next);
    for (int round = 1; round < 4 && left > 0; ++round) left = pushOut(next);
    if (left > stuck + kSame) break;
    at = next;
    stuck = glm::max(left, kTouches);
  }
  return at - who.volume.centre;
}

std::vector<BodyId> CollisionWorld::Seekers() const {
  static thread_local std::vector<uint32_t> sorted;
  sorted = seekers_;
  SortByAge(sorted);
  std::vector<BodyId> seekers;
  seekers.reserve(sorted.size());
  for (uint32_t number : sorted) seekers.push_back({number, slots_[number].birth});
  return seekers;
}

void CollisionWorld::Near(const Bounds& bounds, std::vector<BodyId>& found) const {
  found.clear();
  Visit(bounds, {}, [&](uint32_t number) { found.push_back({number, slots_[number].birth}); });
}

void CollisionWorld::RememberPlaces() {
  for (uint32_t number : seekers_) slots_[number].body.before = slots_[number].body.volume.centre;
}

void CollisionWorld::BeginHere(BodyId id) {
  if (!Find(id)) return;
  Body& body = slots_[id.slot].body;
  body.before = body.volume.centre;
}

void CollisionWorld::Admit(BodyId fresh) {
  if (Find(fresh)) slots_[fresh.slot].body.fresh = false;
}
