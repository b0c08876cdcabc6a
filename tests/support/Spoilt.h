// Damages a text at random, for fuzz tests of whatever reads files and answers.
#pragma once
#include <array>
#include <string>

#include "engine/time/Chance.h"

inline std::string Spoilt(std::string text) {
  constexpr std::array pieces{
      "\"",   "{",       "[", "}", "]", "null", "-1", "9e999", "99999999999999999999",
      "\xff", "\\u0000", ",", ":"};
  for (int changes = Chance::Int(1, 6); changes > 0 && !text.empty(); changes--) {
    const size_t at = Chance::Int(0, static_cast<int>(text.size()));
    const size_t length = Chance::Int(1, 40);
    switch (Chance::Int(0, 4)) {
      case 0:
        text[at] = static_cast<char>(Chance::Int(0, 256));
        break;
      case 1:
        text.erase(at, length);
        break;
      case 2:
        text.insert(at, text.substr(at, length));
        break;
      default:
        text.replace(at, Chance::Int(0, 2), pieces[Chance::Int(0, std::ssize(pieces))]);
    }
  }
  return text;
}
