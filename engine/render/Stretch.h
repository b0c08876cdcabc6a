// A picture in another size, as a graphics card would show it, where there is none: OpenGL takes
// four times as long on the processor.
#pragma once
#include <cstdint>
#include <glm/glm.hpp>
#include <vector>

struct Raster {  // four bytes a pixel, rows from the top
  uint32_t* pixels;
  glm::ivec2 size;
  int pitch;  // pixels from row to row
};

class Stretch {
 public:
  // `picture` has its rows from below, as OpenGL reads them.
  void Draw(const std::vector<uint32_t>& picture, glm::ivec2 size, const Raster& to);

 private:
  const uint8_t* Widened(const uint32_t* row, int number);

  struct Columns {  // that a column of the result comes from
    int left, right;
  };
  std::vector<Columns> columns_;
  std::vector<uint8_t> parts_;   // of the right one, in 256, for each byte
  std::vector<uint32_t> pairs_;  // first all left ones, then the others
  struct Row {
    int number = -1;
    std::vector<uint32_t> pixels;
  } rows_[2];  // widened already
};
