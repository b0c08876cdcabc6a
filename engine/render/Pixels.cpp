/*
 * Reads and writes picture files through stb and edits pictures in memory. Both libraries are
 * compiled into this unit as static functions, so they do not clash with other copies. Four
 * channels are asked for whatever the file holds, which matches the layout of `rgba`.
 */
#include "engine/render/Pixels.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#define STBI_NO_SIMD  // it serves JPEG files alone, and does not compile without optimization
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace {
Pixels Taken(stbi_uc* data, int width, int height) {
  // A failed read arrives as null and leaves as an empty picture. Otherwise `data` must come from
  // stb, as it is copied and freed here.
  if (!data) return {};
  Pixels result(width, height);
  std::memcpy(result.rgba.data(), data, result.rgba.size());
  stbi_image_free(data);
  return result;
}
}  // namespace

Pixels Pixels::Load(const std::string& file) {
  int width = 0, height = 0, channels;
  stbi_uc* data = stbi_load(file.c_str(), &width, &height, &channels, 4);
  return Taken(data, width, height);
}

Pixels Pixels::Decode(std::string_view bytes, int longestSide) {
  const auto* from = reinterpret_cast<const stbi_uc*>(bytes.data());
  const int size = static_cast<int>(bytes.size());
  int width = 0, height = 0, channels;
  // The size is read from the header first, so a picture that is too large is refused before
  // memory is taken for its pixels.
  if (!stbi_info_from_memory(from, size, &width, &height, &channels) ||
      std::max(width, height) > longestSide)
    return {};
  stbi_uc* data = stbi_load_from_memory(from, size, &width, &height, &channels, 4);
  return Taken(data, width, height);
}

bool Pixels::Save(const std::string& file) const {
  if (file.ends_with(".jpg"))
    return stbi_write_jpg(file.c_str(), width, height, 4, rgba.data(), 85) != 0;
  return stbi_write_png(file.c_str(), width, height, 4, rgba.data(), width * 4) != 0;
}

std::string Pixels::Png() const {
  std::string bytes;
  const auto append = [](void* to, void* data, int size) {
    // stb takes a plain function, so the lambda captures nothing and gets the string through the
    // pointer.
    static_cast<std::string*>(to)->append(static_cast<const char*>(data), size_t(size));
  };
  stbi_write_png_to_func(append, &bytes, width, height, 4, rgba.data(), width * 4);
  return bytes;
}

Pixels Pixels::Halved() const {
  // With an odd size the last row or column is dropped: 5 pixels become 2.
  Pixels half(width / 2, height / 2);
  for (int y = 0; y < half.height; y++)
    for (int x = 0; x < half.width; x++) {
      int alpha = 0, sum[3] = {};
      for (int k = 0; k < 4; k++) {
        const uint8_t* p = At(x * 2 + k % 2, y * 2 + k / 2);
        alpha += p[3];
        // Weighting keeps the hidden colour of clear pixels out: one opaque red pixel among three
        // clear ones gives full red with alpha 64, not a darker red.
        for (int c = 0; c < 3; c++) sum[c] += p[c] * p[3];
      }
      uint8_t* out = half.At(x, y);
      for (int c = 0; c < 3; c++) out[c] = alpha ? (sum[c] + alpha / 2) / alpha : 0;
      out[3] = (alpha + 2) / 4;
    }
  return half;
}

void Pixels::Paste(const Pixels& other, int left, int top) {
  // The columns that fall inside: 10 wide, pasted at -3 into 8, copies columns 3 to 9. Without the
  // check below, a negative width would become a huge size.
  const int x0 = std::max(0, -left), x1 = std::min(other.width, width - left);
  if (x1 <= x0) return;
  for (int y = std::max(0, -top); y < std::min(other.height, height - top); y++)
    std::memcpy(At(left + x0, top + y), other.At(x0, y), size_t(x1 - x0) * 4);
}

// Every pixel at the shape's edge stamps a disc; the inner ones could add nothing to it.
void Pixels::Outline(int pixels, std::array<uint8_t, 3> ink) {
  // One more than asked for, because the disc's soft rim reaches half a pixel beyond `pixels`.
  const int reach = pixels + 1, side = 2 * reach + 1;
  std::vector<float> disc(size_t(side) * side), cover(size_t(width) * height);
  for (int dy = -reach; dy <= reach; dy++)
    for (int dx = -reach; dx <= reach; dx++)
      disc[size_t(dy + reach) * side + dx + reach] =
          std::clamp(pixels + 0.5f - std::sqrt(float(dx * dx + dy * dy)), 0.f, 1.f) / 255;

  // Neighbours outside the picture do not count, so a shape cut off by the border has no edge
  // there. A half-clear pixel is an edge itself.
  const auto isEdge = [&](int x, int y) {
    for (int dy = -1; dy <= 1; dy++)
      for (int dx = -1; dx <= 1; dx++)
        if (x + dx >= 0 && y + dy >= 0 && x + dx < width && y + dy < height &&
            At(x + dx, y + dy)[3] < 255)
          return true;
    return false;
  };
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) {
      // This pass only reads the picture and gathers in `cover`; writing at once would make the
      // new line grow again.
      const int alpha = At(x, y)[3];
      if (!alpha || !isEdge(x, y)) continue;
      for (int v = std::max(0, y - reach); v <= std::min(height - 1, y + reach); v++)
        for (int u = std::max(0, x - reach); u <= std::min(width - 1, x + reach); u++) {
          float& covered = cover[size_t(v) * width + u];  // how much the grown shape covers
          covered = std::max(covered, disc[size_t(v - y + reach) * side + u - x + reach] * alpha);
        }
    }
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) {
      uint8_t* p = At(x, y);
      const float covered = cover[size_t(y) * width + x], own = p[3] / 255.f;
      if (covered <= 0 || p[3] == 255) continue;
      // The ink lies under what is there: own alpha .5 over full cover gives 1 and half of each
      // colour. `total` is above zero because uncovered pixels were skipped.
      const float total = own + covered * (1 - own);
      for (int c = 0; c < 3; c++)
        p[c] = uint8_t((p[c] * own + ink[c] * (total - own)) / total + 0.5f);
      p[3] = uint8_t(total * 255 + 0.5f);
    }
}
