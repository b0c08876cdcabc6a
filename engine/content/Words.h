// Scene files write the choices of some fields by word, across="left". The .cpp that registers the
// class lists the words, one for each value of the enum from 0 on:
//
//   REGISTER(Text, Graphic)
//   WORDS(Text, across, "left middle right")
//
// Fields without such a list are written as numbers.
#pragma once
#include <string_view>

struct ClassInfo;

bool AddWords(std::string_view owner, std::string_view field, const char* words);
const char* WordsFor(const ClassInfo& owner, std::string_view field);  // none: a number

#define WORDS(Class, field, words)                                      \
  [[maybe_unused]] static const bool ENGINE_JOIN(words_, __COUNTER__) = \
      (static_cast<void>(&Class::field), AddWords(#Class, #field, words));
