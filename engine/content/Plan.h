// What a scene or template is built of: its file is found, the templates that it is like are read,
// and all parameters are filled in. Blueprint.cpp makes objects of it.
#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/content/Reading.h"
#include "engine/content/Recipe.h"

struct ClassInfo;

namespace blueprint {

using Place = pugi::xml_node;  // where something stands, for messages

template <class... T>
void Complain(Place place, fmt::format_string<T...> format, T&&... values) {
  const recipe::Reading here(place);
  recipe::Complain(format, std::forward<T>(values)...);
}

struct Source {
  pugi::xml_node root;
  recipe::Parameters parameters;  // from the pattern
};

Source FindSource(const std::string& path);  // its own file, or what a pattern names

struct PlannedField {
  std::string name, text;
  Place place;
  std::vector<PlannedField> inner;  // <rewards id="1" count="2"/>: one record of a list
  bool isRecord = false;
};

struct PlannedComponent {
  const ClassInfo* info;
  Place place;
  std::vector<PlannedField> fields;
  std::string enabled;
};

struct Plan {
  Place place;
  std::map<std::string, std::string> own;  // name, at, turn, ...
  std::vector<PlannedComponent> components;
  std::vector<Plan> children;
  // <inside/>: no object, but the place for what the template's users write into it.
  enum { NoPlace, Closed, Open } inside = NoPlace;
  bool hasInside = false;  // somewhere below
};

// Fills the plan with a template's content. Its parameters are its other attributes, which the
// caller's values replace; their names are told, so that the caller knows what is left over.
bool ReadTemplate(const std::string& path, const recipe::Parameters& given, Plan& plan,
                  std::set<std::string>& parameterNames);
bool ReadScene(const std::string& name, Plan& plan);

}  // namespace blueprint
