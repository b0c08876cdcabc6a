// The XML files of content/, and what is said about a mistake in one of them: file, line, element
// and what was expected. The game plays on.
//
//   const recipe::Reading here(node, {.attributes = "name length", .elements = "bone mark"});
//   recipe::Complain("there is no bone '{}'", name);     from however deep a call below
#pragma once
#include <fmt/format.h>

#include <functional>
#include <pugixml.hpp>
#include <string>

namespace recipe {

// The root element, valid for good. Empty when the file is missing or no XML.
pugi::xml_node ReadRoot(const std::string& file);

// Calls back with every element below the root elements of the XML files of a folder (and its
// subfolders, in the order of their names).
void ReadFolder(const std::string& folder, const std::function<void(pugi::xml_node)>& read);

struct Allowed {  // names parted by spaces; none: any
  const char* attributes = nullptr;
  const char* elements = nullptr;
};

// While it lives, complaints name this element, and the elements of other files that led to it.
class Reading {
 public:
  explicit Reading(pugi::xml_node element, Allowed allowed = {});
  ~Reading();
  Reading(const Reading&) = delete;
};

void ComplainOf(const std::string& mistake);
template <class... T>
void Complain(fmt::format_string<T...> format, T&&... values) {
  ComplainOf(fmt::format(format, std::forward<T>(values)...));
}

}  // namespace recipe
