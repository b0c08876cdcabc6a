// Everything that can be touched, found by place. It knows nothing of time: who touched whom
// from one step to the next is told by Contacts.
#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/physics/Volume.h"

class SceneObject;

struct Body {
  SceneObject* owner = nullptr;  // handed back by queries, never looked into
  uint32_t number = 0;  // the owner's creation number: bodies with the same one are one object
  Volume volume;
  uint8_t layer = 0;       // 0..31
  uint32_t also_on = 0;    // bits of further layers on which queries find it
  uint8_t tag = 0;         // 0..63
  bool solid = false;      // stops rays and characters
  bool character = false;  // characters do not stop each other
  bool swept = false;      // so fast that contacts look at its whole way since the last step
  bool listens = false;    // its owner wants to hear of contacts
  glm::vec3 before{0};     // centre at the end of the last step
  bool fresh = true;       // not yet there for contacts

  uint32_t Layers() const { return also_on | 1u << layer; }
};

// Names a body for as long as it is in the world, and nothing afterwards.
struct BodyId {
  uint32_t slot = 0, birth = 0;
  explicit operator bool() const { return birth != 0; }
  bool operator==(const BodyId&) const = default;
};

struct Filter {
  uint32_t layers = ~0u;
  uint64_t tags = ~0ull;
};

struct RayHit {
  SceneObject* object = nullptr;
  float distance = 0;
  glm::vec3 point{0};
};

class CollisionWorld {
 public:
  CollisionWorld();
  ~CollisionWorld();

  BodyId Add(const Body& body);
  void Remove(BodyId id);
  const Body* Find(BodyId id) const;  // none once it was removed
  void Move(BodyId id, const Volume& volume);
  void Change(BodyId id, const Body& body);  // anything else; it stays the same body

  // Answers come once per object, in the order in which the objects were made.
  void Touching(const Volume& volume, Filter filter, std::vector<SceneObject*>& found) const;

  // Solid bodies along a ray, near to far; none of those in which it starts.
  void Along(glm::vec3 from, glm::vec3 direction, float length, Filter filter,
             std::vector<RayHit>& hits) const;

  // How far a character gets that wants to go `way`, sliding along what is solid.
  glm::vec3 Slide(const Body& who, glm::vec3 way, Filter obstacles) const;

  // For Contacts: the bodies that look for contacts in the order of their objects, and whatever
  // may touch the bounds.
  std::vector<BodyId> Seekers() const;
  void Near(const Bounds& bounds, std::vector<BodyId>& found) const;
  void RememberPlaces();        // as those "before" the next step
  void BeginHere(BodyId body);  // its way
  void Admit(BodyId fresh);     // to contacts

 private:
  struct Shelf;
  struct Slot;
  Shelf& ShelfFor(const Body& body);
  void Store(uint32_t slot);
  void TakeOut(uint32_t slot);
  void SortByAge(std::vector<uint32_t>& slots) const;
  template <class F>
  void Visit(const Bounds& bounds, Filter filter, F visit) const;

  // Bodies of the same layers and tag share a tree: a search for heroes never walks through
  // zombies.
  std::vector<std::unique_ptr<Shelf>> shelves_;
  std::vector<Slot> slots_;
  std::vector<uint32_t> free_, seekers_;  // slots
  uint32_t births_ = 0;
};
