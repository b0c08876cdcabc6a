// One description per class. A class or record lists its members once:
//
//   FIELDS(title, stars, Optional(icon))     scene files, saves, tables, copies
//   OPERATIONS(BackHome, SettlementEndAnimal) what buttons, clip events and messages may name
//
// and, when it is a component, its .cpp says REGISTER(PublicSettlement, UIBase): class and base.
// The description is type-erased here, so that the JSON and XML libraries stay in one file each.
#pragma once
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/object/Containers.h"
#include "engine/object/Math.h"
#include "engine/object/Ref.h"

class Component;
class Routine;
class SceneObject;
struct TypeInfo;

// ------------------------------------------------------------------------------------- fields
enum class Kind : uint8_t {
  Int32,
  Int64,
  Float,
  Double,
  Bool,
  Text,
  OptionalText,  // an optional text can be none, which is not the same as empty
  Vec2,
  Vec3,
  Vec4,
  Quat,
  Color,
  Link,   // Ref<SceneObject> or Ref<SomeComponent>
  Asset,  // const Sprite*, const Sound*, ...: loaded by path
  Calls,  // what a button or event does, bound in the scene file
  Record,
  List,
  Map
};

struct Field {
  std::string name;
  size_t offset;
  const TypeInfo* type;
  bool optional = false;  // a link that scene files may leave out: the rules set it, or do without
};

struct TypeInfo {
  Kind kind;
  size_t size;
  void (*copy)(void* to, const void* from);  // lists and maps become the copy's own
  const TypeInfo* element = nullptr;         // of List and Map
  const TypeInfo* key = nullptr;             // of Map: Int32, Int64 or Text
  // List: any sequence. Map: entries in their order.
  size_t (*count)(const void* list) = nullptr;
  void* (*at)(const void* list, size_t i) = nullptr;
  void (*resize)(void* list, size_t n) = nullptr;
  const void* (*keyAt)(const void* map, size_t i) = nullptr;
  void* (*insert)(void* map, const void* key) = nullptr;
  // Link
  Entity* (*get)(const void* link) = nullptr;
  bool (*set)(void* link, Entity* target) = nullptr;  // false: it is of another class
  bool linksToObject = false;
  // Asset
  bool (*load)(void* asset, const std::string& path) = nullptr;
  // Record
  const std::vector<Field>* (*fields)() = nullptr;
};

class FieldList {  // what FIELDS fills
 public:
  FieldList(const void* owner, std::vector<Field>& fields) : owner_(owner), fields_(fields) {}
  template <class... T>
  void Add(std::string_view names, T&... members);

 private:
  void AddOne(std::string_view& names, const void* member, const TypeInfo& type);
  const void* owner_;
  std::vector<Field>& fields_;
};

// Marks a link in FIELDS; the content check reports every other one that a scene file leaves unset.
template <class T>
T& Optional(T& member) {
  return member;
}

// A template, so that only the .cpp that registers the class needs the classes of its fields.
#define FIELDS(...)                                    \
  template <class Fields>                              \
  void DescribeFields(Fields& list) {                  \
    list.Add(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__); \
  }

template <class T>
const TypeInfo& TypeOf();

// --------------------------------------------------------------------------------- operations
// What an operation can be given from data: nothing, a number, a text or an object.
struct Argument {
  enum { None, Number, Text, Object } kind = None;
  double number = 0;
  std::string text;
  Ref<SceneObject> object;

  Argument() = default;
  template <class T>
  requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) Argument(T value)
      : kind(Number), number(static_cast<double>(value)) {}
  Argument(std::string value) : kind(Text), text(std::move(value)) {}
  Argument(const char* value) : kind(Text), text(value) {}
  Argument(SceneObject* value) : kind(Object), object(value) {}

  template <class T>
  requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) operator T() const {
    return static_cast<T>(number);
  }
  operator std::string() const { return text; }
  operator SceneObject*() const { return object; }
  operator Ref<SceneObject>() const { return object; }
};

struct Operation {
  std::string name;
  void (*call)(Component& self, const Argument& argument);
};

// One entry of a scene-bound event: "Panel.BeginFight" or "Panel.Open 3".
struct Call {
  Ref<SceneObject> object;  // the components of this object that have the operation
  std::string operation;
  Argument argument;
};
using Calls = std::vector<Call>;
void Invoke(const Calls& calls);

void RunOperation(Component& self, Routine routine);  // a name may stand for a routine

class OperationList {  // what OPERATIONS fills
 public:
  explicit OperationList(std::vector<Operation>& operations) : operations_(operations) {}
  template <class Self, class Body>
  void Add(const char* name, Body) {
    constexpr bool plain = std::is_invocable_v<Body, Self&>;
    constexpr bool withArgument = std::is_invocable_v<Body, Self&, const Argument&>;
    static_assert(plain || withArgument,
                  "an operation takes nothing or one number, text or object");
    operations_.push_back({name, [](Component& component, const Argument& argument) {
                             Self& self = static_cast<Self&>(component);
                             if constexpr (plain && withArgument) {
                               argument.kind == Argument::None
                                   ? Finish(component, [&] { return Body{}(self); })
                                   : Finish(component, [&] { return Body{}(self, argument); });
                             } else if constexpr (plain) {
                               Finish(component, [&] { return Body{}(self); });
                             } else {
                               Finish(component, [&] { return Body{}(self, argument); });
                             }
                           }});
  }

 private:
  template <class F>
  static void Finish(Component& component, F call) {
    if constexpr (std::is_same_v<std::invoke_result_t<F>, Routine>)
      RunOperation(component, call());
    else
      call();
  }
  std::vector<Operation>& operations_;
};

#define ENGINE_PARENS ()
#define ENGINE_EXPAND(...) \
  ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) \
  ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) \
  ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__
#define ENGINE_EACH(macro, first, ...) \
  macro(first) __VA_OPT__(ENGINE_EACH_AGAIN ENGINE_PARENS(macro, __VA_ARGS__))
#define ENGINE_EACH_AGAIN() ENGINE_EACH
#define ENGINE_OPERATION(operation)                                                      \
  list.template Add<Self>(                                                               \
      #operation,                                                                        \
      [](Self& self, const auto&... argument) -> decltype(self.operation(argument...)) { \
        return self.operation(argument...);                                              \
      });
#define OPERATIONS(...)                                       \
  template <class Operations>                                 \
  void DescribeOperations(Operations& list) {                 \
    using Self = std::remove_reference_t<decltype(*this)>;    \
    ENGINE_EXPAND(ENGINE_EACH(ENGINE_OPERATION, __VA_ARGS__)) \
  }

// ------------------------------------------------------------------------------------ classes
enum : uint32_t { kUpdate = 1, kLateUpdate = 2, kPhysicsStep = 4, kHearsContacts = 8 };

struct ClassInfo {
  std::string name;
  const void* key = nullptr;  // &kClassKey<T>
  const ClassInfo* base = nullptr;
  Component* (*make)() = nullptr;     // none for abstract classes
  uint32_t callbacks = 0;             // which of the frame's callbacks it overrides
  std::vector<Field> fields;          // with those of its bases
  std::vector<Operation> operations;  // own ones first
  bool IsA(const void* key) const {
    for (const ClassInfo* c = this; c; c = c->base)
      if (c->key == key) return true;
    return false;
  }
  const Field* FindField(std::string_view name) const;
  const Operation* FindOperation(std::string_view name) const;
};

const ClassInfo* FindClass(std::string_view name);  // as XML names it, without a namespace

#include "engine/object/DescribeTemplates.h"
