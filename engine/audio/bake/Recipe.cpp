/*
 * Turns XML files into a Book of recipes with all borrowing already worked out. Reader loads all
 * files before it reads a single recipe, so that one may borrow from a file named later. Read then
 * lays what a node is "like" underneath the node's own words and parts, calling itself for both
 * the lenders and the children. The finished recipes own their text, so the XML can go when
 * ReadRecipes returns.
 */
#include "engine/audio/bake/Recipe.h"

#include <algorithm>
#include <fstream>
#include <list>
#include <pugixml.hpp>

#include "engine/audio/bake/Sources.h"
#include "engine/audio/bake/Text.h"
#include "engine/platform/Log.h"
#include "engine/platform/ParseNumber.h"

namespace bake {
namespace {

// Only steps along "like" count, not nesting; two recipes that are like each other end here with a
// complaint.
constexpr int kDeepest = 9;  // one is like another, which is like another ...: this many at most

struct File {
  std::string path;
  pugi::xml_document document;
  std::vector<ptrdiff_t> lines;  // where each one ends

  // Line ends are gathered before parsing, since the warning below already needs PlaceOf. A file
  // that can't be opened reads as empty text: a warning and no recipes.
  explicit File(const std::string& path) : path(path) {
    std::ifstream in(path, std::ios::binary);
    const std::string text(std::istreambuf_iterator<char>(in), {});
    for (size_t i = 0; i < text.size(); ++i)
      if (text[i] == '\n') lines.push_back(ptrdiff_t(i));
    const auto result = document.load_buffer(text.data(), text.size());
    if (!result) Warn(PlaceOf(result.offset), "{}", result.description());
  }
  std::string PlaceOf(ptrdiff_t offset) const {
    const auto line = std::lower_bound(lines.begin(), lines.end(), offset);
    return path + ":" + std::to_string(line - lines.begin() + 1);
  }
};

class Reader {
 public:
  explicit Reader(const std::vector<std::string>& paths) {
    for (const std::string& path : paths) files_.emplace_back(path);
  }
  Book ReadAll() const {
    Book book;
    for (const File& file : files_)
      for (const auto node : file.document.document_element().children())
        if (node.type() == pugi::node_element) book.push_back(Read(node, file, 0));
    return book;
  }

 private:
  struct Found {
    pugi::xml_node node;
    const File* file;
  };
  // A list, because an xml_document can't be copied and Found points at the files.
  std::list<File> files_;

  // What a recipe borrows from is looked for beside it, then in all files.
  Found Called(const std::string& name, pugi::xml_node by, const File& here) const {
    // Only the first of that name is looked at. If it is the borrower itself, the search goes on
    // in the files, so a recipe may be like a namesake.
    const auto beside = by.parent().find_child_by_attribute(by.name(), "name", name.c_str());
    if (beside && beside != by) return {beside, &here};
    // Whatever isn't a piece, a mere part of a sound too, falls back on whole sounds.
    const char* element = by.name() == std::string("piece") ? "piece" : "sound";
    for (const File& file : files_) {
      const auto root = file.document.document_element();
      const auto found = root.find_child_by_attribute(element, "name", name.c_str());
      if (found && found != by) return {found, &file};
    }
    return {};
  }

  // What comes later wins: like="a b" takes a, lays b over it, and then the node's own attributes,
  // text and children over both.
  Recipe Read(pugi::xml_node node, const File& file, int depth) const {
    Recipe recipe{node.name(), file.PlaceOf(node.offset_debug()), {}, {}};
    for (const std::string& name : Split(node.attribute("like").value(), ' ')) {
      const Found parent = Called(name, node, file);
      if (parent.node && depth < kDeepest)
        Overlay(recipe, Read(parent.node, *parent.file, depth + 1));
      else
        Complain(recipe, "nothing else is called " + name);
    }
    recipe.words.erase("id");
    for (const auto attribute : node.attributes())
      recipe.words[attribute.name()] = attribute.value();
    if (const char* const notes = node.text().get(); recipe.element == "line" && *notes) {
      recipe.words["notes"] = notes;
      recipe.words.try_emplace("fill");  // that of the notes before ends with them
    }
    for (const auto child : node.children()) {
      if (child.type() != pugi::node_element) continue;
      Recipe part = Read(child, file, depth);
      if (recipe.element == "sound" && part.element != "line" && !SourceOf(part.element))
        Complain(part, "what is a " + part.element + "?");
      else
        Put(recipe, std::move(part));
    }
    return recipe;
  }

  static void Overlay(Recipe& recipe, const Recipe& by) {
    for (const auto& [key, value] : by.words) recipe.words[key] = value;
    for (const Recipe& part : by.parts) Put(recipe, part);
  }

  // A part that carries the name of an inherited one changes that one.
  static void Put(Recipe& recipe, Recipe part) {
    // Nameless parts are always added. The recipe's own parts are searched as well, so two lines
    // on one player become one unless they have names of their own.
    for (Recipe& old : recipe.parts)
      if (!part.Name().empty() && old.Name() == part.Name()) return Overlay(old, part);
    recipe.parts.push_back(std::move(part));
  }
};

}  // namespace

std::string Recipe::Word(const std::string& key, const std::string& otherwise) const {
  const auto it = words.find(key);
  return it == words.end() ? otherwise : it->second;
}

double Recipe::Number(const std::string& key, double otherwise) const {
  const auto it = words.find(key);
  return it == words.end() ? otherwise : LeadingNumber<double>(it->second);
}

std::string Recipe::Name() const { return Word("name", Word("on")); }

const Recipe* Find(const Book& recipes, const std::string& element, const std::string& name) {
  for (const Recipe& recipe : recipes)
    if (recipe.element == element && recipe.Name() == name) return &recipe;
  return nullptr;
}

Book ReadRecipes(const std::vector<std::string>& paths) { return Reader(paths).ReadAll(); }

void Complain(const Recipe& about, const std::string& what) { Warn(about.place, "{}", what); }

}  // namespace bake
