// What every saved record goes through when it was read, from the disk or from the cloud.
// Afterwards its ids have rows in the tables and its numbers lie in their range: no rule has to ask
// again. What a table does not know leaves the record, but not the file: a table may be short for
// one start, and a player's heroes must outlive that.
#pragma once
#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/content/Json.h"

// All numbers down to the last list: none is negative, and none so high that counting on overflows.
void BoundNumbers(void* record, const TypeInfo& type);

void TellRepair(const std::string& file);

// Where the file of a record is to hold more than the record does.
class UnknownEntries {
 public:
  // `find` tells where the value lies by now, or none; `asSaved` makes the file's of it.
  void Add(auto find, auto asSaved) {
    exchanges_.push_back([=]() -> std::function<void()> {
      auto* value = find();
      if (!value) return [] {};
      return [value, live = std::exchange(*value, asSaved(*value))] { *value = live; };
    });
  }

  class InPlace {  // while one lives, the record is as its file is to be
   public:
    explicit InPlace(const UnknownEntries& entries) {
      for (const auto& exchange : entries.exchanges_) undo_.push_back(exchange());
    }
    ~InPlace() {
      for (; !undo_.empty(); undo_.pop_back()) undo_.back()();
    }
    InPlace(const InPlace&) = delete;

   private:
    std::vector<std::function<void()>> undo_;
  };
  static inline UnknownEntries* ofRepair = nullptr;  // of the record that is being repaired

 private:
  std::vector<std::function<std::function<void()>()>> exchanges_;
};

// True: there was something to repair, and the file has to be written. The log tells it once.
template <class Record>
bool RepairRecord(const std::string& file, Record& record, UnknownEntries& unknown, auto rules) {
  const std::string read = ToJson(record);
  unknown = {};
  UnknownEntries::ofRepair = &unknown;
  BoundNumbers(&record, TypeOf<Record>());
  rules();
  const UnknownEntries::InPlace asSaved(unknown);
  if (ToJson(record) == read) return false;
  TellRepair(file);
  return true;
}

// For the rules: entries that stay. The others are gone for good.
template <class T, class Stays>
void KeepIf(const List<T>& list, Stays stays) {
  std::erase_if(list.Items(), [&](const T& one) { return !stays(one); });
}

template <class K, class V, class Stays>
void KeepIf(const Map<K, V>& map, Stays stays) {
  std::vector<K> gone;
  for (const auto& [key, value] : map)
    if (!stays(key)) gone.push_back(key);
  for (const K& key : gone) map.Remove(key);
}

// The same for what a player has won, bought or found, but the file keeps the others.
template <class T>
void KeepKnown(auto find, const List<T>& list, auto isKnown) {
  std::vector<std::pair<size_t, T>> others;  // with their places
  size_t place = 0;
  KeepIf(list, [&](const T& one) {
    const bool stays = isKnown(one);
    if (!stays) others.emplace_back(place, one);
    place++;
    return stays;
  });
  if (others.empty()) return;
  UnknownEntries::ofRepair->Add(find, [others](const List<T>& known) {
    const List<T> all = known.Clone();
    for (const auto& [place, one] : others) all.Insert(std::min(place, all.size()), one);
    return all;
  });
}

template <class T>
void KeepKnown(List<T>& list, auto isKnown) {  // a field of the record, not of an entry
  KeepKnown([&list] { return &list; }, list, isKnown);
}

template <class K, class V>
void KeepKnown(Map<K, V>& map, auto isKnown) {
  const Map<K, V> others = map.Clone();
  KeepIf(map, isKnown);
  for (const auto& [key, value] : map) others.Remove(key);
  if (others.empty()) return;
  const auto withOthers = [others](const Map<K, V>& known) {
    const Map<K, V> all = known.Clone();
    for (const auto& [key, value] : others) all[key] = value;
    return all;
  };
  UnknownEntries::ofRepair->Add([&map] { return &map; }, withOthers);
}

// A rank or level that the table does not reach.
void LowerForNow(auto find, auto now) {
  const auto was = std::exchange(*find(), now);
  if (was > now)
    UnknownEntries::ofRepair->Add(find, [was](const auto& live) { return std::max(live, was); });
}

template <class T>
void DropRepeated(const List<T>& list) {
  std::vector<T> seen;
  KeepIf(list, [&](const T& one) {
    if (std::find(seen.begin(), seen.end(), one) != seen.end()) return false;
    seen.push_back(one);
    return true;
  });
}
