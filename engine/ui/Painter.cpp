#include "engine/ui/Painter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <string>

#include "engine/render/Gpu.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/PainterShaders.h"

namespace {

using Bytes = std::array<uint8_t, 4>;

Bytes Packed(Color c, float alpha = 1) {
  const auto byte = [](float v) { return uint8_t(std::lround(std::clamp(v, 0.f, 1.f) * 255)); };
  return {byte(c.r), byte(c.g), byte(c.b), byte(c.a * alpha)};
}

struct BoxQuad {  // one rectangle as the vertex shader reads it
  vec2 right, down, origin, size;
  vec4 shape{0}, shadow{0};
  Bytes top{}, bottom{}, line{}, light{}, shade{};
  vec4 part{0, 0, 1, 1};
};

constexpr size_t kFirst = gpu::kFirst<BoxQuad>;
constexpr float kWorthSplitting = 20000;  // square units

enum Brush { kPlain, kBox, kPicture, kLetter, kKinds };

struct ClipBox {
  glm::ivec4 pixels;  // left, bottom, right, top
  std::optional<Place> rounded;
  vec2 size{0};
  float radius = 0;
};

struct Span {
  Effects effects;
  Place place;
  vec2 size;
};

struct Batch {
  Brush kind;
  unsigned texture;
  int clip, span;  // -1: none
  size_t first, count;
};

struct Shader {
  gpu::Program program;
  int canvas, picture, clipAxes, clip, clipShape, spanAxes, span, tone, greyTint, gleam, spot, fill;

  Shader(Brush kind, bool clipped, bool effects)
      : program(Defines(kind, clipped, effects) + kUiVertex,
                Defines(kind, clipped, effects) + kUiFragment) {
    const auto find = [&](const char* name) { return program.Find(name); };
    canvas = find("u_canvas"), picture = find("u_picture");
    clipAxes = find("u_clipAxes"), clip = find("u_clip"), clipShape = find("u_clipShape");
    spanAxes = find("u_spanAxes"), span = find("u_span");
    tone = find("u_tone"), greyTint = find("u_greyTint"), gleam = find("u_gleam");
    spot = find("u_spot"), fill = find("u_fill");
  }
  static std::string Defines(Brush kind, bool clipped, bool effects) {
    static const char* const names[] = {"PLAIN", "BOX", "PICTURE", "LETTER"};
    return std::string("#define ") + names[kind] + "\n" + (clipped ? "#define CLIP\n" : "") +
           (effects ? "#define EFFECTS\n" : "");
  }
};

// The two rows that turn canvas units into units of the place.
vec4 Inverse(const Place& place) {
  const float area = place.right.x * place.down.y - place.right.y * place.down.x;
  const float inverse = area != 0 ? 1 / area : 0;
  return vec4(place.down.y, -place.down.x, -place.right.y, place.right.x) * inverse;
}

}  // namespace

struct Painter::Data {
  glm::ivec2 pixels{1};
  vec2 canvas{1};
  GlyphAtlas atlas;
  std::unique_ptr<Shader> shaders[kKinds][2][2];  // with round clip, with effects
  unsigned layout = 0, buffer = 0;

  std::vector<BoxQuad> quads = std::vector<BoxQuad>(kFirst);
  std::vector<Batch> batches;
  std::vector<ClipBox> clips;  // all of this frame
  std::vector<int> openClips;  // the last one holds
  std::vector<Span> spans;
  int span = -1;

  float Scale() const { return pixels.x / canvas.x; }

  void Add(Brush kind, unsigned texture, const BoxQuad& quad) {
    const int clip = openClips.empty() ? -1 : openClips.back();
    const bool fits = !batches.empty() && batches.back().kind == kind &&
                      batches.back().clip == clip && batches.back().span == span &&
                      batches.back().texture == texture;
    if (!fits) batches.push_back({kind, texture, clip, span, quads.size(), 0});
    batches.back().count++;
    quads.push_back(quad);
  }

  const Shader& Use(const Batch& batch);
  void Send();
};

Painter::Painter() : data_(std::make_unique<Data>()) {
  glGenVertexArrays(1, &data_->layout);
  glGenBuffers(1, &data_->buffer);
  glBindVertexArray(data_->layout);
  for (unsigned i = 0; i < 10; i++) {
    glEnableVertexAttribArray(i);
    glVertexAttribDivisor(i, 1);
  }
}

Painter::~Painter() {
  glDeleteVertexArrays(1, &data_->layout);
  glDeleteBuffers(1, &data_->buffer);
}

void Painter::Begin(glm::ivec2 pixels, vec2 canvas) {
  data_->pixels = pixels;
  data_->canvas = canvas;
}

void Painter::End() {
  data_->Send();
  data_->quads.resize(kFirst);
  data_->batches.clear();
  if (data_->openClips.empty()) data_->clips.clear();
  if (data_->span < 0) data_->spans.clear();
}

void Painter::Box(const Place& place, vec2 size, const BoxLook& look, float alpha) {
  if (size.x <= 0 || size.y <= 0 || alpha <= 0) return;
  BoxQuad quad{place.right,
               place.down,
               place.origin,
               size,
               vec4(look.radius, look.border, look.lightBand),
               vec4(look.shadowOffset, look.shadowBlur, look.shadowGrow),
               Packed(look.top, alpha),
               Packed(look.bottom, alpha),
               Packed(look.line, alpha),
               Packed(look.light, alpha),
               Packed(look.shadow, alpha)};
  if (!(quad.top[3] | quad.bottom[3] | quad.line[3] | quad.light[3] | quad.shade[3])) return;
  // The middle of a plate is a plain gradient: only its rim needs the costly shader.
  const float round = std::min(look.radius, std::min(size.x, size.y) / 2);
  const bool upright = place.right.y == 0 && place.down.x == 0;
  const bool smooth = look.shadow.a > 0 && look.shadowBlur > 0;
  const float top = std::max(round, look.border + look.lightBand.y) / size.y,
              bottom = 1 - std::max(round, look.border) / size.y;
  if (!upright || smooth || size.x * size.y * (bottom - top) < kWorthSplitting)
    return data_->Add(kBox, 0, quad);
  const float left = (look.border + look.lightBand.x) / size.x, right = 1 - look.border / size.x;
  for (vec4 part : {vec4(0, 0, 1, top), vec4(0, top, left, bottom), vec4(right, top, 1, bottom),
                    vec4(0, bottom, 1, 1)}) {
    quad.part = part;
    if (part.x < part.z && part.y < part.w) data_->Add(kBox, 0, quad);
  }
  quad.part = {left, top, right, bottom};
  data_->Add(kPlain, 0, quad);
}

void Painter::Picture(const Place& place, vec2 size, const gpu::Texture& picture, Color tint,
                      vec4 part) {
  if (size.x == 0 || size.y == 0 || tint.a <= 0) return;
  BoxQuad quad{place.right, place.down, place.origin, size, part};
  quad.top = Packed(tint);
  data_->Add(kPicture, picture.Id(), quad);
}

void Painter::Text(const Place& place, const TextLayout& text, const TextInk& ink, float alpha,
                   float rest) {
  if (alpha <= 0 || text.size <= 0) return;
  Data& data = *data_;
  const float scale = data.Scale(), axis = glm::length(place.right);
  const bool upright = place.right.y == 0 && place.down.x == 0 && place.right.x > 0;
  // Letters are drawn at their size on the screen; while a scale moves, in a few steps only.
  if (!upright || std::abs(axis - 1) > 0.001f) rest = 0;
  const float drawn =
      rest > 0 ? 1 : std::exp2(std::ceil(std::log2(std::max(axis, 0.01f)) * 4 - 0.01f) / 4);
  const float pixelsAUnit = scale * drawn;

  const auto draw = [&](bool still, float alpha, float outline, float drop, bool ownColors,
                        Color color) {
    for (const TextLayout::Letter& letter : text.letters) {
      vec2 pen = letter.pen + vec2(0, drop);
      int quarter = 0;
      BoxQuad quad{place.right / pixelsAUnit, place.down / pixelsAUnit, place.At(pen), vec2(0)};
      if (still) {  // onto whole pixels, a quarter at a time across
        const vec2 exact = quad.origin * scale;
        const float left = std::floor(exact.x * 4 + 0.5f) / 4;
        quarter = int((left - std::floor(left)) * 4);
        quad.origin = vec2(std::floor(left), std::floor(exact.y + 0.5f)) / scale;
      }
      const auto find = [&] {
        return data.atlas.Find(letter.glyph.face, letter.glyph.id, text.size * pixelsAUnit,
                               outline * pixelsAUnit, quarter);
      };
      const GlyphAtlas::Spot* spot = find();
      while (!spot) {  // the sheet is full: what stands on it is drawn first
        End();
        if (!data.atlas.MakeRoom()) break;
        spot = find();
      }
      if (!spot || spot->size.x == 0) continue;
      quad.origin += quad.right * spot->offset.x + quad.down * spot->offset.y;
      quad.size = spot->size;
      quad.shape = spot->part;
      quad.top = Packed(ownColors && letter.color >= 0 ? text.colors[letter.color] : color, alpha);
      data.Add(kLetter, data.atlas.Sheet().Id(), quad);
    }
  };
  // Those at rest cover the others before these go: nobody sees the change.
  const auto pass = [&](auto... layer) {
    if (rest < 1) draw(false, alpha * std::min(2 - 2 * rest, 1.f), layer...);
    if (rest > 0) draw(true, alpha * std::min(2 * rest, 1.f), layer...);
  };
  if (ink.drop != 0 && ink.line.a > 0) pass(ink.outline, ink.drop, false, ink.line);
  if (ink.outline > 0 && ink.line.a > 0) pass(ink.outline, 0, false, ink.line);
  pass(0, 0, true, ink.fill);
}

void Painter::PushClip(const Place& place, vec2 size, float radius) {
  Data& data = *data_;
  const vec2 corners[] = {place.At({0, 0}), place.At({size.x, 0}), place.At({0, size.y}),
                          place.At(size)};
  vec2 low = corners[0], high = corners[0];
  for (vec2 corner : corners) low = glm::min(low, corner), high = glm::max(high, corner);
  const float scale = data.Scale();
  ClipBox clip;
  clip.pixels = {int(std::floor(low.x * scale + 0.5f)), int(std::floor(low.y * scale + 0.5f)),
                 int(std::floor(high.x * scale + 0.5f)), int(std::floor(high.y * scale + 0.5f))};
  if (!data.openClips.empty()) {
    const ClipBox& outer = data.clips[data.openClips.back()];
    clip.pixels = {std::max(clip.pixels.x, outer.pixels.x), std::max(clip.pixels.y, outer.pixels.y),
                   std::min(clip.pixels.z, outer.pixels.z),
                   std::min(clip.pixels.w, outer.pixels.w)};
    clip.rounded = outer.rounded, clip.size = outer.size, clip.radius = outer.radius;
  }
  if (radius > 0 || place.right.y != 0)
    clip.rounded = place, clip.size = size, clip.radius = radius;
  data.openClips.push_back(int(data.clips.size()));
  data.clips.push_back(clip);
}

void Painter::PopClip() { data_->openClips.pop_back(); }

void Painter::SetEffects(const Effects* effects, const Place& place, vec2 size) {
  data_->span = effects ? int(data_->spans.size()) : -1;
  if (effects) data_->spans.push_back({*effects, place, size});
}

void Painter::Rehearse(int shader) {
  static_assert(kShaders == kKinds * 4);
  const Brush kind = Brush(shader % kKinds);
  const bool clipped = shader / kKinds % 2, changed = shader / kKinds / 2;
  const std::vector<uint8_t> clear(12 * 20 * 4);  // like most: no side is a power of two
  const gpu::Texture picture(12, 20, gpu::Texture::Format::Rgba, clear.data(), true);
  const Place place{.origin = {0, 8}};
  const vec2 size(8);
  const Effects effects{.grey = 1};
  Begin({16, 16}, {16, 16});
  if (clipped) PushClip(place, size, 2);
  if (changed) SetEffects(&effects, place, size);
  BoxQuad quad{place.right, place.down, place.origin, size, vec4(0, 0, 1, 1)};
  quad.top = {1, 1, 1, 1};
  const unsigned texture = kind == kPicture ? picture.Id() : data_->atlas.Sheet().Id();
  // After a few draws from changing places the driver reads corners in another way, for which it
  // compiles every vertex shader anew. By turns, so that each is a draw of its own.
  for (int i = 0; i < 12; i++) data_->Add(kind, i % 2 ? 0 : texture, quad);
  if (clipped) PopClip();
  if (changed) SetEffects(nullptr);
  End();
}

const Shader& Painter::Data::Use(const Batch& batch) {
  const ClipBox* clip = batch.clip >= 0 && clips[batch.clip].rounded ? &clips[batch.clip] : nullptr;
  const Span* span = batch.span >= 0 ? &spans[batch.span] : nullptr;
  std::unique_ptr<Shader>& slot = shaders[batch.kind][clip != nullptr][span != nullptr];
  if (!slot) slot = std::make_unique<Shader>(batch.kind, clip != nullptr, span != nullptr);
  const Shader& s = *slot;
  const gpu::Program& program = s.program;
  program.Use();
  program.Set(s.canvas, vec4(canvas, pixels));
  program.Set(s.picture, 0);
  if (clip) {
    const Place& place = *clip->rounded;
    program.Set(s.clipAxes, Inverse(place));
    program.Set(s.clip, vec4(place.At(clip->size * 0.5f), clip->size * 0.5f));
    program.Set(s.clipShape, vec2(clip->radius, Scale() * glm::length(place.right)));
  }
  if (span) {
    const Effects& e = span->effects;
    const vec4 axes = Inverse(span->place);
    program.Set(s.spanAxes, axes / vec4(span->size.x, span->size.x, span->size.y, span->size.y));
    program.Set(s.span, span->place.origin);
    program.Set(s.tone, vec4(e.grey, e.white, e.alpha, e.power));
    program.Set(s.greyTint, vec4(e.greyTint.r, e.greyTint.g, e.greyTint.b, 1));
    program.Set(s.gleam, vec4(e.highlight, e.sheen, e.sweep, e.dissolve));
    program.Set(s.spot, vec4(e.spot * canvas, e.spotSize * canvas.y, 0));
    program.Set(s.fill, vec2(e.fill, e.part));
  }
  return s;
}

void Painter::Data::Send() {
  if (batches.empty()) return;
  glBindVertexArray(layout);
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(quads.size() * sizeof(BoxQuad)), quads.data(),
               GL_STREAM_DRAW);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glActiveTexture(GL_TEXTURE0);
  for (const Batch& batch : batches) {
    Use(batch);
    if (batch.clip >= 0) {
      const glm::ivec4 box = clips[batch.clip].pixels;
      glEnable(GL_SCISSOR_TEST);
      glScissor(box.x, box.y, std::max(box.z - box.x, 0), std::max(box.w - box.y, 0));
    } else {
      glDisable(GL_SCISSOR_TEST);
    }
    if (batch.texture) glBindTexture(GL_TEXTURE_2D, batch.texture);
    const char* at = reinterpret_cast<const char*>(batch.first * sizeof(BoxQuad));
    for (unsigned i = 0; i < 4; i++)
      glVertexAttribPointer(i, 4, GL_FLOAT, GL_FALSE, sizeof(BoxQuad), at + i * 16);
    for (unsigned i = 0; i < 5; i++)
      glVertexAttribPointer(4 + i, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(BoxQuad), at + 64 + i * 4);
    glVertexAttribPointer(9, 4, GL_FLOAT, GL_FALSE, sizeof(BoxQuad), at + offsetof(BoxQuad, part));
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(batch.count));
  }
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_BLEND);
}
