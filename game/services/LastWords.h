// Why the game ends before it has begun, in the player's language.
#pragma once
#include <exception>
#include <string>

std::string LastWords(const std::exception& failure);
