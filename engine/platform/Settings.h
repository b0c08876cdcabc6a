// Small saved values of this machine, such as the window's place. What belongs to the player is in
// his profile. Every change is saved by itself, see SaveFiles.h.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace Settings {
bool Has(std::string_view key);
// `otherwise`: when the key is missing or holds the other type.
int32_t Int(std::string_view key, int32_t otherwise = 0);
std::string Text(std::string_view key, std::string_view otherwise = "");
void Set(std::string_view key, int32_t value);
void Set(std::string_view key, std::string_view value);
void Remove(std::string_view key);
}  // namespace Settings
