#include "engine/render/Pixels.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

Pixels Pixels::Load(const std::string& file) {
  Pixels result;
  int channels;
  if (stbi_uc* data = stbi_load(file.c_str(), &result.width, &result.height, &channels, 4)) {
    result.rgba.assign(data, data + size_t(result.width) * result.height * 4);
    stbi_image_free(data);
  }
  return result;
}

bool Pixels::Save(const std::string& file) const {
  return stbi_write_png(file.c_str(), width, height, 4, rgba.data(), width * 4) != 0;
}

Pixels Pixels::Halved() const {
  Pixels half(width / 2, height / 2);
  for (int y = 0; y < half.height; y++)
    for (int x = 0; x < half.width; x++) {
      int alpha = 0, sum[3] = {};
      for (int k = 0; k < 4; k++) {
        const uint8_t* p = At(x * 2 + k % 2, y * 2 + k / 2);
        alpha += p[3];
        for (int c = 0; c < 3; c++) sum[c] += p[c] * p[3];
      }
      uint8_t* out = half.At(x, y);
      for (int c = 0; c < 3; c++) out[c] = alpha ? (sum[c] + alpha / 2) / alpha : 0;
      out[3] = (alpha + 2) / 4;
    }
  return half;
}

void Pixels::Paste(const Pixels& other, int left, int top) {
  const int x0 = std::max(0, -left), x1 = std::min(other.width, width - left);
  if (x1 <= x0) return;
  for (int y = std::max(0, -top); y < std::min(other.height, height - top); y++)
    std::memcpy(At(left + x0, top + y), other.At(x0, y), size_t(x1 - x0) * 4);
}

void Pixels::Outline(int pixels, std::array<uint8_t, 3> ink) {
  const Pixels before = *this;
  const int reach = pixels + 1;
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) {
      const int own = before.At(x, y)[3];
      if (own == 255) continue;
      float cover = 0;  // how much of this pixel the grown shape covers
      for (int dy = -reach; dy <= reach; dy++)
        for (int dx = -reach; dx <= reach; dx++) {
          if (x + dx < 0 || y + dy < 0 || x + dx >= width || y + dy >= height) continue;
          const int alpha = before.At(x + dx, y + dy)[3];
          if (!alpha) continue;
          const float edge = pixels + 0.5f - std::sqrt(float(dx * dx + dy * dy));
          cover = std::max(cover, std::clamp(edge, 0.f, 1.f) * alpha / 255);
        }
      if (cover <= 0) continue;
      uint8_t* p = At(x, y);
      const float a = own / 255.f, total = a + cover * (1 - a);
      for (int c = 0; c < 3; c++)
        p[c] = uint8_t((p[c] * a + ink[c] * (total - a)) / total + 0.5f);
      p[3] = uint8_t(total * 255 + 0.5f);
    }
}
