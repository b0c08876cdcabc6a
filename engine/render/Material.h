// A look with named values, which code and clips change: "_X" moves a sheen, "_White" bleaches.
// Whoever draws reads the values it knows. content/materials.xml lists those that are loaded by
// path.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/object/Math.h"

class Material {
 public:
  std::string path;
  // Which drawing its values are for: "picture", "sweep", "dissolve", "spotlight", ...
  std::string look;

  bool Has(std::string_view name) const { return Find(name) != nullptr; }
  bool IsEmpty() const { return values_.empty(); }
  float Float(std::string_view name, float otherwise = 0) const;
  vec4 Vector(std::string_view name, vec4 otherwise = vec4(0)) const;
  ::Color Color(std::string_view name, ::Color otherwise = {}) const;
  void SetFloat(std::string_view name, float value) { Set(name, vec4(value, 0, 0, 0)); }
  void SetVector(std::string_view name, vec4 value) { Set(name, value); }
  void SetColor(std::string_view name, ::Color value) {
    Set(name, {value.r, value.g, value.b, value.a});
  }

  static std::unique_ptr<Material> Read(const std::string& path);

 private:
  const vec4* Find(std::string_view name) const;
  void Set(std::string_view name, vec4 value);
  std::vector<std::pair<std::string, vec4>> values_;  // a handful
};
