/*
 * Paints square pictures of the ground from a list of strokes, which are turned ellipses or boxes
 * with soft, ragged or patchy cover. Row works out one line of pixels at a time: it starts with
 * the plain colour, lays the strokes over it in their order, and writes colour plus remaining
 * light as four bytes. For each stroke the distance to the edge is measured first and then turned
 * into cover in the same array. Workers share the brushes for reading and write to separate rows
 * or pictures, so they need no lock.
 */
#include "engine/render/PaintedGround.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Workers.h"

namespace {

using glm::vec2, glm::vec3, glm::vec4;
constexpr int kRows = 32, kParts = 8;  // painted by one worker at a time

// The same corner gives the same number in any worker and any picture, so patterns go on across
// borders. The lowest 24 bits over 2^24 give 0 up to just below 1.
float Chance(int x, int y) {
  uint32_t h = uint32_t(x) * 0x8da6b343u + uint32_t(y) * 0xd8163841u;
  h = (h ^ h >> 13) * 0x9e3779b1u;
  return float((h ^ h >> 15) & 0xffffff) / 0x1000000;
}

// Soft hills of height 0 to 1, a unit apart, along one row: a cell is worked out once.
class Hills {
 public:
  explicit Hills(float y) : row_(int(std::floor(y))) {
    const float f = y - float(row_);
    up_ = f * f * (3 - 2 * f);
  }
  float At(float x) {
    // A cast cuts towards zero, so -0.3 needs the step down to cell -1. A whole -2 lands in cell
    // -3 with f at 1, which gives the same height.
    const int cell = x < 0 ? int(x) - 1 : int(x);
    if (cell != cell_) {
      // Going from left to right, the old right corner is the new left one and needs no second
      // calculation.
      left_ = cell == cell_ + 1 ? right_ : Corner(cell);
      right_ = Corner(cell + 1);
      cell_ = cell;
    }
    const float f = x - float(cell);
    return left_ + (right_ - left_) * (f * f * (3 - 2 * f));
  }

 private:
  float Corner(int x) const {
    const float low = Chance(x, row_), high = Chance(x, row_ + 1);
    return low + (high - low) * up_;
  }
  // The start value is far from any cell in use, and adding 1 to it cannot overflow.
  int row_, cell_ = INT32_MIN / 2;
  float up_, left_ = 0, right_ = 0;
};

// A stroke as its rows need it.
struct Brush {
  // Points into the list of strokes, which must not change while brushes made from it are in use.
  const Stroke* stroke;
  float c, s;      // of its turn
  float margin;    // how far from its edge it still covers something
  vec2 low, high;  // the box around it

  explicit Brush(const Stroke& from) : stroke(&from) {
    const float angle = glm::radians(from.turn);
    c = std::cos(angle), s = std::sin(angle);
    // 1.05 times rough is the furthest that Tear can push an edge, and half the softness lies
    // outside it.
    margin = from.soft / 2 + from.rough * 1.05f;
    const vec2 reach = vec2(std::abs(c) * from.half.x + std::abs(s) * from.half.y,
                            std::abs(s) * from.half.x + std::abs(c) * from.half.y) +
                       from.soft + from.rough;
    low = from.centre - reach, high = from.centre + reach;
  }
  // Narrows what a row at the distance `y` from the middle can touch.
  void Narrow(float y, float& from, float& to) const {
    // An ellipse is measured as a share of its narrow half, so its margin grows both halves by one
    // factor: half 4 x 2 with margin 1 reaches 6 x 3. A box gains the margin itself on each side.
    const float wide = stroke->round ? margin / std::min(stroke->half.x, stroke->half.y) : 0;
    const vec2 reach = stroke->half * (1 + wide) + (stroke->round ? 0 : margin);
    const auto slab = [&](float slope, float shift, float half) {  // |slope * x + shift| < half
      // The row runs almost along this pair of sides, so they set no useful limit and dividing
      // would blow up.
      if (std::abs(slope) < 1e-4f) return;
      const float a = (-half - shift) / slope, b = (half - shift) / slope;
      from = std::max(from, std::min(a, b)), to = std::min(to, std::max(a, b));
    };
    slab(c, -y * s, reach.x);
    slab(s, y * c, reach.y);
  }
};

class Row {
 public:
  Row(vec4 area, int size, vec3 color) : area_(area), size_(size), scale_(float(size) / area.z) {
    for (int k = 0; k < 3; k++) color_[k].assign(size, color[k]);
    light_.assign(size, 1);
    cover_.resize(size);
  }

  void Begin(int y, vec3 color) {
    // The half puts the sample in the middle of the pixel: at 4 pixels a unit, row 0 lies .125
    // below the area's start.
    y_ = area_.y + (float(y) + .5f) / scale_;
    for (int k = 0; k < 3; k++) std::fill(color_[k].begin(), color_[k].end(), color[k]);
    std::fill(light_.begin(), light_.end(), 1.f);
  }

  void Paint(const Brush& brush) {
    const Stroke& stroke = *brush.stroke;
    if (y_ < brush.low.y - 1 / scale_ || y_ > brush.high.y + 1 / scale_) return;
    float left = brush.low.x - stroke.centre.x, right = brush.high.x - stroke.centre.x;
    brush.Narrow(y_ - stroke.centre.y, left, right);
    const float shift = stroke.centre.x - area_.x;
    // Casts cut off fractions, so a pixel or two are added at the ends before the span is held
    // within the row.
    const int from = std::max(0, int((left + shift) * scale_) - 1),
              to = std::min(size_, int((right + shift) * scale_) + 2);
    if (from >= to) return;
    Measure(brush, from, to);
    // Tear has to come before Soften, as it shifts distances; Scatter and Spare come after it, as
    // they change cover.
    if (stroke.rough > 0) Tear(stroke, from, to);
    Soften(stroke, from, to);
    // A dark stroke lowers the light and leaves the colour alone; noise and spared colours do not
    // apply to it.
    if (stroke.dark > 0) return Darken(stroke.dark, from, to);
    if (stroke.noise > 0) Scatter(stroke, from, to);
    if (stroke.spared.x >= 0) Spare(stroke.spared, from, to);
    for (int k = 0; k < 3; k++) Mix(color_[k].data(), stroke.color[k], stroke.amount, from, to);
  }

  void Write(uint8_t* out) const {
    for (int x = 0; x < size_; x++) {
      for (int k = 0; k < 3; k++) out[x * 4 + k] = Byte(color_[k][x]);
      out[x * 4 + 3] = Byte(light_[x]);
    }
  }

 private:
  // Clamped first, because casting a float that does not fit into a byte is undefined.
  static uint8_t Byte(float value) { return uint8_t(std::clamp(value, 0.f, 1.f) * 255); }
  float PlaceOf(int x) const { return area_.x + (float(x) + .5f) / scale_; }

  // How far each place lies from the edge; negative: outside.
  void Measure(const Brush& brush, int from, int to) {
    const Stroke& stroke = *brush.stroke;
    const float c = brush.c, s = brush.s, y = y_ - stroke.centre.y, step = 1 / scale_;
    const float x0 = PlaceOf(0) - stroke.centre.x, ys = y * s, yc = y * c;
    const vec2 half = stroke.half;
    float* cover = cover_.data();
    if (stroke.round) {
      const float narrow = std::min(half.x, half.y), a = 1 / half.x, b = 1 / half.y;
      for (int i = from; i < to; i++) {
        const float x = x0 + float(i) * step, u = (x * c - ys) * a, v = (x * s + yc) * b;
        // Exact at the edge and for circles, otherwise an estimate: with half 4 x 2, the place 6 0
        // gives -1, though the edge is 2 away. Narrow allows for this same measure.
        cover[i] = (1 - std::sqrt(u * u + v * v)) * narrow;
      }
      return;
    }
    for (int i = from; i < to; i++) {
      const float x = x0 + float(i) * step;
      const float u = std::abs(x * c - ys) - half.x, v = std::abs(x * s + yc) - half.y;
      const float p = u > 0 ? u : 0, q = v > 0 ? v : 0, most = u > v ? u : v;
      // Outside it is the way to the nearest side or corner, inside to the nearest side. With half
      // 2 x 1, the place 5 5 gives -5 and 1 0 gives 1.
      cover[i] = most > 0 ? -std::sqrt(p * p + q * q) : -most;
    }
  }

  void Tear(const Stroke& stroke, int from, int to) {
    const float rough = stroke.rough, large = 1 / rough, small = 2.3f / rough;
    const float sure = rough * 1.05f + stroke.soft / 2;  // beyond it no rag changes anything
    const float first = PlaceOf(0), step = 1 / scale_;
    Hills hills(y_ * large), bumps(y_ * small);
    for (int i = from; i < to; i++) {
      float& inside = cover_[i];
      if (inside <= -sure || inside >= sure) continue;
      const float x = first + float(i) * step;
      // The two heights add up to between 0 and 1.5; less .75 and times 1.4, the edge moves by at
      // most 1.05 times rough either way.
      inside += (hills.At(x * large) + bumps.At(x * small) * .5f - .75f) * rough * 1.4f;
    }
  }

  void Soften(const Stroke& stroke, int from, int to) {
    const float sharp = stroke.soft > 0 ? 1 / stroke.soft : 1e6f;
    const float middle = stroke.soft > 0 ? .5f : 0;
    float* cover = cover_.data();
    for (int i = from; i < to; i++) {
      // With soft at 4, a distance of -2 gives 0, the edge itself .5, and 2 gives 1. Without
      // softness the steep factor makes the edge a plain step.
      float much = cover[i] * sharp + middle;
      much = much < 0 ? 0 : much;
      much = much > 1 ? 1 : much;
      cover[i] = much * much * (3 - 2 * much);
    }
  }

  void Scatter(const Stroke& stroke, int from, int to) {
    const float fine = 2.7f / stroke.noise;
    Hills large(y_ / stroke.noise), small(y_ * fine);
    for (int i = from; i < to; i++) {
      if (cover_[i] <= 0) continue;
      const float x = PlaceOf(i);
      const float height = large.At(x / stroke.noise) * .65f + small.At(x * fine) * .35f;
      // Heights under .38 leave nothing and those over .58 leave the full cover, which breaks the
      // stroke into patches; .48 leaves half.
      cover_[i] *= std::clamp((height - .38f) * 5, 0.f, 1.f);
    }
  }

  // Compares with the colour as earlier strokes left it, so the order of strokes decides what is
  // spared.
  void Spare(vec3 spared, int from, int to) {
    for (int i = from; i < to; i++)
      if (glm::distance(vec3(color_[0][i], color_[1][i], color_[2][i]), spared) < .03f)
        cover_[i] = 0;
  }

  void Darken(float dark, int from, int to) {
    const float* cover = cover_.data();
    float* light = light_.data();
    for (int i = from; i < to; i++) {
      const float left = 1 - dark * cover[i];
      // The darkest stroke counts and shadows do not add up: under full cover of .3 and .5 the
      // light is .5, not .35.
      light[i] = left < light[i] ? left : light[i];
    }
  }

  void Mix(float* to, float with, float amount, int first, int last) const {
    const float* cover = cover_.data();
    for (int i = first; i < last; i++) to[i] += (with - to[i]) * (cover[i] * amount);
  }

  const vec4 area_;
  const int size_;
  const float scale_;
  float y_ = 0;
  std::vector<float> color_[3], light_;
  std::vector<float> cover_;  // of the running stroke: first the distance, then how much it covers
};

void PaintRows(const std::vector<Brush>& brushes, vec3 color, vec4 area, int first, int last,
               Pixels& to) {
  const float texel = area.z / float(to.width);
  const float top = area.y + float(first) * texel, bottom = area.y + float(last) * texel;
  // Sorted out once for all rows, with a texel to spare on each side; the strokes keep their
  // order, which decides what lies on top.
  std::vector<const Brush*> near;
  for (const Brush& brush : brushes)
    if (brush.low.y - texel <= bottom && brush.high.y + texel >= top &&
        brush.low.x - texel <= area.x + area.z && brush.high.x + texel >= area.x)
      near.push_back(&brush);
  Row painted(area, to.width, color);
  for (int y = first; y < last; y++) {
    painted.Begin(y, color);
    for (const Brush* brush : near) painted.Paint(*brush);
    painted.Write(to.At(0, y));
  }
}

}  // namespace

Pixels PaintedGround::Paint(int size) const {
  Pixels result(size, size);
  const std::vector<Brush> brushes(strokes_.begin(), strokes_.end());
  // Rounded up so that the rest gets a band too: 100 rows make 4 bands, the last with 4 rows.
  workers::Share((size + kRows - 1) / kRows, [&](int band) {
    PaintRows(brushes, color_, area_, band * kRows, std::min((band + 1) * kRows, size), result);
  });
  return result;
}

std::vector<Pixels> PaintedGround::Paint(const std::vector<vec4>& parts, int size) const {
  std::vector<Pixels> result(parts.size(), Pixels(size, size));
  const std::vector<Brush> brushes(strokes_.begin(), strokes_.end());
  const int count = int(parts.size());
  // Small pictures are handed out whole, several to a share: 20 of them make 3 shares, the last
  // with 4.
  workers::Share((count + kParts - 1) / kParts, [&](int share) {
    for (int i = share * kParts; i < std::min((share + 1) * kParts, count); i++)
      PaintRows(brushes, color_, parts[i], 0, size, result[i]);
  });
  return result;
}
