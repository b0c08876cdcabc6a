// Film strips and sheets: pictures of one size side by side.
#pragma once
#include <algorithm>

#include "engine/render/Pixels.h"

// The sheet grows as far as that needs.
inline void PutOn(Pixels& sheet, const Pixels& picture, int column, int row = 0) {
  const int x = picture.width * column, y = picture.height * row;
  Pixels larger(std::max(sheet.width, x + picture.width),
                std::max(sheet.height, y + picture.height));
  larger.Paste(sheet, 0, 0);
  larger.Paste(picture, x, y);
  sheet = std::move(larger);
}
