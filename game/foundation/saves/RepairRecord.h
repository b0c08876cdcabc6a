// What every saved record goes through when it was read, from the disk or from the cloud.
// Afterwards its ids have rows in the tables and its numbers lie in their range: no rule has to ask
// again.
#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/content/Json.h"

// All numbers down to the last list: none is negative, and none so high that counting on overflows.
void BoundNumbers(void* record, const TypeInfo& type);

void TellRepair(const std::string& file);

// True: there was something to repair. The log tells it once.
template <class Record>
bool RepairRecord(const std::string& file, Record& record, auto rules) {
  const std::string read = ToJson(record);
  BoundNumbers(&record, TypeOf<Record>());
  rules();
  if (ToJson(record) == read) return false;
  TellRepair(file);
  return true;
}

// For the rules: entries that stay.
template <class T, class Stays>
void KeepIf(const List<T>& list, Stays stays) {
  std::erase_if(list.Items(), [&](const T& one) { return !stays(one); });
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

template <class K, class V, class Stays>
void KeepIf(const Map<K, V>& map, Stays stays) {
  std::vector<K> gone;
  for (const auto& [key, value] : map)
    if (!stays(key)) gone.push_back(key);
  for (const K& key : gone) map.Remove(key);
}
