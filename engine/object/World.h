// The running scene: its objects, and the frame that keeps them going.
#pragma once
#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Component.h"

// The places in the frame where the engine's systems take their turn.
enum class Phase {
  Input,
  Agents,
  Contacts,
  Animators,
  Layouts,  // before tweens read where they start, and again after them
  Tweens,
  Cameras,
  SceneChanged,
  Shown,  // after any callback that showed an object, before that object can move by itself
  Count
};

class World {
 public:
  // One frame. Always this order: input, Started, agents, physics steps with contacts, Update,
  // routines and calls, animators, layouts, tweens, cameras, LateUpdate, destruction, scene change.
  static void Step(float realSeconds = Time::kFrame / Time::Speed());
  static bool AtPhase(Phase phase, void (*turn)());  // for systems, while the program starts

  // Objects
  static SceneObject* New(std::string_view name, SceneObject* parent = nullptr);  // an empty one
  static Maybe<SceneObject> Find(std::string_view path);   // first visible one in document order
  static SceneObject* FirstWithTag(std::string_view tag);  // visible ones only
  static std::vector<SceneObject*> AllWithTag(std::string_view tag);
  template <class T>
  static std::vector<T*> All(bool hiddenToo = false);  // in creation order
  template <class T>
  static T* First();
  static const std::vector<SceneObject*>& Roots();

  // Copies of a template or of a live object. References inside the tree point into the copy.
  static SceneObject* Instantiate(const SceneObject* source,
                                  SceneObject* parent = nullptr);  // authored local place
  static SceneObject* Instantiate(const SceneObject* source, vec3 position,
                                  const quat& rotation = kNoTurn, SceneObject* parent = nullptr);
  static SceneObject* CopyTemplate(const SceneObject* source);  // stays outside the world

  // At once every Ref to it, or to anything below it, is null.
  static void Destroy(SceneObject* object);
  static void Destroy(Component* component);
  static void Destroy(SceneObject* object, float seconds);  // game time, also while hidden

  // Scenes: the change happens at the end of the frame.
  static void LoadScene(std::string name);
  static const std::string& SceneName();
  // Set by engine/content. False: no such scene.
  static inline bool (*buildScene)(const std::string& name) = nullptr;

  static void Reset();  // destroys everything, also what outlives scene changes: between tests

  // Calls a component's callback. An exception ends this callback alone, and the log tells whose.
  template <class F>
  static bool Guard(const Component& component, const char* what, F call) {
    try {
      call();
      return true;
    } catch (const std::exception& error) {
      Report(component, what, error.what());
      return false;
    }
  }
  static void Report(const Component& component, const char* what, const char* error);

  // Objects with reportsMoves that have moved since the last call.
  static void TakeMoved(std::vector<SceneObject*>& moved);

  // For content loaders: no callback runs until the whole tree is built and Wake is called.
  static SceneObject* NewSilent(std::string_view name, SceneObject* parent);
  static Component* AddSilent(SceneObject* object, const ClassInfo& info);
  static void Wake(const std::vector<SceneObject*>& roots);

 private:
  friend class SceneObject;
  friend class Component;
  static void ShowComponent(Component& component);
  static void HideComponent(Component& component);
  static SceneObject* CopyTree(const SceneObject* source);
  static SceneObject* CopyInto(SceneObject* parent, const SceneObject* source);
  static void Insert(SceneObject* object);
  static void SetVisible(SceneObject* object, bool visible);
  static void IndexTag(SceneObject* object);
  static void StartWaiting();
  static std::vector<SceneObject*>& MovedOnes();
  static void RemoveDestroyed();
  static void Clear(bool keptToo);
  static void ChangeScene();
  static void Kill(SceneObject* object);
  static const std::vector<Component*>& ComponentsAlive();
};

template <class T>
std::vector<T*> World::All(bool hiddenToo) {
  std::vector<T*> found;
  for (Component* c : ComponentsAlive())
    if (!c->IsGone() && c->Is<T>() && (hiddenToo || c->object->IsVisible()))
      found.push_back(static_cast<T*>(c));
  return found;
}
template <class T>
T* World::First() {
  for (Component* c : ComponentsAlive())
    if (!c->IsGone() && c->object->IsVisible() && c->Is<T>()) return static_cast<T*>(c);
  return nullptr;
}
