#include "engine/render/LitFloor.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/render/ShadowMap.h"

using glm::ivec2, glm::vec2, glm::vec3, glm::vec4;

namespace {

constexpr int kSide = 16, kTexels = 64;  // squares in the texture, texels in a square
constexpr float kSoft = .25f;            // units that a shadow's edge reaches out

ivec2 SquareAt(vec2 place) { return glm::floor(place / float(LitFloor::kSquare)); }

int SlotOf(ivec2 square) {
  const auto around = [](int i) { return (i % kSide + kSide) % kSide; };
  return around(square.y) * kSide + around(square.x);
}

}  // namespace

LitFloor::LitFloor()
    : paint_(shaders::kFloorPaintVertex, shaders::kFloorPaintPixel),
      calm_(shaders::kFloorVertex, shaders::kFloorPixel),
      shaded_(shaders::kFloorVertex, shaders::kFloorPixel, "#define SHADED\n"),
      shade_(shaders::kFloorShadeVertex, shaders::kFloorShadePixel),
      colors_(kSide * kTexels, kSide * kTexels, gpu::Texture::Format::Rgba),
      lit_(kSide * kTexels, kSide * kTexels, 0, false),
      squares_(size_t(kSide) * kSide) {
  glBindTexture(GL_TEXTURE_2D, lit_.Color().Id());
  for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D, side, GL_REPEAT);
  glGenVertexArrays(1, &layout_);
  glGenBuffers(1, &buffer_);
  glBindVertexArray(layout_);
  glEnableVertexAttribArray(0);
  glVertexAttribDivisor(0, 1);
}

LitFloor::~LitFloor() {
  glDeleteVertexArrays(1, &layout_);
  glDeleteBuffers(1, &buffer_);
}

bool LitFloor::Look(const ViewPoint& camera, float aspect, const Frustum& eye) {
  vec2 low(1e9f), high(-1e9f);
  for (const vec2 corner : {vec2(0, 0), vec2(1, 0), vec2(0, 1), vec2(1, 1)}) {
    const ViewPoint::Ray ray = camera.Through(corner, aspect);
    if (ray.direction.y > -.1f) return false;
    const vec3 hit = ray.from - ray.direction * (ray.from.y / ray.direction.y);
    low = glm::min(low, vec2(hit.x, hit.z)), high = glm::max(high, vec2(hit.x, hit.z));
  }
  first_ = SquareAt(low);
  count_ = SquareAt(high) - first_ + 1;
  if (std::max(count_.x, count_.y) > kSide) return false;
  cells_.clear();
  for (int y = 0; y < count_.y; y++)
    for (int x = 0; x < count_.x; x++) {
      const vec2 at = vec2(first_ + ivec2(x, y)) * float(kSquare);
      const vec3 middle(at.x + kSquare * .5f, 0, at.y + kSquare * .5f);
      cells_.push_back(
          {at, eye.MaySee(glm::mat4(1), middle, vec3(kSquare * .5f, 0, kSquare * .5f)), false});
    }
  return true;
}

void LitFloor::Darken(vec3 middle, float radius, vec3 sun) {
  const vec2 slope = vec2(sun.x, sun.z) / sun.y;
  const vec2 at = vec2(middle.x, middle.z) - slope * middle.y;
  const vec2 reach = radius * glm::sqrt(1.f + slope * slope) + kSoft;
  const ivec2 low = glm::max(SquareAt(at - reach) - first_, ivec2(0)),
              high = glm::min(SquareAt(at + reach) - first_, count_ - 1);
  for (int y = low.y; y <= high.y; y++)
    for (int x = low.x; x <= high.x; x++) cells_[size_t(y) * count_.x + x].shaded = true;
}

void LitFloor::Paint(const FloorPaint& floor, uint64_t light) {
  sent_.clear();
  std::vector<int> bare;  // squares without their colours
  std::vector<vec4> parts;
  for (const Cell& cell : cells_) {
    if (!cell.seen) continue;
    const ivec2 at = SquareAt(cell.at);
    const int slot = SlotOf(at);
    Square& square = squares_[slot];
    const bool colored = square.at == at && square.floor == floor.number;
    if (colored && square.light == light) continue;
    if (!colored) bare.push_back(slot), parts.emplace_back(at * kSquare, kSquare, kSquare);
    square = {at, floor.number, light};
    sent_.emplace_back(slot % kSide, slot / kSide, at.x * kSquare, at.y * kSquare);
  }
  colors_.Bind(1);
  if (!bare.empty()) {
    const std::vector<Pixels> painted = floor.Paint(parts, kTexels);
    for (size_t i = 0; i < bare.size(); i++)
      colors_.Update(bare[i] % kSide * kTexels, bare[i] / kSide * kTexels, kTexels, kTexels,
                     painted[i].rgba.data());
  }
  DrawOn(lit_, paint_);
}

void LitFloor::Shade(const ShadowMap& moving) {
  const int texels = moving.Size();
  if (!passing_ || passing_->Width() != texels)
    passing_ = std::make_unique<gpu::Canvas>(texels, texels, 0, false);
  moving.Bind(0);
  Choose(true);
  DrawOn(*passing_, shade_);
}

void LitFloor::Draw() {
  glDisable(GL_CULL_FACE);
  lit_.Color().Bind(1);
  passing_->Color().Bind(3);
  for (const bool shaded : {false, true}) {
    Choose(shaded);
    DrawSent(shaded ? shaded_ : calm_);
  }
  glEnable(GL_CULL_FACE);
}

void LitFloor::Choose(bool shaded) {
  sent_.clear();
  for (const Cell& cell : cells_)
    if (cell.seen && cell.shaded == shaded) sent_.emplace_back(cell.at, 0, 0);
}

void LitFloor::DrawOn(const gpu::Canvas& canvas, const FramedProgram& program) {
  if (sent_.empty()) return;
  canvas.Bind();
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  DrawSent(program);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
}

void LitFloor::DrawSent(const FramedProgram& program) {
  if (sent_.empty()) return;
  program.Use();
  glBindVertexArray(layout_);
  glBindBuffer(GL_ARRAY_BUFFER, buffer_);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(sent_.size() * sizeof(vec4)), sent_.data(),
               GL_STREAM_DRAW);
  glVertexAttribPointer(0, 4, GL_FLOAT, GL_FALSE, 0, nullptr);
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(sent_.size()));
}
