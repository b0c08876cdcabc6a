// The two containers of saved records and table rows, List and Map. Copies of a record share them,
// as the rules of the game expect; Clone() makes one of its own. Only a container that has a name
// and is not const can be changed: what a function returns may be a table's own.
#pragma once
#include <algorithm>
#include <atomic>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// A value that its copies share. Half of the game's files make some, so it does less than
// std::shared_ptr, and compiles sooner.
template <class T>
class Shared {
 public:
  Shared() : box_(new Box) {}
  explicit Shared(T value) : box_(new Box{std::move(value)}) {}
  Shared(const Shared& other) noexcept : box_(other.box_) { box_->owners++; }
  Shared& operator=(Shared other) noexcept {
    std::swap(box_, other.box_);
    return *this;
  }
  ~Shared() {
    if (--box_->owners == 0) delete box_;
  }
  T& operator*() const { return box_->value; }
  T* operator->() const { return &box_->value; }

 private:
  struct Box {
    T value{};
    std::atomic<int> owners = 1;
  };
  Box* box_;
};

// Where the entries of a Map lie. Keys are numbers or texts; both are compiled in Containers.cpp.
template <class Key>
class Places {
 public:
  Places();
  Places(const Places& other);
  Places& operator=(const Places& other);
  ~Places();
  const size_t* Find(const Key& key) const;
  void Set(const Key& key, size_t place);
  void Clear();

 private:
  struct Table;
  Table* table_;
};

template <class T>
class List {
 public:
  using value_type = T;
  List() = default;
  List(std::initializer_list<T> items) : items_(std::vector<T>(items)) {}
  explicit List(std::vector<T> items) : items_(std::move(items)) {}

  List Clone() const { return List(*items_); }

  const std::vector<T>& Items() const& { return *items_; }
  decltype(auto) operator[](size_t i) const& { return Items().at(i); }
  size_t size() const { return items_->size(); }
  int Count() const { return static_cast<int>(items_->size()); }
  bool empty() const { return items_->empty(); }
  auto begin() const& { return Items().begin(); }
  auto end() const& { return Items().end(); }
  decltype(auto) front() const& { return Items().at(0); }
  decltype(auto) back() const& { return Items().at(size() - 1); }
  bool Contains(const T& item) const { return std::find(begin(), end(), item) != end(); }
  int IndexOf(const T& item) const {  // -1 when it is not there
    auto found = std::find(begin(), end(), item);
    return found == end() ? -1 : static_cast<int>(found - begin());
  }

  std::vector<T>& Items() & { return *items_; }
  decltype(auto) operator[](size_t i) & { return items_->at(i); }
  auto begin() & { return items_->begin(); }
  auto end() & { return items_->end(); }
  decltype(auto) front() & { return items_->at(0); }
  decltype(auto) back() & { return items_->at(size() - 1); }
  void push_back(T item) & { items_->push_back(std::move(item)); }
  void Add(T item) & { items_->push_back(std::move(item)); }
  void Insert(size_t place, T item) & { items_->insert(items_->begin() + place, std::move(item)); }
  void RemoveAt(size_t place) & { items_->erase(items_->begin() + place); }
  bool Remove(const T& item) & {  // the first that equals it
    auto found = std::find(items_->begin(), items_->end(), item);
    if (found == items_->end()) return false;
    items_->erase(found);
    return true;
  }
  void clear() & { items_->clear(); }
  void resize(size_t count) & { items_->resize(count); }

 private:
  Shared<std::vector<T>> items_;
};

// A dictionary that keeps the order in which its keys came.
template <class K, class V>
class Map {
 public:
  using Entry = std::pair<K, V>;

  Map Clone() const {
    Map copy;
    *copy.data_ = *data_;
    return copy;
  }
  const V* Find(const K& key) const& {
    const size_t* place = PlaceOf(key);
    return place ? &data_->entries[*place].second : nullptr;
  }
  bool Contains(const K& key) const { return PlaceOf(key); }
  const V& At(const K& key) const& {  // throws for a key that is not there
    const size_t* place = PlaceOf(key);
    return data_->entries.at(place ? *place : size()).second;
  }
  size_t size() const { return data_->entries.size(); }
  int Count() const { return static_cast<int>(size()); }
  bool empty() const { return data_->entries.empty(); }
  auto begin() const& { return std::as_const(data_->entries).begin(); }
  auto end() const& { return std::as_const(data_->entries).end(); }
  const Entry& EntryAt(size_t place) const { return data_->entries.at(place); }

  V* Find(const K& key) & { return const_cast<V*>(std::as_const(*this).Find(key)); }
  V& At(const K& key) & { return const_cast<V&>(std::as_const(*this).At(key)); }
  V& operator[](const K& key) & {  // adds a default value when the key is new
    if (V* found = Find(key)) return *found;
    data_->places.Set(Key(key), size());
    return data_->entries.emplace_back(key, V{}).second;
  }
  bool Remove(const K& key) & {
    const size_t* place = PlaceOf(key);
    if (!place) return false;
    data_->entries.erase(data_->entries.begin() + *place);
    data_->places.Clear();
    for (size_t i = 0; i < size(); i++) data_->places.Set(Key(data_->entries[i].first), i);
    return true;
  }
  void clear() & { *data_ = {}; }
  auto begin() & { return data_->entries.begin(); }
  auto end() & { return data_->entries.end(); }

 private:
  using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string, int64_t>;
  struct Data {
    std::vector<Entry> entries;
    Places<Key> places;
  };
  const size_t* PlaceOf(const K& key) const { return data_->places.Find(Key(key)); }
  Shared<Data> data_;
};
