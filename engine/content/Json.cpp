/*
 * Moves values between memory and JSON by their TypeInfo, so that a described type needs no code
 * of its own. Write and Reader walk the same description, each with one switch over the kinds that
 * calls itself for records, lists and maps. JsonText and ReadJson handle whole documents; JsonNode
 * lets a caller pick single values from a parsed one, or hand a part of it to the Reader. Reading
 * passes over unknown keys and stops at the first misfit, leaving in place what was written before
 * it.
 */
#include "engine/content/Json.h"

#include <charconv>
#include <cstring>
#include <optional>
#include <utility>

#include "engine/object/Numbers.h"
#include "engine/platform/ParseJson.h"
#include "engine/platform/ParseNumber.h"

using Json = nlohmann::ordered_json;

namespace {

// ------------------------------------------------------------------------------------- write
double Shortest(float value) {  // 0.1f is written 0.1
  // to_chars gives the shortest text that reads back as the same float, and that text is then read
  // as a double. A plain conversion would make 0.1f into 0.10000000149011612.
  char text[32];
  const auto end = std::to_chars(text, text + sizeof text, value).ptr;
  double result = 0;
  std::from_chars(text, end, result);
  return result;
}

// JSON keys are texts, so numbers are spelled out. Whatever is neither Text nor Int64 is read as
// an int32, so a map must have one of these three as its key.
std::string KeyText(const void* key, const TypeInfo& type) {
  if (type.kind == Kind::Text) return *static_cast<const std::string*>(key);
  if (type.kind == Kind::Int64) return std::to_string(*static_cast<const int64_t*>(key));
  return std::to_string(*static_cast<const int32_t*>(key));
}

// The value must be count floats in a row, as vectors, quaternions and colors are here.
Json Floats(const void* value, int count) {
  Json list = Json::array();
  for (int i = 0; i < count; i++) list.push_back(Shortest(static_cast<const float*>(value)[i]));
  return list;
}

// Trusts the type blindly: value must point to exactly what it describes.
Json Write(const void* value, const TypeInfo& type) {
  switch (type.kind) {
    case Kind::Int32:
      return *static_cast<const int32_t*>(value);
    case Kind::Int64:
      return *static_cast<const int64_t*>(value);
    case Kind::Float:
      return Shortest(*static_cast<const float*>(value));
    case Kind::Double:
      return *static_cast<const double*>(value);
    case Kind::Bool:
      return *static_cast<const bool*>(value);
    case Kind::Text:
      return *static_cast<const std::string*>(value);
    case Kind::OptionalText: {
      const auto& text = *static_cast<const std::optional<std::string>*>(value);
      // An absent text becomes null. Reading null back changes nothing, so it does not clear a
      // text that is already there.
      return text ? Json(*text) : Json(nullptr);
    }
    case Kind::Vec2:
      return Floats(value, 2);
    case Kind::Vec3:
      return Floats(value, 3);
    case Kind::Vec4:
    case Kind::Quat:
    case Kind::Color:
      return Floats(value, 4);
    case Kind::Record: {
      Json object = Json::object();
      // The ordered Json keeps the members in field order, which is the order that Reader::Record
      // finds fastest.
      for (const Field& field : *type.fields())
        object.emplace(field.name,
                       Write(static_cast<const char*>(value) + field.offset, *field.type));
      return object;
    }
    case Kind::List: {
      Json list = Json::array();
      for (size_t i = 0, n = type.count(value); i < n; i++)
        list.push_back(Write(type.at(value, i), *type.element));
      return list;
    }
    case Kind::Map: {
      Json object = Json::object();
      for (size_t i = 0, n = type.count(value); i < n; i++)
        object.emplace(KeyText(type.keyAt(value, i), *type.key),
                       Write(type.at(value, i), *type.element));
      return object;
    }
    // The key still appears in its record, with null as its value; the Reader passes over these
    // kinds.
    case Kind::Link:
    case Kind::Asset:
    case Kind::Calls:
      return nullptr;  // belong to scenes
  }
  return nullptr;
}

// -------------------------------------------------------------------------------------- read
// None: it has a fraction, or is larger than any int64.
std::optional<int64_t> WholeNumber(const Json& json) {
  // Expects a number. Integers from 0 up may be held as uint64: 9223372036854775808 would turn
  // negative as an int64, hence the range check before get.
  if (!json.is_number_float()) {
    const bool tooLarge =
        json.is_number_unsigned() && !std::in_range<int64_t>(json.get<uint64_t>());
    return tooLarge ? std::nullopt : std::optional(json.get<int64_t>());
  }
  const double number = json.get<double>();  // 3.0 is a whole number too
  const int64_t whole = ToInt64(number);
  // Converting back shows whether anything was lost: 3.0 comes back as 3.0, while 3.5 equals no
  // whole number.
  return number == static_cast<double>(whole) ? std::optional(whole) : std::nullopt;
}

// Holds the state of one reading, so each document needs a new one. The path grows and shrinks
// with the descent and says in the error where the misfit lies, as in "items[2].name".
struct Reader {
  Nulls nulls;
  std::string error;
  std::string path;

  // Returns false in every case, so that callers can return it directly. The first error stays;
  // later ones do not replace it.
  bool Fail(const char* expected, const Json& found) {
    if (error.empty())
      error = path + ": expected " + expected + ", found " + found.dump().substr(0, 40);
    return false;
  }

  // True and false are taken for number fields as 1 and 0.
  template <class T>
  bool Number(const Json& json, void* value, const char* expected) {
    if (!json.is_number() && !json.is_boolean()) return Fail(expected, json);
    *static_cast<T*>(value) = json.is_boolean() ? static_cast<T>(json.get<bool>()) : json.get<T>();
    return true;
  }

  template <class T>
  bool Whole(const Json& json, void* value) {
    // What is not a number goes to Number, which takes true and false and refuses the rest with
    // this wording.
    if (!json.is_number()) return Number<T>(json, value, "a whole number");
    const std::optional<int64_t> whole = WholeNumber(json);
    if (!whole) return Fail("a whole number", json);
    // 3000000000 is whole but does not fit an int32. Nothing is written until both checks have
    // passed.
    if (!std::in_range<T>(*whole)) return Fail("a smaller number", json);
    *static_cast<T*>(value) = static_cast<T>(*whole);
    return true;
  }

  bool Floats(const Json& json, void* value, size_t count) {
    // The length must match exactly. If a later entry is no number, those before it have been
    // written already.
    if (!json.is_array() || json.size() != count) return Fail("a list of numbers", json);
    for (size_t i = 0; i < count; i++)
      if (!Number<float>(json[i], static_cast<float*>(value) + i, "a number")) return false;
    return true;
  }

  bool Text(const Json& json, std::string& text) {
    if (!json.is_string()) return Fail("a text", json);
    text = json.get_ref<const std::string&>();
    return true;
  }

  bool Read(const Json& json, void* value, const TypeInfo& type) {
    if (json.is_null()) {
      // Null normally leaves the value as it was. With NoNumbers it is an error for numbers and
      // Bool, which the comparison expects to stand first in Kind; other kinds accept it still.
      const bool number = type.kind <= Kind::Bool;
      return number && nulls == Nulls::NoNumbers ? Fail("a number", json) : true;
    }
    switch (type.kind) {
      case Kind::Int32:
        return Whole<int32_t>(json, value);
      case Kind::Int64:
        return Whole<int64_t>(json, value);
      case Kind::Float:
        return Number<float>(json, value, "a number");
      case Kind::Double:
        return Number<double>(json, value, "a number");
      case Kind::Bool:
        return Number<bool>(json, value, "true or false");
      case Kind::Text:
        return Text(json, *static_cast<std::string*>(value));
      case Kind::OptionalText:
        // emplace makes the string that Text writes into, so the optional holds an empty text when
        // reading fails.
        return Text(json, static_cast<std::optional<std::string>*>(value)->emplace());
      case Kind::Vec2:
        return Floats(json, value, 2);
      case Kind::Vec3:
        return Floats(json, value, 3);
      case Kind::Vec4:
      case Kind::Quat:
      case Kind::Color:
        return Floats(json, value, 4);
      case Kind::Record:
        return Record(json, value, type);
      case Kind::List:
        return ListOf(json, value, type);
      case Kind::Map:
        return MapOf(json, value, type);
      case Kind::Link:
      case Kind::Asset:
      case Kind::Calls:
        return true;
    }
    return true;
  }

  // Fields that the document does not mention keep their values.
  bool Record(const Json& json, void* value, const TypeInfo& type) {
    if (!json.is_object()) return Fail("an object", json);
    const std::vector<Field>& fields = *type.fields();
    // The search starts after the field found last and wraps around. With fields a, b, c and keys
    // in that order each is found at once; if c follows a, next is 1, one step leads to index 2,
    // and next becomes 0.
    size_t next = 0;  // keys mostly come in field order
    for (auto member = json.begin(); member != json.end(); ++member) {
      size_t i = 0;
      while (i < fields.size() && fields[(next + i) % fields.size()].name != member.key()) i++;
      // Skips an unknown key. It also catches a record without fields, before the remainder below
      // would divide by zero.
      if (i == fields.size()) continue;
      const Field& field = fields[(next + i) % fields.size()];
      next = (next + i + 1) % fields.size();
      const size_t length = path.size();
      path.append(path.empty() ? "" : ".").append(field.name);
      if (!Read(*member, static_cast<char*>(value) + field.offset, *field.type)) return false;
      // Cut back for the next member. On failure this is skipped, which does no harm: the error
      // has its copy of the path.
      path.resize(length);
    }
    return true;
  }

  bool ListOf(const Json& json, void* value, const TypeInfo& type) {
    if (!json.is_array()) return Fail("a list", json);
    // The list takes the length of the document; entries are then read in place.
    type.resize(value, json.size());
    for (size_t i = 0; i < json.size(); i++) {
      const size_t length = path.size();
      path += "[" + std::to_string(i) + "]";
      if (!Read(json[i], type.at(value, i), *type.element)) return false;
      path.resize(length);
    }
    return true;
  }

  bool MapOf(const Json& json, void* value, const TypeInfo& type) {
    if (!json.is_object()) return Fail("an object", json);
    // Emptied first, so that only the keys of the document remain, unlike in a record.
    type.resize(value, 0);
    for (auto member = json.begin(); member != json.end(); ++member) {
      const std::string& text = member.key();
      void* place = nullptr;
      if (type.key->kind == Kind::Text) {
        place = type.insert(value, &text);
      } else {
        const auto whole = ParseNumber<int64_t>(text);
        const bool isLong = type.key->kind == Kind::Int64;
        // "abc" is refused for any number key, "3000000000" only for an int32 one.
        if (!whole || (!isLong && !std::in_range<int32_t>(*whole)))
          return Fail("a number as key", text);
        const auto small = static_cast<int32_t>(*whole);
        // The key is passed by address without its width, so it must point to eight bytes for
        // Int64 and to four otherwise. The narrowed number is used only where the range was
        // checked.
        place = type.insert(value, isLong ? static_cast<const void*>(&*whole) : &small);
      }
      if (!Read(*member, place, *type.element)) return false;
    }
    return true;
  }
};

// The node must not be null; callers test node_ first.
const Json& At(const void* node) { return *static_cast<const Json*>(node); }

}  // namespace

std::string JsonText(const void* value, const TypeInfo& type) {
  // -1 puts everything on one line. With replace, bytes that are not valid UTF-8 become a
  // replacement character, where the default would throw.
  return Write(value, type).dump(-1, ' ', false, Json::error_handler_t::replace);
}

// On failure the value may be partly written. The error is touched only then, and may be null.
bool ReadJson(std::string_view text, void* value, const TypeInfo& type, Nulls nulls,
              std::string* error) {
  Reader reader{nulls, {}, {}};
  bool fine = false;
  try {
    const Json json = ParseJson(text, &reader.error);
    // A list type needs a list at the top, any other type an object. This also refuses a bare
    // null, which Read would accept as no change.
    const bool fitting = type.kind == Kind::List ? json.is_array() : json.is_object();
    // If ParseJson has left an error, Fail keeps it rather than naming the wrong kind.
    fine = fitting ? reader.Read(json, value, type) : reader.Fail("another kind of document", json);
  } catch (const Json::exception& problem) {
    reader.error = problem.what();
  }
  if (!fine && error) *error = reader.error;
  return fine;
}

JsonNode JsonNode::Parse(std::string_view text) {
  JsonNode node;
  auto json = std::make_shared<Json>(ParseJson(text));
  if (json->is_discarded()) return node;
  // The pointer must be taken before the move, which leaves json empty.
  node.node_ = json.get();
  node.root_ = std::move(json);
  return node;
}

bool JsonNode::IsObject() const { return node_ && At(node_).is_object(); }
bool JsonNode::IsList() const { return node_ && At(node_).is_array(); }
bool JsonNode::IsText() const { return node_ && At(node_).is_string(); }
bool JsonNode::IsNumber() const { return node_ && At(node_).is_number(); }
// Counts the entries of a list or the members of an object; for everything else, an empty node
// included, it is 0.
int JsonNode::Count() const {
  return node_ && At(node_).is_structured() ? static_cast<int>(At(node_).size()) : 0;
}

// A missing key, a null and a node that is no object all give an empty node, so lookups can be
// chained without checks between them.
JsonNode JsonNode::operator[](std::string_view key) const {
  JsonNode child;
  if (!IsObject()) return child;
  const auto found = At(node_).find(std::string(key));
  if (found == At(node_).end() || found->is_null()) return child;
  // Sharing the root keeps the whole document alive for as long as a child is held, since node_
  // points into it.
  child.root_ = root_;
  child.node_ = &*found;
  return child;
}

// Works for objects too, in member order, so that KeyAt(i) names the same entry. Unlike the lookup
// by key, it returns a node for a null entry.
JsonNode JsonNode::operator[](int i) const {
  JsonNode child;
  if (i < 0 || i >= Count()) return child;
  auto place = At(node_).begin();
  std::advance(place, i);
  child.root_ = root_;
  child.node_ = &*place;
  return child;
}

std::string JsonNode::KeyAt(int i) const {
  if (!IsObject() || i < 0 || i >= Count()) return {};
  auto place = At(node_).begin();
  std::advance(place, i);
  return place.key();
}

// A number is given as its JSON text, 12 as "12". True, false, lists and objects give the default.
std::string JsonNode::Text(std::string_view otherwise) const {
  if (IsText()) return At(node_).get<std::string>();
  return IsNumber() ? At(node_).dump() : std::string(otherwise);
}

// A float goes through ToInt64 and is not refused for its fraction, as the Reader would do. An
// integer beyond int64 gives the default, and a text such as "12" is parsed.
int64_t JsonNode::Integer(int64_t otherwise) const {
  if (IsNumber())
    return At(node_).is_number_float() ? ToInt64(At(node_).get<double>())
                                       : WholeNumber(At(node_)).value_or(otherwise);
  return ParseNumber<int64_t>(Text()).value_or(otherwise);
}

double JsonNode::Number(double otherwise) const {
  if (IsNumber()) return At(node_).get<double>();
  return ParseNumber<double>(Text()).value_or(otherwise);
}

// Only true and false count; 1 or "true" give the default.
bool JsonNode::Bool(bool otherwise) const {
  return node_ && At(node_).is_boolean() ? At(node_).get<bool>() : otherwise;
}

std::string JsonNode::Dump() const { return node_ ? At(node_).dump() : ""; }

// Takes any kind at the top, even a single number, where ReadJson wants a list or an object. An
// empty node fails with an empty error.
bool JsonNode::Read(void* value, const TypeInfo& type, Nulls nulls, std::string* error) const {
  Reader reader{nulls, {}, {}};
  const bool fine = node_ && reader.Read(At(node_), value, type);
  if (!fine && error) *error = reader.error;
  return fine;
}
