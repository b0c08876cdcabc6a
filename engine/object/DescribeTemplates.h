// The template half of Describe.h: how a C++ type becomes a TypeInfo, a class a ClassInfo.
#pragma once

// Declared ahead for the load hook in MakeType, which passes it a const T* by reference.
template <class T>
bool LoadAsset(const T*& asset, const std::string& path);  // see engine/content/Load.h

namespace engine_detail {

template <class T>
struct IsVector : std::false_type {};
template <class T>
struct IsVector<std::vector<T>> : std::true_type {};
template <class T>
struct IsVector<List<T>> : std::true_type {};
template <class T>
struct IsMap : std::false_type {};
template <class K, class V>
struct IsMap<Map<K, V>> : std::true_type {};
template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {};
template <class T>
struct IsAsset : std::false_type {};
template <class T>
struct IsAsset<const T*> : std::true_type {};
template <class T>
concept Described = requires {
  &T::template DescribeFields<FieldList>;
};

// Assigns rather than builds, so both sides must already be constructed. A type with a const
// Clone() is copied through that instead of its assignment operator.
template <class T>
void Copy(void* to, const void* from) {
  if constexpr (requires(const T& value) { value.Clone(); })
    *static_cast<T*>(to) = static_cast<const T*>(from)->Clone();
  else
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}

// The last stop for types that MakeType does not take apart. Integers and enums go by width alone:
// an unsigned int becomes Int32, while a short or a one-byte enum matches nothing and stops the
// build. The assert depends on T, so it fires only for a type that gets that far.
template <class T>
constexpr Kind PlainKind() {
  if constexpr (std::is_same_v<T, bool>)
    return Kind::Bool;
  else if constexpr (std::is_same_v<T, float>)
    return Kind::Float;
  else if constexpr (std::is_same_v<T, double>)
    return Kind::Double;
  else if constexpr (std::is_same_v<T, std::string>)
    return Kind::Text;
  else if constexpr (std::is_same_v<T, std::optional<std::string>>)
    return Kind::OptionalText;
  else if constexpr (std::is_same_v<T, vec2>)
    return Kind::Vec2;
  else if constexpr (std::is_same_v<T, vec3>)
    return Kind::Vec3;
  else if constexpr (std::is_same_v<T, vec4>)
    return Kind::Vec4;
  else if constexpr (std::is_same_v<T, quat>)
    return Kind::Quat;
  else if constexpr (std::is_same_v<T, Color>)
    return Kind::Color;
  else if constexpr (std::is_same_v<T, Calls>)
    return Kind::Calls;
  else if constexpr ((std::is_integral_v<T> || std::is_enum_v<T>)&&sizeof(T) == 4)
    return Kind::Int32;
  else if constexpr ((std::is_integral_v<T> || std::is_enum_v<T>)&&sizeof(T) == 8)
    return Kind::Int64;
  else
    static_assert(sizeof(T) == 0, "FIELDS knows no such type");
}

template <class T>
TypeInfo MakeType() {
  TypeInfo info{Kind::Int32, sizeof(T), &Copy<T>};
  // Asked first, so that a Calls keeps its own kind even if it also describes fields.
  if constexpr (std::is_same_v<T, Calls>) {
    info.kind = Kind::Calls;
  } else if constexpr (IsVector<T>::value) {
    using Item = typename T::value_type;
    // The at hook hands out the address of an item, which the packed bits of a std::vector of bool
    // cannot give.
    static_assert(!std::is_same_v<Item, bool>, "a list of bools: use int");
    info.kind = Kind::List;
    info.element = &TypeOf<Item>();
    info.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
    info.at = [](const void* list, size_t i) -> void* {
      return const_cast<Item*>(&(*static_cast<const T*>(list))[i]);
    };
    info.resize = [](void* list, size_t n) { static_cast<T*>(list)->resize(n); };
  } else if constexpr (IsMap<T>::value) {
    using Entry = typename T::Entry;
    using Key = typename Entry::first_type;
    info.kind = Kind::Map;
    info.key = &TypeOf<Key>();
    info.element = &TypeOf<typename Entry::second_type>();
    info.count = [](const void* map) { return static_cast<const T*>(map)->size(); };
    info.at = [](const void* map, size_t i) -> void* {
      return const_cast<typename Entry::second_type*>(
          &(static_cast<const T*>(map)->begin() + i)->second);
    };
    info.keyAt = [](const void* map, size_t i) -> const void* {
      return &(static_cast<const T*>(map)->begin() + i)->first;
    };
    info.insert = [](void* map, const void* key) -> void* {
      return &(*static_cast<T*>(map))[*static_cast<const Key*>(key)];
    };
    // A map cannot grow to a count without keys, so the size is ignored and the map emptied;
    // entries come back one by one through insert.
    info.resize = [](void* map, size_t) { static_cast<T*>(map)->clear(); };
  } else if constexpr (IsRef<T>::value) {
    using Target = std::remove_reference_t<decltype(*std::declval<T>())>;
    // The dynamic_cast in set needs the complete class, where a mere Ref member is content with a
    // forward declaration.
    static_assert(
        requires { sizeof(Target); },
        "where a component is registered, include the headers of all classes that its FIELDS link "
        "to");
    info.kind = Kind::Link;
    info.linksToObject = std::is_same_v<Target, SceneObject>;
    info.get = [](const void* link) -> Entity* {
      // A destroyed target reads as null. The cast leaves the address as it is, so the Entity has
      // to lie at the very start of Target, as Ref also expects when it looks up the life.
      return reinterpret_cast<Entity*>(static_cast<const T*>(link)->get());
    };
    info.set = [](void* link, Entity* target) {
      auto* fitting = dynamic_cast<Target*>(target);
      // Null is a valid value and clears the link; an entity of another class is refused and the
      // old link stays.
      if (target && !fitting) return false;
      *static_cast<T*>(link) = fitting;
      return true;
    };
  } else if constexpr (IsAsset<T>::value) {
    info.kind = Kind::Asset;
    info.load = [](void* asset, const std::string& path) {
      return LoadAsset(*static_cast<T*>(asset), path);
    };  // engine/content/Load.h
  } else if constexpr (Described<T>) {
    info.kind = Kind::Record;
    // Fields are listed on the first call, not in MakeType: a record holding a list of its own
    // type would otherwise ask for its TypeOf while that static is still being built.
    info.fields = []() {
      static const std::vector<Field> fields = [] {
        std::vector<Field> found;
        T sample{};
        FieldList list(&sample, found);
        sample.DescribeFields(list);
        return found;
      }();
      return &fields;
    };
  } else {
    info.kind = PlainKind<T>();
  }
  return info;
}

}  // namespace engine_detail

template <class T>
const TypeInfo& TypeOf() {
  // One TypeInfo per type, built on first use and never moved, so element and key can point to it.
  static const TypeInfo info = engine_detail::MakeType<T>();
  return info;
}

// The fold runs from left to right and gives each AddOne the same names variable, so names and
// members must stand in the same order.
template <class... T>
void FieldList::Add(std::string_view names, T&... members) {
  (AddOne(names, &members, TypeOf<T>()), ...);
}
