// Hit effects, bullets and map tiles are used again instead of being made anew: callers take an
// object by an element name and hand it back. Free objects die with the scene they were made in.
#pragma once
#include <deque>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "engine/object/SceneObject.h"
#include "engine/time/Routine.h"

class VesselPool {
 public:
  static VesselPool& Instance();
  Ref<Component> battle;  // the running one, which sets it

  // The object that was handed back first, or a new one under the parent, named as the element.
  // A hide time above 0 hands it back by itself, in game time, as long as the battle lasts.
  SceneObject* Instantiate(const std::string& element, const SceneObject* source,
                           SceneObject* parent, bool active = true, float hideTime = -1);
  SceneObject* Instantiate(const std::string& element, const SceneObject* source,
                           SceneObject* parent, vec3 position, const quat& rotation,
                           bool active = true, float hideTime = -1);
  SceneObject* Instantiate(const std::string& element, const SceneObject* source,
                           SceneObject* parent, vec3 position, vec3 forward, bool active = true,
                           float hideTime = -1);

  // Hides it and keeps it for the next caller. Without a name its own counts.
  void Destroy(SceneObject* object, const std::string& element = {});

 private:
  struct Place {
    vec3 position;
    quat rotation;
  };
  std::unordered_map<std::string, std::deque<Ref<SceneObject>>> m_Pools;
  std::unordered_set<Ref<SceneObject>> free_;                    // all that lie in the pools
  std::unordered_map<Ref<SceneObject>, RoutineHandle> pending_;  // will come back by themselves

  SceneObject* Take(const std::string& element, const SceneObject* source, SceneObject* parent,
                    const Place* place, bool active, float hideTime);
  Routine HandBack(Ref<SceneObject> object, float seconds);
};
