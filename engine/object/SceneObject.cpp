/*
 * Keeps a tree of objects that each have a local position, rotation and scale, and works out world
 * matrices only when they are read. The public setters save the old pose with Remember, store the
 * new one and call MarkMoved; Matrix and Rotation later refresh from the top down. A stale object
 * has only stale children, so marking can stop at the first stale one. Detach and Attach change
 * the family, and World is told of visibility, tags and moves.
 */
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <set>

#include "engine/object/World.h"
#include "engine/platform/Log.h"

namespace {

// Set nodes never change their address and nothing is erased, so the pointer lasts for the whole
// run and equal tags share one string.
const std::string* Interned(std::string_view text) {
  static auto* texts = new std::set<std::string, std::less<>>;
  auto found = texts->find(text);
  return &*(found == texts->end() ? texts->emplace(text).first : found);
}

uint64_t objectsMade = 0;

// Takes the first child of each name and does not go back: with two children A of which only the
// second has a B, "A/B" finds nothing. An empty path gives the start itself.
template <class T>
T* Walk(T* from, std::string_view path) {
  while (from && !path.empty()) {
    const size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    path.remove_prefix(slash == path.npos ? path.size() : slash + 1);
    T* next = nullptr;
    for (int i = 0; i < from->ChildCount() && !next; i++)
      if (from->Child(i)->name == name) next = from->Child(i);
    from = next;
  }
  return from;
}

}  // namespace

SceneObject::SceneObject(std::string name)
    : name(std::move(name)), tag_(Interned("Untagged")), number_(++objectsMade) {
  // Attach marks nothing, so a new object must start stale to take in its parent's matrix on first
  // use.
  stale_ = true;
}

// Deletes all below it but does not leave its parent's list: Detach has to come first, or the
// parent would delete it again.
SceneObject::~SceneObject() {
  for (Component* component : components_) delete component;
  for (SceneObject* child : children_) delete child;
}

void SceneObject::SetTag(std::string_view tag) {
  if (*tag_ == tag) return;
  tag_ = Interned(tag);
  Report();
  if (inWorld_) World::IndexTag(this);
}

void SceneObject::SetLayer(int layer) {
  if (layer_ == layer) return;
  layer_ = layer;
  Report();
}

void SceneObject::Show(bool on) {
  if (on_ == on || IsGone()) return;
  on_ = on;
  if (parent_) parent_->childrenChanged = true;
  if (inWorld_) World::SetVisible(this, on && (!parent_ || parent_->visible_));
}

void SceneObject::Keep() {
  SceneObject* top = this;
  while (top->parent_) top = top->parent_;
  top->kept_ = true;
}

Maybe<SceneObject> SceneObject::Child(std::string_view path) const {
  SceneObject* found = Walk(const_cast<SceneObject*>(this), path);
  if (!found) NoteMissing(path);
  return Maybe(found);
}

Maybe<SceneObject> SceneObject::Child(int index) const {
  if (index >= 0 && index < ChildCount()) return Maybe(children_[index]);
  NoteMissing("child " + std::to_string(index));
  return nullptr;
}

Maybe<SceneObject> SceneObject::FindDeep(std::string_view wanted) const {
  for (SceneObject* child : children_) {
    if (child->name == wanted) return Maybe(child);
    if (const auto found = child->FindDeep(wanted)) return found;
  }
  NoteMissing(wanted);
  return nullptr;
}

std::vector<SceneObject*>& SceneObject::Brothers() const {
  return parent_ ? parent_->children_ : const_cast<std::vector<SceneObject*>&>(World::Roots());
}

int SceneObject::Place() const {
  const auto& brothers = Brothers();
  return static_cast<int>(std::find(brothers.begin(), brothers.end(), this) - brothers.begin());
}

void SceneObject::SetPlace(int place) {
  auto& brothers = Brothers();
  auto here = std::find(brothers.begin(), brothers.end(), this);
  if (here == brothers.end()) return;
  brothers.erase(here);
  // Clamped after the removal, so the size itself is a valid place: of three brothers two remain,
  // and 99 becomes 2, the end.
  place = std::clamp(place, 0, static_cast<int>(brothers.size()));
  brothers.insert(brothers.begin() + place, this);
  if (parent_) parent_->childrenChanged = true;
}

std::string SceneObject::Path() const { return parent_ ? parent_->Path() + "/" + name : name; }

void SceneObject::Attach(SceneObject* parent) {
  parent_ = parent;
  Brothers().push_back(this);
  if (parent) parent->childrenChanged = true;
}

void SceneObject::Detach() {
  // Brothers() depends on parent_, so the list is left before the pointer is cleared.
  std::erase(Brothers(), this);
  if (parent_) parent_->childrenChanged = true;
  parent_ = nullptr;
}

void SceneObject::SetParent(SceneObject* parent, bool keepPlace) {
  MustLive();
  if (parent_ == parent) return;
  if (parent) parent->MustLive();
  for (SceneObject* o = parent; o; o = o->parent_)
    if (o == this) return Error(Path(), "cannot be its own child");
  const vec3 position = Position(), scale = WorldScale();
  const quat rotation = Rotation();
  Detach();
  Attach(parent);
  if (parent) kept_ = false;  // the tree it joins decides
  shownIn_ = step_;           // its old place was another parent's
  MarkMoved();
  if (keepPlace) {
    const vec3 above = parent ? parent->WorldScale() : vec3(1);
    const auto part = [](float whole, float by) { return by == 0 ? 0 : whole / by; };
    // A world scale of 2 under a parent scaled by 4 becomes 0.5; a parent flattened to 0 gives 0
    // instead of a division by zero.
    scale_ = {part(scale.x, above.x), part(scale.y, above.y), part(scale.z, above.z)};
    SetRotation(rotation);
    SetPosition(position);
  }
  // Comes last, so that callbacks already find it in its final place.
  if (inWorld_) World::SetVisible(this, on_ && (!parent || parent->visible_));
}

Component* SceneObject::Add(const ClassInfo& info) {
  Component* component = World::AddSilent(this, info);
  if (!component || !visible_) return component;
  // It alone wakes: whoever adds it may be in the middle of his own Created.
  component->created_ = true;
  World::Guard(*component, "Created", [&] { component->Created(); });
  if (!component->IsGone() && component->IsRunning()) World::ShowComponent(*component);
  return component;
}

// With a list it gathers every match and returns null, which keeps the recursion going; without
// one the first match ends it. The start's own flag is not tested, only those of the children.
Component* SceneObject::FindBelow(bool (Component::*is)() const, bool hiddenToo,
                                  std::vector<Component*>* all) const {
  for (Component* c : components_) {
    if (!(c->*is)()) continue;
    if (!all) return c;
    all->push_back(c);
  }
  for (SceneObject* child : children_) {
    if (!hiddenToo && !child->on_) continue;
    if (Component* found = child->FindBelow(is, hiddenToo, all)) return found;
  }
  return nullptr;
}

void SceneObject::Send(std::string_view operation, const Argument& argument) {
  bool heard = false;
  const std::vector<Component*> components = components_;  // the call may add some
  for (Component* c : components) {
    // An operation may destroy this object or some of its components. Their memory stays until
    // World::RemoveDestroyed, so the copied pointers can still be asked.
    if (IsGone()) return;
    const Operation* found = c->IsGone() ? nullptr : c->Class().FindOperation(operation);
    if (!found) continue;
    heard = true;
    World::Guard(*c, found->name.c_str(), [&] { found->call(*c, argument); });
  }
  if (!heard) Error(Path(), "none of its components has an operation '{}'", operation);
}

// ------------------------------------------------------------------------------------- place
std::vector<SceneObject::Before> SceneObject::before_;

void SceneObject::Remember() {
  // Only the first change in a step is saved, so setters call this before they write. With step_
  // at 0, an object whose movedIn_ is still 0 saves nothing.
  if (movedIn_ == step_ || !visible_) return;
  movedIn_ = step_;
  before_.push_back({this, position_, scale_, rotation_});
}

void SceneObject::Place(vec3 position, const quat& rotation, vec3 scale) {
  position_ = position, rotation_ = rotation, scale_ = scale;
  const auto mark = [](auto& self, SceneObject* object) -> void {
    if (object->stale_) return;
    object->stale_ = true;
    for (SceneObject* child : object->children_) self(self, child);
  };
  mark(mark, this);
}

void SceneObject::RefreshAll() const {
  Refresh();
  for (const SceneObject* child : children_) child->RefreshAll();
}

void SceneObject::Report() {
  // moved_ keeps the object from being listed twice until World::TakeMoved clears it.
  if (!reportsMoves || moved_) return;
  moved_ = true;
  World::MovedOnes().push_back(this);
}

void SceneObject::MarkMoved() {
  // Reported before the stale check: after TakeMoved an object may still be stale because nobody
  // read its matrix, and its next move must be listed too.
  Report();
  if (stale_) return;
  stale_ = true;
  for (SceneObject* child : children_) child->MarkMoved();
}

// Thousands of times a frame: the compiler is told to leave no calls in it.
[[gnu::flatten]] void SceneObject::Refresh() const {
  if (!stale_) return;
  const glm::mat3 turn = glm::mat3_cast(rotation_);
  const mat4 local(vec4(turn[0] * scale_.x, 0), vec4(turn[1] * scale_.y, 0),
                   vec4(turn[2] * scale_.z, 0), vec4(position_, 1));
  if (parent_) {
    // Matrix() also brings the parent's worldRotation_ up to date, so it is called before the next
    // line reads that. A child at x = 1 under an unturned parent at x = 10 with scale 2 ends at x
    // = 12.
    matrix_ = parent_->Matrix() * local;
    worldRotation_ = parent_->worldRotation_ * rotation_;
  } else {
    matrix_ = local;
    worldRotation_ = rotation_;
  }
  stale_ = false;
}

const mat4& SceneObject::Matrix() const {
  Refresh();
  return matrix_;
}

quat SceneObject::Rotation() const {
  Refresh();
  return worldRotation_;
}

vec3 SceneObject::WorldScale() const {
  const mat4& m = Matrix();
  return {glm::length(vec3(m[0])), glm::length(vec3(m[1])), glm::length(vec3(m[2]))};
}

void SceneObject::SetLocalPosition(vec3 local) {
  if (position_ == local) return;
  Remember();
  position_ = local;
  MarkMoved();
}

void SceneObject::SetPosition(vec3 world) {
  SetLocalPosition(parent_ ? parent_->ToLocal(world) : world);
}

void SceneObject::SetLocalRotation(const quat& local) {
  Remember();
  rotation_ = local;
  MarkMoved();
}

void SceneObject::SetRotation(const quat& world) {
  SetLocalRotation(parent_ ? glm::inverse(parent_->Rotation()) * world : world);
}

void SceneObject::SetScale(vec3 local) {
  if (scale_ == local) return;
  Remember();
  scale_ = local;
  MarkMoved();
  if (parent_) parent_->childrenChanged = true;
}

void SceneObject::SetForward(vec3 direction) {
  if (Normalized(direction) != vec3(0)) SetRotation(LookRotation(direction));
}

void SceneObject::Turn(vec3 ownAxis, float degrees) {
  // Multiplied on the right, the turn is about the object's own axis; TurnAround multiplies on the
  // left for a world axis.
  SetLocalRotation(rotation_ * AngleAxis(degrees, ownAxis));
}

void SceneObject::TurnAround(vec3 point, vec3 worldAxis, float degrees) {
  const quat turn = AngleAxis(degrees, worldAxis);
  SetPosition(point + turn * (Position() - point));
  SetRotation(turn * Rotation());
}

vec3 SceneObject::ToWorld(vec3 local) const { return vec3(Matrix() * vec4(local, 1)); }

vec3 SceneObject::ToLocal(vec3 world) const {
  const mat4& m = Matrix();
  const vec3 x(m[0]), y(m[1]), z(m[2]), d = world - vec3(m[3]);
  const auto along = [&](vec3 axis) {  // the axes are at right angles: no inverse needed
    // Dividing by the squared length both normalizes the axis and undoes its scale: an axis of
    // length 2 and a distance of 6 along it give 12 / 4 = 3. A scale of 0 gives 0.
    const float square = glm::dot(axis, axis);
    return square > 0 ? glm::dot(axis, d) / square : 0;
  };
  return {along(x), along(y), along(z)};
}
