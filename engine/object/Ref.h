// Ref<T>: the only way to keep an object or component. It reads as none from the moment its
// target is destroyed; using it then throws, and the engine ends that callback with a log line.
//
// Every Entity lies behind a slot whose life count outlives it (slots are reused, never given
// back), so a Ref costs one comparison more than a pointer. Odd lives are alive.
#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>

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

 protected:
  Entity() = default;
};

struct NoneError : std::logic_error {
  using std::logic_error::logic_error;
};
[[noreturn]] void ThrowNone(const char* type);

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target_(target), life_(target ? (Entity::LifeOf(target) - 1) | 1 : 0) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
      : target_(other.target_), life_(other.life_) {}

  T* get() const { return target_ && Entity::LifeOf(target_) == life_ ? target_ : nullptr; }
  operator T*() const { return get(); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* target = get()) [[likely]]
      return *target;
    ThrowNone(__PRETTY_FUNCTION__);
  }

  // By identity, also of the dead: in Destroyed, "_instance == this" still tells the owner.
  template <class U>
  bool operator==(const Ref<U>& other) const {
    return static_cast<const void*>(target_) == other.target_ && life_ == other.life_;
  }
  template <class U>
  requires std::is_class_v<U>
  bool operator==(U* other) const { return *this == Ref<U>(other); }
  bool operator==(std::nullptr_t) const { return !get(); }

 private:
  template <class>
  friend class Ref;
  friend struct std::hash<Ref<T>>;
  T* target_ = nullptr;
  uint32_t life_ = 0;
};

template <class T>
struct std::hash<Ref<T>> {
  size_t operator()(const Ref<T>& ref) const {
    return hash<const void*>()(ref.target_) ^ ref.life_;
  }
};
