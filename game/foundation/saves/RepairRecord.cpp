/*
 * Walks a record by its type description and forces its numbers into range, in place; also tells
 * whether a JSON text could belong to a record type. BoundNumbers calls itself for fields and for
 * elements of lists and maps until it reaches plain numbers, which Bound corrects.
 */
#include "game/foundation/saves/RepairRecord.h"

#include "engine/platform/Log.h"
#include "game/foundation/tables/StagePoint.h"

namespace {
constexpr int32_t kMostOfAnInt = 2'100'000'000;  // seconds since 1970 are among them
constexpr int64_t kMostOfALong = 1'000'000'000'000'000;
constexpr float kMostOfAFraction = 1e9;

template <class T>
void Bound(void* value, T most) {
  T& number = *static_cast<T*>(value);
  // Written this way round because NaN fails every comparison and so becomes 0 too. Above the
  // limit, an Int32 of 2,140,000,000 becomes 1,890,000,000, while exactly 2,100,000,000 stays.
  if (!(number >= 0))  // or no number at all
    number = 0;
  else if (number > most)
    number = most / 10 * 9;  // with room to count on
}
}  // namespace

void BoundNumbers(void* record, const TypeInfo& type) {
  switch (type.kind) {
    case Kind::Int32:
      return Bound(record, kMostOfAnInt);
    case Kind::Int64:
      return Bound(record, kMostOfALong);
    case Kind::Float:
      return Bound(record, kMostOfAFraction);
    case Kind::Double:
      // The limit is a float, so the type has to be given: deduced, it would treat the eight bytes
      // as a float of four.
      return Bound<double>(record, kMostOfAFraction);
    case Kind::Record:
      if (&type == &TypeOf<StagePoint>()) return;  // the map's tiles count from its middle
      for (const Field& field : *type.fields())
        BoundNumbers(static_cast<char*>(record) + field.offset, *field.type);
      return;
    case Kind::List:
    case Kind::Map:
      for (size_t i = 0; i < type.count(record); i++)
        BoundNumbers(type.at(record, i), *type.element);
      return;
    default:
      return;
  }
}

bool HasKeyOf(const std::string& json, const TypeInfo& type) {
  const JsonNode text = JsonNode::Parse(json), first = text.IsList() ? text[0] : text;
  const TypeInfo& record = type.kind == Kind::List ? *type.element : type;
  // An empty record has no key to compare and passes; otherwise one known key is enough.
  if (first.Count() == 0) return true;
  return std::ranges::any_of(*record.fields(),
                             [&](const Field& field) { return bool(first[field.name]); });
}

void TellRepair(const std::string& file) {
  Warn(file, "entries that no table has are gone, and numbers are back in their range");
}
