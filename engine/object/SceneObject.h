// A thing in the scene: a name, a place, children and components. Rules live in its components.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Describe.h"
#include "engine/object/Math.h"
#include "engine/object/Ref.h"

template <class T>
inline const char kClassKey = 0;  // its address stands for the class
const ClassInfo& ClassByKey(const void* key, const char* name);
bool IsRegistered(const void* key);
template <class T>
const ClassInfo& ClassOf() {
  static const ClassInfo& info = ClassByKey(&kClassKey<T>, __PRETTY_FUNCTION__);
  return info;
}

class SceneObject final : public Entity {
 public:
  explicit SceneObject(std::string name = {});
  ~SceneObject() override;

  std::string name;
  const std::string& tag() const { return *tag_; }
  void SetTag(std::string_view tag);
  bool HasTag(std::string_view tag) const { return *tag_ == tag; }
  int layer() const { return layer_; }  // engine/physics/Layers.h has the names
  void SetLayer(int layer);

  void Show(bool on);                          // its own flag; calls Enabled and Disabled below it
  bool IsOn() const { return on_; }            // its own flag
  bool IsVisible() const { return visible_; }  // the ancestors' too
  void Keep();                                 // the whole tree survives scene changes

  // Family. Paths are "A/B"; hidden children are found too.
  SceneObject* Parent() const { return parent_; }
  void SetParent(SceneObject* parent, bool keepPlace = true);  // none: top of the scene
  Maybe<SceneObject> Child(std::string_view path) const;
  Maybe<SceneObject> Child(int index) const;
  int ChildCount() const { return static_cast<int>(children_.size()); }
  std::vector<SceneObject*> Children() const { return children_; }  // a snapshot
  Maybe<SceneObject> FindDeep(std::string_view name) const;         // depth first, not itself
  int Place() const;                                                // among its brothers
  void SetPlace(int place);  // clamped; a large number is last
  std::string Path() const;

  // Components, by class or base class, in their order, switched-off ones too.
  template <class T>
  Maybe<T> Get() const;
  template <class T>
  std::vector<T*> GetAll() const;
  template <class T>
  Maybe<T> Below(bool hiddenToo = false) const;  // itself first; skips hidden branches
  template <class T>
  std::vector<T*> AllBelow(bool hiddenToo = false) const;
  template <class T>
  Maybe<T> Above() const;  // itself first
  template <class T>
  T* Add();  // usable in the next statement
  Component* Add(const ClassInfo& info);
  const std::vector<Component*>& Components() const { return components_; }
  void Send(std::string_view operation,
            const Argument& argument = {});  // to every component that has it

  // Place in the world
  vec3 Position() const { return vec3(Matrix()[3]); }
  void SetPosition(vec3 world);
  vec3 LocalPosition() const { return position_; }
  void SetLocalPosition(vec3 local);
  quat Rotation() const;
  void SetRotation(const quat& world);
  quat LocalRotation() const { return rotation_; }
  void SetLocalRotation(const quat& local);
  vec3 Euler() const { return ToEuler(Rotation()); }
  void SetEuler(vec3 degrees) { SetRotation(FromEuler(degrees)); }
  vec3 LocalEuler() const { return ToEuler(rotation_); }
  void SetLocalEuler(vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }
  vec3 Scale() const { return scale_; }  // local
  void SetScale(vec3 local);
  void SetScale(float local) { SetScale(vec3(local)); }
  vec3 WorldScale() const;
  vec3 Forward() const { return Rotation() * kForward; }
  void SetForward(vec3 direction);
  vec3 Right() const { return Rotation() * kRight; }
  vec3 Up() const { return Rotation() * kUp; }
  void LookAt(vec3 point) { SetForward(point - Position()); }
  void Turn(vec3 ownAxis, float degrees);
  void TurnAround(vec3 point, vec3 worldAxis, float degrees);
  void Move(vec3 by) { SetPosition(Position() + by); }
  vec3 ToWorld(vec3 local) const;
  vec3 ToLocal(vec3 world) const;
  const mat4& Matrix() const;  // local to world

  // Colliders mirror places, tags and layers: they set this and read World::TakeMoved().
  bool reportsMoves = false;
  // Layouts take this back: a child came or went, was shown, hidden, scaled or put elsewhere among
  // its brothers.
  bool childrenChanged = false;
  uint64_t Number() const { return number_; }  // creation order

 private:
  friend class World;
  friend class Component;
  friend class Between;
  struct Before;  // where it stood before the last step
  static std::vector<Before> before_;
  static inline int step_ = 0;  // 0: nobody wants to know
  void Remember();
  void Place(vec3 position, const quat& rotation, vec3 scale);  // for one picture: nobody is told
  void RefreshAll() const;                                      // with all below it
  void Report();
  void MarkMoved();
  void Refresh() const;
  std::vector<SceneObject*>& Brothers() const;  // itself among them
  void Attach(SceneObject* parent);
  void Detach();
  Component* FindBelow(bool (Component::*is)() const, bool hiddenToo,
                       std::vector<Component*>* all) const;

  SceneObject* parent_ = nullptr;
  std::vector<SceneObject*> children_;
  std::vector<Component*> components_;
  const std::string* tag_;
  int layer_ = 0;
  vec3 position_{0}, scale_{1};
  quat rotation_ = kNoTurn;
  mutable mat4 matrix_{1};
  mutable quat worldRotation_ = kNoTurn;
  mutable bool stale_ = false;  // then its children are stale as well
  bool on_ = true, visible_ = false;
  bool inWorld_ = false;  // templates are not
  bool kept_ = false, moved_ = false;
  int movedIn_ = 0, shownIn_ = 0;  // the last step
  uint64_t number_;
};

struct SceneObject::Before {
  Ref<SceneObject> object;
  vec3 position, scale;
  quat rotation;
};
