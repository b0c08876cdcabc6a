// Recipes for sounds and music, as they stand in content/sound: an element of XML with its
// words (attributes) and parts. What it is "like" is already mixed in.
#pragma once
#include <map>
#include <string>
#include <vector>

namespace bake {

struct Recipe {
  std::string element;  // "sound", "piece", "kind"; below them "ring", "line", "player" ...
  std::string place;    // file and line, for complaints
  std::map<std::string, std::string> words;  // the attributes; note text is the word "notes"
  std::vector<Recipe> parts;

  bool Has(const std::string& key) const { return words.contains(key); }
  std::string Word(const std::string& key, const std::string& otherwise = "") const;
  bool Is(const std::string& key) const { return Word(key) == "yes"; }
  double Number(const std::string& key, double otherwise) const;
  std::string Name() const;  // a line is known by its player
};

using Book = std::vector<Recipe>;

const Recipe* Find(const Book& recipes, const std::string& element, const std::string& name);

// Reads all files together, as they borrow from each other. Faulty lines are named in the log and
// skipped.
Book ReadRecipes(const std::vector<std::string>& paths);

// A faulty recipe never stops the baking: say where, go on.
void Complain(const Recipe& about, const std::string& what);

}  // namespace bake
