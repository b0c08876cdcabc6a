// Every JSON text from outside the program is read here: saves, settings, replies of a server.
#pragma once
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

// Discarded (`is_discarded`) for invalid text, and for one nested so deeply that reading or writing
// it would overflow the stack.
nlohmann::ordered_json ParseJson(std::string_view text, std::string* error = nullptr);

// The plain files that the game writes, settings and paid orders, end with a checksum: a byte that
// the disk has changed must not pass for another setting or order. A text without one may have been
// written by hand.
std::string WithChecksum(nlohmann::ordered_json object);
// Discarded: no JSON object, or one that was changed.
nlohmann::ordered_json ParseChecked(std::string_view text);
