// A picture in memory: rows from the top, four bytes a pixel, alpha not multiplied in.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct Pixels {
  int width = 0, height = 0;
  std::vector<uint8_t> rgba;

  Pixels() = default;
  Pixels(int w, int h) : width(w), height(h), rgba(size_t(w) * h * 4) {}
  uint8_t* At(int x, int y) { return &rgba[(size_t(y) * width + x) * 4]; }
  const uint8_t* At(int x, int y) const { return &rgba[(size_t(y) * width + x) * 4]; }

  static Pixels Load(const std::string& file);  // PNG or JPEG; empty when it cannot be read
  // The same from bytes that came from outside; empty too when it is wider or higher than that.
  static Pixels Decode(std::string_view bytes, int longestSide);
  bool Save(const std::string& file) const;       // JPEG for *.jpg, else PNG
  std::string Png() const;                        // in memory
  Pixels Halved() const;                          // 2 x 2 pixels become one, weighted by alpha
  void Paste(const Pixels& other, int x, int y);  // replaces, cut off at the edges
  // Grows the covered shape by `pixels` in `ink`: the line around portraits and icons.
  void Outline(int pixels, std::array<uint8_t, 3> ink);
};
