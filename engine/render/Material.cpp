#include "engine/render/Material.h"

#include <pugixml.hpp>
#include <sstream>

#include "engine/platform/Log.h"

const vec4* Material::Find(std::string_view name) const {
  for (const auto& [known, value] : values_)
    if (known == name) return &value;
  return nullptr;
}

void Material::Set(std::string_view name, vec4 value) {
  for (auto& [known, old] : values_)
    if (known == name) {
      old = value;
      return;
    }
  values_.emplace_back(name, value);
}

float Material::Float(std::string_view name, float otherwise) const {
  const vec4* value = Find(name);
  return value ? value->x : otherwise;
}

vec4 Material::Vector(std::string_view name, vec4 otherwise) const {
  const vec4* value = Find(name);
  return value ? *value : otherwise;
}

::Color Material::Color(std::string_view name, ::Color otherwise) const {
  const vec4* value = Find(name);
  return value ? ::Color{value->x, value->y, value->z, value->w} : otherwise;
}

std::unique_ptr<Material> Material::Read(const std::string& path) {
  static const pugi::xml_document table = [] {
    pugi::xml_document read;
    const std::string file = std::string(SOURCE_FOLDER) + "/content/materials.xml";
    if (const auto result = read.load_file(file.c_str()); !result)
      Error(file, "{}", result.description());
    return read;
  }();
  const pugi::xml_node node =
      table.child("materials").find_child_by_attribute("path", path.c_str());
  if (!node) return nullptr;
  auto material = std::make_unique<Material>();
  material->path = path;
  for (pugi::xml_attribute attribute : node.attributes()) {
    const std::string name = attribute.name();
    if (name == "look") material->look = attribute.value();
    if (name[0] != '_') continue;
    if (attribute.value()[0] == '#') {
      material->SetColor(name, ColorFrom(attribute.value()));
    } else {
      vec4 value{0};
      std::istringstream numbers(attribute.value());
      for (int i = 0; i < 4 && numbers >> value[i]; i++) {
      }
      material->SetVector(name, value);
    }
  }
  return material;
}
