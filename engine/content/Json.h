// Records to JSON text and back, by their FIELDS: keys in field order, compact, enums as numbers.
// A missing key leaves the record's default, an unknown key is ignored.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Describe.h"

enum class Nulls { Ignored, NoNumbers };  // NoNumbers: a null in a number column is an error

std::string JsonText(const void* value, const TypeInfo& type);
bool ReadJson(std::string_view text, void* value, const TypeInfo& type, Nulls nulls,
              std::string* error);

template <class T>
std::string ToJson(const T& record) {
  return JsonText(&record, TypeOf<T>());
}

// On failure the record keeps what it was and the error says where the text is wrong.
template <class T>
bool FromJson(std::string_view text, T& record, Nulls nulls = Nulls::Ignored,
              std::string* error = nullptr) {
  T fresh{};
  if (!ReadJson(text, &fresh, TypeOf<T>(), nulls, error)) return false;
  record = std::move(fresh);
  return true;
}

// A free look into any JSON text: members in their order; whatever is missing reads as none.
class JsonNode {
 public:
  static JsonNode Parse(std::string_view text);  // none for invalid text

  explicit operator bool() const { return node_ != nullptr; }
  bool IsObject() const;
  bool IsList() const;
  bool IsText() const;
  bool IsNumber() const;
  int Count() const;
  JsonNode operator[](std::string_view key) const;
  JsonNode operator[](int i) const;
  std::string KeyAt(int i) const;
  std::string Text(std::string_view otherwise = {}) const;  // also of a number
  int64_t Integer(int64_t otherwise = 0) const;             // also of a text that holds a number
  double Number(double otherwise = 0) const;
  bool Bool(bool otherwise = false) const;
  std::string Dump() const;
  // This part of the text as a record; the error says where in it something is wrong.
  bool Read(void* value, const TypeInfo& type, Nulls nulls, std::string* error) const;

 private:
  std::shared_ptr<const void> root_;
  const void* node_ = nullptr;
};
