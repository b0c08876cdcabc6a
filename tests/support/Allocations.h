// How often the program asked for memory so far.
#pragma once
#include <cstdint>

int64_t Allocations();
