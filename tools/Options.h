// The command line of a tool: words, name=value for the names that it knows, and -o with the file
// to write, if it writes one.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/platform/ParseNumber.h"

struct Options {
  std::map<std::string, float> values;  // with their defaults
  std::string file = {};                // with its default; none: it writes no file
  std::vector<std::string> words = {};

  bool Read(int count, char** texts) {  // false: something in it is unknown
    for (int i = 1; i < count; i++) {
      const std::string text = texts[i];
      const size_t equals = text.find('=');
      if (text == "-o" && i + 1 < count && !file.empty())
        file = texts[++i];
      else if (equals != text.npos && values.contains(text.substr(0, equals)))
        values[text.substr(0, equals)] = LeadingNumber<float>(&text[equals + 1]);
      else if (equals == text.npos && !text.starts_with('-'))
        words.push_back(text);
      else
        return false;
    }
    return true;
  }
  float operator[](const char* name) const { return values.at(name); }
  int Whole(const char* name) const { return static_cast<int>(values.at(name)); }
};
