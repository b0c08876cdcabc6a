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

// What the file of a record holds and the record does not: each puts something back into a copy of
// the record, which is then written.
template <class Record>
using Unknown = std::vector<std::function<void(Record& file)>>;

template <class Record>
Record WithUnknown(const Record& record, const Unknown<Record>& unknown) {
  if (unknown.empty()) return record;
  Record file;
  FromJson(ToJson(record), file);  // with lists of its own
  for (const auto& putBack : unknown) putBack(file);
  return file;
}

// True: there was something to repair, and the file has to be written. The log tells it once.
template <class Record>
bool RepairRecord(const std::string& file, Record& record, Unknown<Record>& unknown, auto rules) {
  const std::string read = ToJson(record);
  unknown.clear();
  BoundNumbers(&record, TypeOf<Record>());
  rules();
  if (ToJson(WithUnknown(record, unknown)) == read) return false;
  TellRepair(file);
  return true;
}

// For the rules: entries that stay. The others are gone for good.
template <class T, class Stays>
void KeepIf(List<T>& list, Stays stays) {
  std::erase_if(list.Items(), [&](const T& one) { return !stays(one); });
}

template <class K, class V, class Stays>
void KeepIf(Map<K, V>& map, Stays stays) {
  std::vector<K> gone;
  for (const auto& [key, value] : map)
    if (!stays(key)) gone.push_back(key);
  for (const K& key : gone) map.Remove(key);
}

template <class T>
auto TakeOthers(List<T>& list, auto stays) {
  std::vector<std::pair<size_t, T>> others;  // with their places
  for (size_t place = 0; place < list.size(); place++)
    if (!stays(list[place])) others.emplace_back(place, list[place]);
  KeepIf(list, stays);
  return others;
}
template <class T>
void PutBack(List<T>& list, const std::vector<std::pair<size_t, T>>& others) {
  for (const auto& [place, one] : others) list.Insert(std::min(place, list.size()), one);
}

template <class K, class V>
auto TakeOthers(Map<K, V>& map, auto stays) {
  Map<K, V> others = map.Clone();
  KeepIf(map, stays);
  for (const auto& [key, value] : map) others.Remove(key);
  return others;
}
template <class K, class V>
void PutBack(Map<K, V>& map, const Map<K, V>& others) {
  for (const auto& [key, value] : others) map[key] = value;
}

// The same for what a player has won, bought or found, but the file keeps the others. `field` finds
// the list or map in any copy of the record: a pointer to a member, or a function.
template <class Record>
void KeepKnown(Record& record, Unknown<Record>& unknown, auto field, auto isKnown) {
  const auto others = TakeOthers(std::invoke(field, record), isKnown);
  if (others.empty()) return;
  unknown.push_back([=](Record& file) { PutBack(std::invoke(field, file), others); });
}

// A rank or level that the table does not reach. The file keeps it unless the player has come
// further since. What counts together, such as rank and level, is one `std::tie`.
template <class Record, class Value>
void LowerForNow(Record& record, Unknown<Record>& unknown, auto field, Value now) {
  const Value was = std::invoke(field, record);
  std::invoke(field, record) = now;
  if (was > now)
    unknown.push_back([=](Record& file) {
      if (std::invoke(field, file) < was) std::invoke(field, file) = was;
    });
}

template <class T>
void DropRepeated(List<T>& list) {
  std::vector<T> seen;
  KeepIf(list, [&](const T& one) {
    if (std::find(seen.begin(), seen.end(), one) != seen.end()) return false;
    seen.push_back(one);
    return true;
  });
}
