/*
 * Resizes a picture by blending the two nearest rows and columns, and turns it upright on the way.
 * Draw notes the sources of each column, Widened stretches single rows sideways and keeps two of
 * them, and Mix blends such a pair into each row of the result. The buffers stay between calls, so
 * two threads may not share one Stretch.
 */
#include "engine/render/Stretch.h"

#include <algorithm>
#include <utility>

// Twice as many bytes at once where the processor can.
#ifdef __x86_64__
#define WIDE __attribute__((target_clones("avx2", "default")))
#else
#define WIDE
#endif

namespace {

struct Between {  // two neighbours
  int first, second;
  uint16_t part;  // of the second, in 256
};
Between At(int place, int from, int to) {
  // Pixel centres are matched: from 2 to 4 pixels, place 1 lies at .25, so part is 64. Place 0
  // lies at -.25 and is clamped to the first pixel alone.
  const float at = (float(place) + .5f) * float(from) / float(to) - .5f;
  const int first = std::clamp(int(at), 0, from - 1);
  return {first, std::min(first + 1, from - 1),
          uint16_t(std::clamp((at - float(first)) * 256, 0.f, 255.f))};
}

uint8_t Mixed(uint8_t a, uint8_t b, uint16_t part) {
  // The weights add up to 256 and 128 rounds; the largest sum, 65408, still fits 16 bits.
  return uint8_t(uint16_t(a * (256 - part) + b * part + 128) >> 8);
}

uint8_t* Bytes(uint32_t* pixels) { return reinterpret_cast<uint8_t*>(pixels); }

WIDE void Mix(const uint8_t* __restrict a, const uint8_t* __restrict b,
              const uint8_t* __restrict parts, uint8_t* __restrict to, size_t count) {
  for (size_t i = 0; i < count; i++) to[i] = Mixed(a[i], b[i], parts[i]);
}
WIDE void Mix(const uint8_t* __restrict a, const uint8_t* __restrict b, uint16_t part,
              uint8_t* __restrict to, size_t count) {
  for (size_t i = 0; i < count; i++) to[i] = Mixed(a[i], b[i], part);
}

}  // namespace

void Stretch::Draw(const std::vector<uint32_t>& picture, glm::ivec2 size, const Raster& to) {
  const auto row = [&](int number) { return &picture[size_t(size.y - 1 - number) * size.x]; };
  const size_t width = to.size.x;
  if (size == to.size) {
    for (int y = 0; y < size.y; y++) std::copy_n(row(y), width, to.pixels + size_t(y) * to.pitch);
    return;
  }
  columns_.resize(width), parts_.resize(width * 4), pairs_.resize(width * 2);
  for (size_t x = 0; x < width; x++) {
    const Between from = At(int(x), size.x, to.size.x);
    columns_[x] = {from.first, from.second};
    std::fill_n(&parts_[x * 4], 4, uint8_t(from.part));
  }
  // Numbers from the last call would pass off rows of an older picture as this one's.
  for (Row& widened : rows_) widened.number = -1, widened.pixels.resize(width);
  for (int y = 0; y < to.size.y; y++) {
    const Between rows = At(y, size.y, to.size.y);
    const uint8_t* first = Widened(row(rows.first), rows.first);
    const uint8_t* second = Widened(row(rows.second), rows.second);
    Mix(first, second, rows.part, Bytes(to.pixels + size_t(y) * to.pitch), width * 4);
  }
}

const uint8_t* Stretch::Widened(const uint32_t* row, int number) {
  // Neighbouring rows differ in parity, so fetching the second never overwrites the first.
  Row& result = rows_[number % 2];
  if (std::exchange(result.number, number) != number) {
    const size_t width = columns_.size();
    uint32_t *first = pairs_.data(), *second = first + width;
    for (size_t x = 0; x < width; x++)
      first[x] = row[columns_[x].left], second[x] = row[columns_[x].right];
    Mix(Bytes(first), Bytes(second), parts_.data(), Bytes(result.pixels.data()), width * 4);
  }
  return Bytes(result.pixels.data());
}
