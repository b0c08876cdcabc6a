#include "engine/ui/GlyphAtlas.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/render/Gpu.h"
#include "engine/ui/Letters.h"

namespace {
constexpr int kSide = 2048, kFirstSide = 256, kGap = 1;

std::unique_ptr<gpu::Texture> Clear(int height) {
  return std::make_unique<gpu::Texture>(kSide, height, gpu::Texture::Format::Gray,
                                        std::vector<uint8_t>(size_t(kSide) * height).data());
}
}  // namespace

GlyphAtlas::GlyphAtlas() : sheet_(Clear(kFirstSide)) {}
GlyphAtlas::~GlyphAtlas() = default;

bool GlyphAtlas::MakeRoom() {
  if (sheet_->Height() == kSide) {
    const bool wasEmpty = x_ == 0 && y_ == 0;
    sheet_ = Clear(kSide);  // new letters cover the old ones only in part
    spots_.clear();
    x_ = y_ = rowHeight_ = 0;
    return !wasEmpty;
  }
  std::unique_ptr<gpu::Texture> larger = Clear(sheet_->Height() * 2);
  larger->Copy(*sheet_);
  sheet_ = std::move(larger);
  for (auto& [key, spot] : spots_) spot.part.y /= 2, spot.part.w /= 2;
  return true;
}

// Rows from the top, filled from the left.
bool GlyphAtlas::Place(int width, int height, int& x, int& y) {
  if (x_ + width > kSide) y_ += rowHeight_, x_ = rowHeight_ = 0;
  if (y_ + height > sheet_->Height() || width > kSide) return false;
  x = x_, y = y_;
  x_ += width;
  rowHeight_ = std::max(rowHeight_, height);
  return true;
}

const GlyphAtlas::Spot* GlyphAtlas::Find(uint8_t face, uint32_t glyph, float size, float outline,
                                         int quarter) {
  const uint64_t sizeKey = uint64_t(std::lround(size * 8)),
                 lineKey = uint64_t(std::lround(outline * 8));
  const uint64_t key = uint64_t(glyph) << 40 | uint64_t(face) << 35 | sizeKey << 18 |
                       (lineKey & 0xFFFF) << 2 | uint64_t(quarter);
  if (auto found = spots_.find(key); found != spots_.end()) return &found->second;

  const letters::Bitmap bitmap = letters::Draw(face, glyph, size, outline, quarter * 0.25f);
  Spot spot;
  if (bitmap.width > 0 && bitmap.height > 0) {
    int x, y;
    if (!Place(bitmap.width + 2 * kGap, bitmap.height + 2 * kGap, x, y)) return nullptr;
    // With a clear edge of one pixel, so that turned and scaled letters stay smooth.
    std::vector<uint8_t> framed(size_t(bitmap.width + 2) * (bitmap.height + 2));
    for (int row = 0; row < bitmap.height; row++)
      std::copy_n(&bitmap.coverage[size_t(row) * bitmap.width], bitmap.width,
                  &framed[size_t(row + 1) * (bitmap.width + 2) + 1]);
    sheet_->Update(x, y, bitmap.width + 2, bitmap.height + 2, framed.data());
    spot.offset = {bitmap.left - kGap, bitmap.top - kGap};
    spot.size = {bitmap.width + 2, bitmap.height + 2};
    const float rows = float(sheet_->Height());
    spot.part = vec4(x, y, x + spot.size.x, y + spot.size.y) / vec4(kSide, rows, kSide, rows);
  }
  return &spots_.emplace(key, spot).first->second;
}
