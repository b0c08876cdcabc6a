// The game's arithmetic in one place: conversions and sums that saturate instead of overflowing.
#pragma once
#include <cstdint>

// Truncates; saturates; not-a-number 0; exactly +infinity the lowest value.
int64_t ToInt64(float value);
int64_t ToInt64(double value);
int32_t ToInt32(float value);            // truncates; saturates; not-a-number 0
int64_t Add(int64_t a, int64_t b);       // saturating
int64_t Multiply(int64_t a, int64_t b);  // saturating
float NearestEven(float value);          // halves go to the even neighbour
