// Recipes: short XML elements that tell how something is made (models, clips, scenes, effects).
// Their words and numbers may name parameters: color="tier$level", at="0 $w/2+.1 0", "${id}_2".
// Mistakes in them are logged and passed over (Reading.h).
#pragma once
#include <glm/glm.hpp>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Math.h"

namespace pugi {
class xml_node;
}

namespace recipe {

// What stands for each $name. A value may name other parameters itself.
class Parameters {
 public:
  Parameters() = default;
  Parameters(std::initializer_list<std::pair<const std::string, std::string>> values)
      : values_(values) {}
  void Set(const std::string& name, std::string value) { values_[name] = std::move(value); }
  bool Has(const std::string& name) const { return values_.count(name) != 0; }
  const std::map<std::string, std::string>& All() const { return values_; }

  std::string Word(std::string_view text) const;  // every $name replaced
  float Number(std::string_view text) const;      // + - * / ( ) and $names, without spaces
  std::vector<float> Numbers(std::string_view text) const;  // parted by spaces
  bool Holds(std::string_view condition) const;             // level>3, rank=0, two<1

 private:
  std::map<std::string, std::string> values_;
};
inline const Parameters kNone;  // for texts that are filled in already

// Attributes as numbers. A single number stands for all three of a vector.
glm::vec3 Vector(const pugi::xml_node& node, const char* attribute, const Parameters& parameters,
                 glm::vec3 otherwise);
float Number(const pugi::xml_node& node, const char* attribute, const Parameters& parameters,
             float otherwise);
// A point on the ground is given by two numbers (x z), any other by three.
glm::vec3 GroundPoint(const pugi::xml_node& node, const char* attribute,
                      const Parameters& parameters);

std::vector<std::string> Words(std::string_view text);
std::vector<std::string> Counted(const std::string& word);  // "08..10" is 08 09 10, others stay
glm::vec3 ColorFromHex(std::string_view text);              // "fbc62f" or "#fbc62f", 0 to 1
Color ColorOf(std::string_view text);                       // as ColorFrom, but it complains

}  // namespace recipe
