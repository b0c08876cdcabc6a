// Who is where. Every object is answered once, however many colliders it has, in the order in
// which the objects were made; places count as they were last written. Objects that are hidden,
// destroyed or whose collider is off are not found.
//
//   std::vector<SceneObject*> found;
//   Physics::Sphere(object->Position(), 20, {"Player", "DefenseTower"}, found);
//
// Ask for tags or layers where you can: then a search for heroes costs the same in a horde of
// thousands.
#pragma once
#include <initializer_list>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/object/Math.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/physics/Layers.h"

class Collider;

class Who {  // layers, or tags
 public:
  Who(uint32_t layers) { filter_.layers = layers; }
  Who(const char* tag) : Who({tag}) {}
  Who(std::initializer_list<const char*> tags);

 private:
  friend class Physics;
  Filter filter_;
};

class Physics {
 public:
  using Found = std::vector<SceneObject*>;
  static void Sphere(vec3 centre, float radius, Who who, Found& found);
  static void Box(vec3 centre, vec3 half, const quat& rotation, Who who, Found& found);

  // Rays meet what is solid, but nothing in which they start.
  static std::optional<RayHit> Ray(vec3 from, vec3 direction, float length = 1000,
                                   Who who = kAllLayers);
  static std::vector<RayHit> RayAll(vec3 from, vec3 direction, float length = 1000,
                                    Who who = kAllLayers);  // near to far

 private:
  friend class Collider;
  friend class CharacterCapsule;
  friend class Navigation;
  friend class Who;
  friend struct PhysicsTurns;
  static uint8_t TagNumber(std::string_view tag);
  static void Add(Collider& collider);
  static void Remove(Collider& collider);
  static const CollisionWorld& Bodies();  // with all places as they are now
  static void Remake(Collider& collider);
  static void Answer(const Volume& volume, Who who, Found& found);
  static void NotePlaces();
  static void BeginFrame();
  static void Step();
  static inline uint32_t sceneryChanges = 0;  // ground or an obstacle came or went
  static void Scenery(std::vector<Volume>& ground, std::vector<Volume>& obstacles);
};
