// The pictures of letters that are in use, on one sheet. It grows as they come; when it can grow no
// more it starts anew.
#pragma once
#include <cstdint>
#include <memory>
#include <unordered_map>

#include "engine/object/Math.h"

namespace gpu {
class Texture;
}

class GlyphAtlas {
 public:
  struct Spot {
    vec2 offset{0}, size{0};  // pixels from the pen, y down
    vec4 part{0};             // of the sheet
  };
  GlyphAtlas();
  ~GlyphAtlas();
  // None when the sheet is full: draw what was promised so far, then MakeRoom.
  const Spot* Find(uint8_t face, uint32_t glyph, float size, float outline, int quarter);
  bool MakeRoom();  // false: there is none for this letter
  const gpu::Texture& Sheet() const { return *sheet_; }

 private:
  bool Place(int width, int height, int& x, int& y);
  std::unique_ptr<gpu::Texture> sheet_;
  std::unordered_map<uint64_t, Spot> spots_;
  int x_ = 0, y_ = 0, rowHeight_ = 0;
};
