// The two containers of saved records and table rows. Copies of a record share them, as the rules
// of the game expect; Clone() makes one of its own.
#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

template <class T>
class List {
 public:
  using value_type = T;
  List() : items_(std::make_shared<std::vector<T>>()) {}
  List(std::initializer_list<T> items) : items_(std::make_shared<std::vector<T>>(items)) {}
  explicit List(std::vector<T> items)
      : items_(std::make_shared<std::vector<T>>(std::move(items))) {}

  List Clone() const { return List(*items_); }
  std::vector<T>& Items() const { return *items_; }

  // Reading and writing go through the handle, so a const List may still be filled.
  decltype(auto) operator[](size_t i) const { return items_->at(i); }
  size_t size() const { return items_->size(); }
  int Count() const { return static_cast<int>(items_->size()); }
  bool empty() const { return items_->empty(); }
  auto begin() const { return items_->begin(); }
  auto end() const { return items_->end(); }
  decltype(auto) front() const { return items_->at(0); }
  decltype(auto) back() const { return items_->at(items_->size() - 1); }
  void push_back(T item) const { items_->push_back(std::move(item)); }
  void Add(T item) const { items_->push_back(std::move(item)); }
  void Insert(size_t place, T item) const {
    items_->insert(items_->begin() + place, std::move(item));
  }
  void RemoveAt(size_t place) const { items_->erase(items_->begin() + place); }
  bool Remove(const T& item) const {  // the first that equals it
    auto found = std::find(items_->begin(), items_->end(), item);
    if (found == items_->end()) return false;
    items_->erase(found);
    return true;
  }
  bool Contains(const T& item) const { return std::find(begin(), end(), item) != end(); }
  int IndexOf(const T& item) const {  // -1 when it is not there
    auto found = std::find(begin(), end(), item);
    return found == end() ? -1 : static_cast<int>(found - begin());
  }
  void clear() const { items_->clear(); }
  void resize(size_t count) const { items_->resize(count); }
  bool SharesWith(const List& other) const { return items_ == other.items_; }

 private:
  std::shared_ptr<std::vector<T>> items_;
};

// A dictionary that keeps the order in which its keys came.
template <class K, class V>
class Map {
 public:
  using Entry = std::pair<K, V>;
  Map() : data_(std::make_shared<Data>()) {}

  Map Clone() const {
    Map copy;
    *copy.data_ = *data_;
    return copy;
  }
  V* Find(const K& key) const {
    auto found = data_->places.find(key);
    return found == data_->places.end() ? nullptr : &data_->entries[found->second].second;
  }
  bool Contains(const K& key) const { return data_->places.count(key) != 0; }
  V& At(const K& key) const {  // throws for a key that is not there
    return data_->entries[data_->places.at(key)].second;
  }
  V& operator[](const K& key) const {  // adds a default value when the key is new
    if (V* found = Find(key)) return *found;
    data_->places[key] = data_->entries.size();
    return data_->entries.emplace_back(key, V{}).second;
  }
  bool Remove(const K& key) const {
    auto found = data_->places.find(key);
    if (found == data_->places.end()) return false;
    data_->entries.erase(data_->entries.begin() + found->second);
    data_->places.clear();
    for (size_t i = 0; i < data_->entries.size(); i++) data_->places[data_->entries[i].first] = i;
    return true;
  }
  void clear() const { *data_ = {}; }
  size_t size() const { return data_->entries.size(); }
  int Count() const { return static_cast<int>(size()); }
  bool empty() const { return data_->entries.empty(); }
  auto begin() const { return data_->entries.begin(); }
  auto end() const { return data_->entries.end(); }
  const Entry& EntryAt(size_t place) const { return data_->entries.at(place); }

 private:
  struct Data {
    std::vector<Entry> entries;
    std::unordered_map<K, size_t> places;
  };
  std::shared_ptr<Data> data_;
};
