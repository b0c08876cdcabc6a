// Ref<T>: the only way to keep an object or component. It reads as none from the moment its
// target is destroyed; using it then throws, and the engine ends that callback with a log line.
//
// All entities lie in one arena, each behind a slot whose life count outlives it (slots are reused,
// never given back). Odd lives are alive. A Ref is a place in the arena and a life: as large as a
// pointer, and one comparison dearer.
#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string_view>

// Only the pages that were used cost memory. Its first slot stays empty: that is where none points.
alignas(64) inline char entityArena[size_t(1) << 29];

class Entity {
 public:
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;
  virtual ~Entity() = default;

  static void* operator new(size_t size);
  static void operator delete(void* memory) noexcept;

  static uint32_t& LifeOf(const void* entity) {
    return const_cast<uint32_t*>(static_cast<const uint32_t*>(entity))[-4];
  }
  bool IsGone() const {
    return LifeOf(this) % 2 == 0;
  }  // destroyed, memory valid to the frame's end
  // Whoever adds to an entity asks this first: what the dead were given, the next one in their
  // memory would have.
  void MustLive() const {
    if (IsGone()) [[unlikely]]
      ThrowGone();
  }

 protected:
  Entity() = default;

 private:
  [[noreturn]] void ThrowGone() const;
};

struct NoneError : std::logic_error {
  using std::logic_error::logic_error;
};
[[noreturn]] void ThrowNone(const char* type);
[[noreturn]] void ThrowNotFound(const char* type);
void NoteMissing(std::string_view path);  // ThrowNotFound names the last one

// What a search answers: a pointer, perhaps none, that throws instead of crashing.
template <class T>
class Maybe {
 public:
  Maybe(std::nullptr_t) {}
  explicit Maybe(T* target) : target_(target) {}
  operator T*() const { return target_; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!target_) [[unlikely]]
      ThrowNotFound(__PRETTY_FUNCTION__);
    return *target_;
  }

 private:
  T* target_ = nullptr;
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (!target) return;
    place_ = static_cast<uint32_t>(reinterpret_cast<const char*>(target) - entityArena);
    life_ = (Entity::LifeOf(target) - 1) | 1;  // of a dead one: the life it had
  }
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
      : place_(other.place_), life_(other.life_) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(Maybe<U> found) : Ref(static_cast<U*>(found)) {}

  T* get() const { return IsAlive() ? Target() : nullptr; }
  operator T*() const { return get(); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!IsAlive()) [[unlikely]]
      ThrowNone(__PRETTY_FUNCTION__);
    return *Target();
  }

  // By identity, also of the dead: in Destroyed, "_instance == this" still tells the owner.
  template <class U>
  bool operator==(const Ref<U>& other) const {
    return place_ == other.place_ && life_ == other.life_;
  }
  template <class U>
  requires std::is_class_v<U>
  bool operator==(U* other) const { return *this == Ref<U>(other); }
  bool operator==(std::nullptr_t) const { return !IsAlive(); }

 private:
  template <class>
  friend class Ref;
  friend struct std::hash<Ref<T>>;
  T* Target() const { return reinterpret_cast<T*>(entityArena + place_); }
  bool IsAlive() const { return Entity::LifeOf(Target()) == life_; }

  uint32_t place_ = 16, life_ = 1;
};

template <class T>
struct std::hash<Ref<T>> {
  size_t operator()(const Ref<T>& ref) const { return size_t(ref.life_) << 32 | ref.place_; }
};
