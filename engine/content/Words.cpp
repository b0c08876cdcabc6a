/*
 * Keeps one list of words for each class and field, and looks it up from a class towards its
 * bases, so the nearest list wins.
 */
#include "engine/content/Words.h"

#include <map>
#include <string>

#include "engine/object/Describe.h"

namespace {
std::map<std::pair<std::string_view, std::string_view>, const char*>& All() {
  // Built on first use: WORDS adds to it from static initialisers, whose order across files is not
  // fixed.
  static auto* words = new std::map<std::pair<std::string_view, std::string_view>, const char*>;
  return *words;
}
}  // namespace

bool AddWords(std::string_view owner, std::string_view field, const char* words) {
  return All().emplace(std::pair(owner, field), words).second;
}

const char* WordsFor(const ClassInfo& owner, std::string_view field) {
  for (const ClassInfo* one = &owner; one; one = one->base)
    if (const auto found = All().find({one->name, field}); found != All().end())
      return found->second;
  return nullptr;
}
