// How a component class becomes known by name: REGISTER(Class, Base) in its .cpp.
#pragma once
#include "engine/content/Load.h"
#include "engine/object/Component.h"

struct ClassMaker {  // collects one class while the program starts
  const char* name;
  // Classes are told apart by the address of their kClassKey, not by name.
  const void* key;
  const void* baseKey;
  Component* (*make)();
  uint32_t callbacks;
  void (*describe)(Component& sample, FieldList& fields,
                   OperationList& operations);  // its own lists
};
bool AddClass(const ClassMaker& maker);

namespace engine_detail {

// Does T override a callback? The type of &T::Update names the class that declares it.
#define ENGINE_OVERRIDES(callback)                                                    \
  [] {                                                                                \
    if constexpr (requires { &T::callback; })                                         \
      return !std::is_same_v<decltype(&T::callback), decltype(&Component::callback)>; \
    else                                                                              \
      return true;                                                                    \
  }()

// An override in a class between T and Component counts too, as the pointer's type then names that
// class. Where the address cannot be taken, for instance of an overloaded or protected member, the
// answer is yes, so no callback is missed. The three trigger callbacks share one bit.
template <class T>
uint32_t CallbacksOf() {
  return ENGINE_OVERRIDES(Update) * kUpdate | ENGINE_OVERRIDES(LateUpdate) * kLateUpdate |
         ENGINE_OVERRIDES(PhysicsStep) * kPhysicsStep |
         (ENGINE_OVERRIDES(TriggerEnter) || ENGINE_OVERRIDES(TriggerStay) ||
          ENGINE_OVERRIDES(TriggerExit)) *
             kHearsContacts;
}

// Lists that are only inherited belong to the base and are not visited again.
template <class T, class Base>
void Describe(Component& component, FieldList& fields, OperationList& operations) {
  // Unchecked, so the sample must really be a T.
  T& self = static_cast<T&>(component);
  if constexpr (requires { &T::template DescribeFields<FieldList>; }) {
    if constexpr (requires { &Base::template DescribeFields<FieldList>; }) {
      // A list T merely inherits has the same member pointer type as Base's, naming the class that
      // declared it, and is skipped. A list of T's own names T and is visited.
      if (!std::is_same_v<decltype(&T::template DescribeFields<FieldList>),
                          decltype(&Base::template DescribeFields<FieldList>)>)
        self.DescribeFields(fields);
    } else {
      self.DescribeFields(fields);
    }
  }
  if constexpr (requires { &T::template DescribeOperations<OperationList>; }) {
    if constexpr (requires { &Base::template DescribeOperations<OperationList>; }) {
      if (!std::is_same_v<decltype(&T::template DescribeOperations<OperationList>),
                          decltype(&Base::template DescribeOperations<OperationList>)>)
        self.DescribeOperations(operations);
    } else {
      self.DescribeOperations(operations);
    }
  }
}

template <class T, class Base>
bool Register(const char* name) {
  static_assert(std::is_base_of_v<Base, T> && std::is_base_of_v<Component, Base>);
  Component* (*make)() = nullptr;
  // An abstract class is registered without a maker, so that its subclasses can still refer to its
  // key.
  if constexpr (!std::is_abstract_v<T>) make = [] { return static_cast<Component*>(new T); };
  return AddClass(
      {name, &kClassKey<T>, &kClassKey<Base>, make, CallbacksOf<T>(), &Describe<T, Base>});
}

}  // namespace engine_detail

#define ENGINE_JOIN2(a, b) a##b
// The extra step lets __COUNTER__ expand before ## joins it; each REGISTER in a file thus gets its
// own variable.
#define ENGINE_JOIN(a, b) ENGINE_JOIN2(a, b)
// Initialising the static runs Register during program start. The order between .cpp files is not
// fixed, so a class may reach AddClass before its base. The name is the Class argument exactly as
// spelled.
#define REGISTER(Class, Base)                                                \
  [[maybe_unused]] static const bool ENGINE_JOIN(registered_, __COUNTER__) = \
      engine_detail::Register<Class, Base>(#Class);
