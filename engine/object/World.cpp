/*
 * Runs the frame and the life of objects from creation to deletion. Step calls started, visible
 * components and the registered phase turns in a fixed order, then deletes what was destroyed and
 * last changes the scene. Objects are built silently, as new ones or copies; Wake makes them known
 * and calls Created, then Enabled, and StartWaiting calls Started later. Destroying only marks and
 * queues, so pointers held by running loops stay readable until RemoveDestroyed frees the memory.
 */
#include "engine/object/World.h"

#include <algorithm>
#include <array>
#include <unordered_map>

#include "engine/platform/Log.h"
#include "engine/platform/SaveFiles.h"

namespace {

struct Delayed {
  double due;
  Ref<SceneObject> object;
};

std::vector<SceneObject*> roots;
std::vector<Component*> alive;                             // all components, in creation order
std::vector<Component*> updating, lateUpdating, stepping;  // those with the callback
std::vector<Ref<Component>> waiting;                       // for Started
std::vector<SceneObject*> destroyed, moved;
std::vector<Component*> destroyedComponents;
std::vector<Delayed> delayed;
std::unordered_map<std::string, std::vector<SceneObject*>> tagged;

std::string sceneName, nextScene;
double stepTime = 0;  // game time not yet used by physics steps

std::vector<void (*)()>& TurnsAt(Phase phase) {
  // Made on first use, so AtPhase works even from initialisers that run before this file's own
  // globals exist.
  static auto* turns = new std::array<std::vector<void (*)()>, static_cast<size_t>(Phase::Count)>;
  return (*turns)[static_cast<size_t>(phase)];
}

bool someShown = false;  // since Phase::Shown

void NoteShown() {
  // The flag is cleared first: what a turn shows is then noted for the next call.
  if (!std::exchange(someShown, false)) return;
  for (auto turn : TurnsAt(Phase::Shown)) turn();
}

void Take(Phase phase) {
  NoteShown();
  for (auto turn : TurnsAt(phase)) turn();
}

template <class T>
void DropGone(std::vector<T*>& all) {
  std::erase_if(all, [](T* one) { return one->IsGone(); });
}

// Every component of these trees, parents first, in document order.
void Collect(SceneObject* object, std::vector<Component*>& found) {
  found.insert(found.end(), object->Components().begin(), object->Components().end());
  for (int i = 0; i < object->ChildCount(); i++) Collect(object->Child(i), found);
}

bool IsOlder(const Component& a, const Component& b) {
  // Needs components that still stand in their object's list. One of object 3 comes before one of
  // object 7, and those of the same object follow its own order.
  if (a.object != b.object) return a.object->Number() < b.object->Number();
  const std::vector<Component*>& both = a.object->Components();
  return std::ranges::find(both, &a) < std::ranges::find(both, &b);
}

// The first name may lie at any depth, but a hidden object closes its whole branch. For "A/B" each
// visible A is tried until one has a visible B; an empty rest gives A itself.
SceneObject* FindVisible(const std::vector<SceneObject*>& among, std::string_view name,
                         std::string_view rest) {
  for (SceneObject* object : among) {
    if (!object->IsVisible()) continue;
    if (object->name == name) {
      SceneObject* found = object->Child(rest);
      if (found && found->IsVisible()) return found;
    }
    if (SceneObject* found = FindVisible(object->Children(), name, rest)) return found;
  }
  return nullptr;
}

}  // namespace

// ------------------------------------------------------------------------------------- frame
void World::Step(float realSeconds) {
  const SavesTogether saves;
  Time::frame++;
  // A hang of two seconds counts as 0.1, which also limits how many physics steps the loop below
  // has to catch up on.
  Time::unscaledDelta = std::min(realSeconds, 0.1f);
  Time::delta = Time::unscaledDelta * Time::scale;
  Time::paused = Time::scale == 0;
  Time::now += Time::delta;
  Time::unscaledNow += Time::unscaledDelta;

  Take(Phase::Input);
  StartWaiting();
  if (!Time::paused) {
    Take(Phase::Agents);
    // Time left over is carried to the next frame: if the step were 0.02, a frame of 0.05 would
    // run two and leave 0.01. The small tolerance keeps rounding from putting off a step that is
    // due.
    for (stepTime += Time::delta; stepTime >= Time::kStep - 1e-6; stepTime -= Time::kStep) {
      StartWaiting();
      // Callbacks may add to the list, so it is read by index and only up to its old size;
      // newcomers wait for the next pass. Nothing leaves it before RemoveDestroyed.
      for (size_t i = 0, n = stepping.size(); i < n; i++) {
        NoteShown();
        Component& c = *stepping[i];
        if (!c.IsGone() && c.started_ && c.IsRunning())
          Guard(c, "PhysicsStep", [&] { c.PhysicsStep(); });
      }
      Scheduler::RunSteps();
      Take(Phase::Contacts);
    }
  }
  StartWaiting();
  for (size_t i = 0, n = updating.size(); i < n; i++) {
    NoteShown();
    Component& c = *updating[i];
    if (c.IsGone() || !c.started_ || !c.IsRunning() || (Time::paused && !c.GoesOnInPause()))
      continue;
    Guard(c, "Update", [&] { c.Update(); });
  }
  if (!Time::paused) Scheduler::RunDue();
  Scheduler::RunReal();
  Take(Phase::Animators);
  Take(Phase::Layouts);
  Take(Phase::Tweens);
  // A second time, because tweens may have changed what the layouts arrange, and before the
  // cameras take their turn.
  Take(Phase::Layouts);
  Take(Phase::Cameras);
  for (size_t i = 0, n = lateUpdating.size(); i < n; i++) {
    Component& c = *lateUpdating[i];
    if (c.IsGone() || !c.started_ || !c.IsRunning() || (Time::paused && !c.GoesOnInPause()))
      continue;
    Guard(c, "LateUpdate", [&] { c.LateUpdate(); });
  }
  // Counts game time and stands still in a pause. An object that went earlier comes as null, which
  // Destroy ignores.
  for (size_t i = 0; i < delayed.size() && !Time::paused; i++)
    if (delayed[i].due <= Time::now + 0.0001) Destroy(delayed[i].object.get());
  std::erase_if(delayed, [](const Delayed& one) { return !one.object; });
  RemoveDestroyed();
  // No component loop is running any more, so the old scene can be freed here.
  if (!nextScene.empty()) ChangeScene();
}

bool World::AtPhase(Phase phase, void (*turn)()) {
  TurnsAt(phase).push_back(turn);
  return true;
}

void World::StartWaiting() {
  std::vector<Ref<Component>> now;
  now.swap(waiting);
  // IsOlder reads through both refs, so empty ones have to go before the sort.
  std::erase_if(now, [](const Ref<Component>& one) { return !one; });
  std::stable_sort(now.begin(), now.end(), [](const Ref<Component>& a, const Ref<Component>& b) {
    return IsOlder(*a, *b);
  });
  for (const Ref<Component>& one : now) {
    Component* c = one.get();
    if (!c || c->started_ || !c->shown_)
      continue;  // hidden again: it waits for the next time it is shown
    // A component shown, hidden and shown again before its start waits twice; the flag lets only
    // the first entry call Started.
    c->started_ = true;
    Guard(*c, "Started", [&] { c->Started(); });
  }
}

void World::Report(const Component& component, const char* what, const char* error) {
  Error(component.Where(), "{} failed: {}", what, error);
}

// ----------------------------------------------------------------------------------- objects
SceneObject* World::NewSilent(std::string_view name, SceneObject* parent) {
  if (parent) parent->MustLive();
  auto* object = new SceneObject(std::string(name));
  // Without a parent it is in no list yet: the caller holds it until Wake or Attach puts it among
  // the roots.
  if (parent) object->Attach(parent);
  return object;
}

SceneObject* World::New(std::string_view name, SceneObject* parent) {
  SceneObject* object = NewSilent(name, parent);
  if (!parent) roots.push_back(object);
  Wake({object});
  return object;
}

Component* World::AddSilent(SceneObject* object, const ClassInfo& info) {
  object->MustLive();
  if (!info.make) {
    Error(object->Path(), "{} is only a base class", info.name);
    return nullptr;
  }
  Component* component = info.make();
  component->class_ = &info;
  component->object = object;
  object->components_.push_back(component);
  if (object->inWorld_) Insert(object);
  return component;
}

// Makes a tree known to the world; may be called again when components were added.
void World::Insert(SceneObject* object) {
  if (!object->inWorld_) {
    object->inWorld_ = true;
    IndexTag(object);
  }
  for (Component* c : object->components_) {
    // AddSilent sends whole objects through here again; without this check their older components
    // would be listed, and called, twice.
    if (c->known_) continue;
    c->known_ = true;
    alive.push_back(c);
    if (c->class_->callbacks & kUpdate) updating.push_back(c);
    if (c->class_->callbacks & kLateUpdate) lateUpdating.push_back(c);
    if (c->class_->callbacks & kPhysicsStep) stepping.push_back(c);
  }
  for (SceneObject* child : object->children_) Insert(child);
}

// Works in rounds over all the trees: visibility first, then each Created, then each Enabled, so
// no Enabled of this round runs before the others' Created. Callbacks may destroy or hide others,
// hence isFresh is asked again each time. created_ lets a tree be woken repeatedly with one
// Created per component.
void World::Wake(const std::vector<SceneObject*>& tops) {
  for (SceneObject* top : tops) {
    if (!top->parent_ && std::find(roots.begin(), roots.end(), top) == roots.end())
      roots.push_back(top);
    Insert(top);
  }
  std::vector<Component*> components;
  const auto mark = [](auto& self, SceneObject* object) -> void {
    object->visible_ = object->on_ && (!object->parent_ || object->parent_->visible_);
    object->shownIn_ = SceneObject::step_;
    for (SceneObject* child : object->children_) self(self, child);
  };
  for (SceneObject* top : tops) {
    mark(mark, top);
    Collect(top, components);
  }
  const auto isFresh = [](Component* c) { return !c->IsGone() && c->object->visible_; };
  for (Component* c : components) {
    if (!isFresh(c) || c->created_) continue;
    c->created_ = true;
    Guard(*c, "Created", [&] { c->Created(); });
  }
  for (Component* c : components)
    if (isFresh(c) && c->enabled_) ShowComponent(*c);
}

void World::SetVisible(SceneObject* object, bool visible) {
  if (object->visible_ == visible) return;
  if (visible) return Wake({object});
  std::vector<Component*> components;
  Collect(object, components);
  const auto mark = [](auto& self, SceneObject* one) -> void {
    one->visible_ = false;
    for (SceneObject* child : one->children_) self(self, child);
  };
  // The whole tree is marked hidden before the first callback; a component whose object a callback
  // has shown again is skipped below.
  mark(mark, object);
  for (Component* c : components) {
    if (c->IsGone() || c->object->visible_) continue;
    HideComponent(*c);
    Scheduler::StopRoutines(*c, {});
    if (c->created_) Guard(*c, "Hidden", [&] { c->Hidden(); });
  }
}

void World::ShowComponent(Component& c) {
  if (c.shown_) return;
  // Set before Enabled, so a callback that shows the component again ends at the check above.
  c.shown_ = someShown = true;
  if (!c.started_) waiting.push_back(&c);
  Guard(c, "Enabled", [&] { c.Enabled(); });
}

void World::HideComponent(Component& c) {
  if (!c.shown_) return;
  c.shown_ = false;
  Guard(c, "Disabled", [&] { c.Disabled(); });
}

// Sorted insertion keeps each list in creation order: object 7 goes between 5 and 9 whenever it
// gets the tag. Must not be called twice for the same tag, as only the other tags' lists are
// cleared of the object.
void World::IndexTag(SceneObject* object) {
  for (auto& [tag, objects] : tagged)
    if (tag != object->tag()) std::erase(objects, object);
  if (object->tag() == "Untagged") return;
  auto& objects = tagged[object->tag()];
  const auto later =
      std::upper_bound(objects.begin(), objects.end(), object,
                       [](SceneObject* a, SceneObject* b) { return a->number_ < b->number_; });
  objects.insert(later, object);
}

Maybe<SceneObject> World::Find(std::string_view path) {
  const size_t slash = path.find('/');
  SceneObject* found =
      FindVisible(roots, path.substr(0, slash), slash == path.npos ? "" : path.substr(slash + 1));
  if (!found) NoteMissing(path);
  return Maybe(found);
}

SceneObject* World::FirstWithTag(std::string_view tag) {
  auto objects = tagged.find(std::string(tag));
  if (objects == tagged.end()) return nullptr;
  // The list is in creation order, so the oldest visible object wins.
  for (SceneObject* object : objects->second)
    if (object->visible_ && !object->IsGone()) return object;
  return nullptr;
}

std::vector<SceneObject*> World::AllWithTag(std::string_view tag) {
  std::vector<SceneObject*> found;
  auto objects = tagged.find(std::string(tag));
  if (objects == tagged.end()) return found;
  for (SceneObject* object : objects->second)
    if (object->visible_ && !object->IsGone()) found.push_back(object);
  return found;
}

const std::vector<SceneObject*>& World::Roots() { return roots; }
const std::vector<Component*>& World::ComponentsAlive() { return alive; }
std::vector<SceneObject*>& World::MovedOnes() { return moved; }

void World::TakeMoved(std::vector<SceneObject*>& taken) {
  taken.clear();
  for (SceneObject* object : moved) {
    object->moved_ = false;
    if (!object->IsGone()) taken.push_back(object);
  }
  moved.clear();
}

// ------------------------------------------------------------------------------- destruction
void World::Kill(SceneObject* object) {
  // Frees nothing: the raised count marks the object gone while its memory stays readable.
  Entity::LifeOf(object)++;
  for (Component* c : object->components_) {
    if (c->IsGone()) continue;
    Entity::LifeOf(c)++;
    Scheduler::End(*c);
  }
  for (SceneObject* child : object->children_) Kill(child);
}

void World::Destroy(SceneObject* object) {
  if (!object || object->IsGone()) return;
  Kill(object);
  object->Detach();
  // Only the top is queued, since its destructor deletes the children. A child destroyed earlier
  // was detached and stands in the queue itself, so it is not deleted twice.
  destroyed.push_back(object);
}

void World::Destroy(Component* component) {
  if (!component || component->IsGone()) return;
  Entity::LifeOf(component)++;
  Scheduler::End(*component);
  // Left in the list, it would be deleted again together with its object.
  std::erase(component->object->components_, component);
  destroyedComponents.push_back(component);
}

void World::Destroy(SceneObject* object, float seconds) {
  // Game time: three seconds at half speed take six real ones.
  if (object) delayed.push_back({Time::now + seconds, object});
}

void World::RemoveDestroyed() {
  // Disabled and Destroyed may destroy more, so the queues are swapped out and rounds go on until
  // both stay empty. In a round each Disabled comes before the first Destroyed.
  while (!destroyed.empty() || !destroyedComponents.empty()) {
    std::vector<SceneObject*> objects;
    std::vector<Component*> loose, all;
    objects.swap(destroyed);
    loose.swap(destroyedComponents);
    all = loose;
    for (SceneObject* object : objects) Collect(object, all);
    for (Component* c : all) HideComponent(*c);
    for (Component* c : all)
      if (c->created_) Guard(*c, "Destroyed", [&] { c->Destroyed(); });
    // IsGone is read from the objects themselves, so the lists must be cleared before the deletes
    // below.
    DropGone(alive);
    DropGone(updating);
    DropGone(lateUpdating);
    DropGone(stepping);
    DropGone(moved);
    for (auto& [tag, tags] : tagged) DropGone(tags);
    for (Component* c : loose) delete c;
    for (SceneObject* object : objects) delete object;
  }
}

// ------------------------------------------------------------------------------------ copies
namespace {

// While a tree is copied, each original knows its twin.
Entity*& TwinOf(const Entity* entity) {
  // The slot lies one pointer in front of the entity, so its memory needs that room there, holding
  // null outside a copy.
  return const_cast<Entity**>(reinterpret_cast<Entity* const*>(entity))[-1];
}

// Turns links to originals into links to their twins and leaves links out of the tree alone: a
// copied door that points to its own handle gets the new handle, while one that points to the
// player keeps the player.
void PointInside(void* value, const TypeInfo& type) {
  switch (type.kind) {
    case Kind::Link: {
      Entity* target = type.get(value);
      if (target && TwinOf(target)) type.set(value, TwinOf(target));
      break;
    }
    case Kind::Calls:
      for (Call& call : *static_cast<Calls*>(value))
        for (Ref<SceneObject>* object : {&call.object, &call.argument.object})
          if (SceneObject* target = object->get(); target && TwinOf(target))
            *object = static_cast<SceneObject*>(TwinOf(target));
      break;
    case Kind::Record:
      for (const Field& field : *type.fields())
        PointInside(static_cast<char*>(value) + field.offset, *field.type);
      break;
    case Kind::List:
    case Kind::Map:
      // Relies on the order of Kind: those before Link hold nothing to redirect.
      if (type.element->kind < Kind::Link) break;  // plain values
      for (size_t i = 0, n = type.count(value); i < n; i++)
        PointInside(type.at(value, i), *type.element);
      break;
    default:
      break;
  }
}

}  // namespace

// Works in two passes, since a component may link to an object that is copied later: first all
// twins are made, then PointInside redirects the links. The result has no parent and is not yet
// known to the world.
SceneObject* World::CopyTree(const SceneObject* source) {
  std::vector<const Entity*> originals;
  std::vector<Component*> copies;
  const auto copy = [&](auto& self, const SceneObject* from, SceneObject* parent) -> SceneObject* {
    SceneObject* to = NewSilent(from->name, parent);
    to->layer_ = from->layer_;
    to->tag_ = from->tag_;
    to->on_ = from->on_;
    to->position_ = from->position_;
    to->rotation_ = from->rotation_;
    to->scale_ = from->scale_;
    TwinOf(from) = to;
    originals.push_back(from);
    for (const Component* c : from->components_) {
      if (c->IsGone()) continue;
      Component* twin = AddSilent(to, *c->class_);
      twin->enabled_ = c->enabled_;
      for (const Field& field : c->class_->fields)
        field.type->copy(reinterpret_cast<char*>(twin) + field.offset,
                         reinterpret_cast<const char*>(c) + field.offset);
      TwinOf(c) = twin;
      originals.push_back(c);
      copies.push_back(twin);
    }
    for (const SceneObject* child : from->children_) self(self, child, to);
    return to;
  };
  SceneObject* top = copy(copy, source, nullptr);
  for (Component* c : copies)
    for (const Field& field : c->class_->fields)
      PointInside(reinterpret_cast<char*>(c) + field.offset, *field.type);
  // A leftover twin would make later copies link into this one.
  for (const Entity* original : originals) TwinOf(original) = nullptr;
  return top;
}

SceneObject* World::CopyTemplate(const SceneObject* source) {
  return source ? CopyTree(source) : nullptr;
}

SceneObject* World::CopyInto(SceneObject* parent, const SceneObject* source) {
  if (!source) throw NoneError("Instantiate was given no source");
  source->MustLive();
  if (parent) parent->MustLive();
  // Copied before it is attached, so a source can be copied into its own tree without the copy
  // copying itself.
  SceneObject* object = CopyTree(source);
  object->name += "(Clone)";
  object->Attach(parent);
  return object;
}

SceneObject* World::Instantiate(const SceneObject* source, SceneObject* parent) {
  SceneObject* object = CopyInto(parent, source);
  Wake({object});
  return object;
}

SceneObject* World::Instantiate(const SceneObject* source, vec3 position, const quat& rotation,
                                SceneObject* parent) {
  SceneObject* object = CopyInto(parent, source);
  // World values need the parent attached, and being set before Wake they already hold when
  // Created runs.
  object->SetRotation(rotation);
  object->SetPosition(position);
  Wake({object});
  return object;
}

// ------------------------------------------------------------------------------------ scenes
void World::LoadScene(std::string name) { nextScene = std::move(name); }
const std::string& World::SceneName() { return sceneName; }

void World::ChangeScene() {
  // Emptied before anything runs, so a LoadScene from a callback or from buildScene is kept for
  // the next frame.
  const std::string name = std::exchange(nextScene, {});
  Clear(false);
  Time::SetScale(1);  // whoever changed it is gone
  // Set only after Clear, so the old scene's last callbacks still read its name.
  sceneName = name;
  Debug("World", "loads the scene {}", name);
  if (!buildScene || !buildScene(name)) Error(name, "there is no such scene");
  Take(Phase::SceneChanged);
}

// Some make others in their own Destroyed: these go as well.
void World::Clear(bool keptToo) {
  constexpr int kRounds = 10;  // nobody holds the game up by never ending with it
  for (int round = 0; round < kRounds; round++) {
    // A copy, because Destroy takes objects out of roots.
    std::vector<SceneObject*> old = roots;
    std::erase_if(old, [=](const SceneObject* object) { return object->kept_ && !keptToo; });
    if (old.empty()) return;
    for (SceneObject* object : old) Destroy(object);
    RemoveDestroyed();
  }
}

void World::Reset() {
  // Comes first, since its callbacks may still fill the queues emptied below.
  Clear(true);
  Scheduler::Reset();
  waiting.clear();
  delayed.clear();
  nextScene.clear();
  sceneName.clear();
  stepTime = 0;
  Time::SetScale(1);
  Time::now = Time::unscaledNow = 0;
}
