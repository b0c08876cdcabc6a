// Who touches whom, from one physics step to the next. One contact per pair of objects, however
// many bodies they have, and only where one of the two listens.
#pragma once
#include <functional>
#include <unordered_map>

#include "engine/physics/CollisionWorld.h"

enum class Contact { Enter, Stay, Exit };

class Contacts {
 public:
  using Tell = std::function<void(Contact, SceneObject&, SceneObject&)>;

  explicit Contacts(CollisionWorld& world) : world_(world) {}

  // Partings first, then touches in the order of creation; those of a swept body as it meets them.
  // Who is removed on the way is not told of any more, and a pair of which one was removed never
  // "parts".
  void Step(const Tell& tell);

 private:
  struct Touch {
    BodyId seeker, other;
    float when;  // part of the seeker's way
  };
  struct Pair {
    BodyId a, b;
    uint32_t step = 0;
  };
  using Key = uint64_t;
  void Seek(BodyId id);
  void TellPartings(const Tell& tell);

  CollisionWorld& world_;
  std::unordered_map<Key, Pair> pairs_;
  uint32_t step_ = 0;
  // Of the present step; they keep their memory.
  std::vector<BodyId> near_;
  std::vector<Touch> touches_;
  std::vector<std::pair<Touch, Contact>> news_;
  std::vector<std::pair<Key, Pair>> parted_;
};
