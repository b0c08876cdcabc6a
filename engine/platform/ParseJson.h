// Every JSON text from outside the program is read here: saves, settings, replies of a server.
#pragma once
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

// Discarded (`is_discarded`) for invalid text, and for one nested so deeply that reading or writing
// it would overflow the stack.
nlohmann::ordered_json ParseJson(std::string_view text, std::string* error = nullptr);

// For plain files, settings and paid orders: a byte that the disk has changed must not pass for
// another setting. ParseChecked also takes a text without a checksum, as written by hand.
std::string WithChecksum(nlohmann::ordered_json object);
// Discarded: no JSON object, or a wrong checksum.
nlohmann::ordered_json ParseChecked(std::string_view text);
