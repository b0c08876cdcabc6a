// Small values by key that outlive the program and belong to this machine, not to the player's
// profile. Every change is saved by itself, see SaveFiles.h.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace Settings {
bool Has(std::string_view key);
int32_t Int(std::string_view key, int32_t otherwise = 0);  // a key that holds the other kind
std::string Text(std::string_view key, std::string_view otherwise = "");  // counts as missing
void Set(std::string_view key, int32_t value);
void Set(std::string_view key, std::string_view value);
void Remove(std::string_view key);
}  // namespace Settings
