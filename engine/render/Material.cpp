/*
 * Keeps named values as vectors of four in a short list that is searched from the front. A single
 * number lives in x, a colour in all four. Setting replaces a known name or appends a new one, and
 * getters fall back on the caller's value; Read fills a material from its entry in the content.
 */
#include "engine/render/Material.h"

#include "engine/content/Reading.h"
#include "engine/content/Recipe.h"
#include "engine/platform/Files.h"

// The pointer holds only until the next Set, which may move the list.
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
  const pugi::xml_node node =
      recipe::ReadRoot(ContentPath("materials.xml")).find_child_by_attribute("path", path.c_str());
  // A path that is not listed gives null, not an empty material.
  if (!node) return nullptr;
  const recipe::Reading here(node);
  auto material = std::make_unique<Material>();
  material->path = path;
  for (pugi::xml_attribute attribute : node.attributes()) {
    const std::string name = attribute.name();
    if (name == "look") material->look = attribute.value();
    // Only names with a leading underscore are values; "path" and the like end here.
    if (name[0] != '_') continue;
    if (attribute.value()[0] == '#') {
      material->SetColor(name, recipe::ColorOf(attribute.value()));
    } else {
      vec4 value{0};
      const std::vector<float> numbers = recipe::Parameters().Numbers(attribute.value());
      // Numbers not given stay 0, those after the fourth are ignored: 2 and 3 give (2, 3, 0, 0).
      for (int i = 0; i < 4 && i < std::ssize(numbers); i++) value[i] = numbers[i];
      material->SetVector(name, value);
    }
  }
  return material;
}
