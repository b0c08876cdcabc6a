/*
 * Lends out scene objects by element name and takes them back. The Instantiate overloads end in
 * Take, which pops the front of the element's queue or makes an object; Destroy hides it and puts
 * it at the back. free_ mirrors what lies in the queues, so that a second return is noticed, and
 * pending_ holds the timers of lent objects that come back by themselves.
 */
#include "game/foundation/effects/VesselPool.h"

#include "engine/object/World.h"
#include "engine/platform/Log.h"

VesselPool& VesselPool::Instance() {
  static VesselPool pool;
  return pool;
}

SceneObject* VesselPool::Instantiate(const std::string& element, const SceneObject* source,
                                     SceneObject* parent, bool active, float hideTime) {
  return Take(element, source, parent, nullptr, active, hideTime);
}

SceneObject* VesselPool::Instantiate(const std::string& element, const SceneObject* source,
                                     SceneObject* parent, vec3 position, const quat& rotation,
                                     bool active, float hideTime) {
  const Place place{position, rotation};
  return Take(element, source, parent, &place, active, hideTime);
}

SceneObject* VesselPool::Instantiate(const std::string& element, const SceneObject* source,
                                     SceneObject* parent, vec3 position, vec3 forward, bool active,
                                     float hideTime) {
  SceneObject* object = Instantiate(element, source, parent, position, kNoTurn, active, hideTime);
  object->SetForward(forward);
  return object;
}

SceneObject* VesselPool::Take(const std::string& element, const SceneObject* source,
                              SceneObject* parent, const Place* place, bool active,
                              float hideTime) {
  auto& pool = m_Pools[element];
  while (!pool.empty() && !pool.front()) {  // it went with its scene
    free_.erase(pool.front());
    pool.pop_front();
    std::erase_if(pending_, [](const auto& entry) { return !entry.first; });
    Debug("VesselPool", "<color=red>无法使用0</color>");
  }
  SceneObject* object = nullptr;
  if (pool.empty()) {
    object = place ? World::Instantiate(source, place->position, place->rotation, parent)
                   : World::Instantiate(source, parent);
    // Destroy without an element finds the queue by this name.
    object->name = element;
  } else {
    // Parent and source count for new objects alone: a reused one isn't moved to the given parent,
    // and without a place it isn't moved at all.
    object = pool.front();
    free_.erase(pool.front());
    pool.pop_front();
    if (place) {
      object->SetPosition(place->position);
      object->SetRotation(place->rotation);
    }
  }
  object->Show(active);
  if (battle && hideTime > 0) pending_[object] = battle->StartRoutine(HandBack(object, hideTime));
  return object;
}

void VesselPool::Destroy(SceneObject* object, const std::string& element) {
  // A second push would lend one object to two callers.
  if (!object || !free_.insert(object).second) return;  // handed back already
  if (const auto pending = pending_.find(object); pending != pending_.end()) {
    pending->second.Stop();  // it counted for this use alone
    pending_.erase(pending);
  }
  m_Pools[element.empty() ? object->name : element].push_back(object);
  object->Show(false);
}

Routine VesselPool::HandBack(Ref<SceneObject> object, float seconds) {
  co_await Seconds(seconds);
  // Before Destroy, which would otherwise find this entry and stop the very routine that is
  // calling it.
  pending_.erase(object);
  if (object) Destroy(object);
}
