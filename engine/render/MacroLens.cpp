/*
 * Blurs the upper and lower strips of a picture: it shrinks them to half size, then to a quarter,
 * and blends the small copy back over the picture's resolved framebuffer, strip by strip.
 */
#include "engine/render/MacroLens.h"

#include <epoxy/gl.h>

#include "engine/render/Shaders.h"

MacroLens::MacroLens()
    : program_(shaders::kLensVertex, shaders::kLensPixel),
      band_(program_.Find("band")),
      texel_(program_.Find("texel")) {}

void MacroLens::Soften(const gpu::Canvas& picture, float top, float bottom) {
  const int width = picture.Width(), height = picture.Height();
  // Made on the first call and again when the picture changes size; otherwise both canvases serve
  // from call to call.
  if (!half_ || half_->Width() != width / 2 || half_->Height() != height / 2) {
    half_ = std::make_unique<gpu::Canvas>(width / 2, height / 2);
    quarter_ = std::make_unique<gpu::Canvas>(width / 4, height / 4);
  }
  const auto band = [](const gpu::Canvas& c, float from, float to) {
    const int low = int(from * c.Height()), high = int(to * c.Height());
    return glm::ivec4(0, low, c.Width(), high - low);
  };
  constexpr float kMore = .02f;  // the blur reaches beyond its band
  // Heights count from the bottom, as parts of the whole: a top of .25 copies .73 to 1.
  const glm::vec2 soft[2] = {{1 - top - kMore, 1}, {0, bottom > 0 ? bottom + kMore : 0}};
  for (const glm::vec2 b : soft) {
    if (b.x == b.y) continue;
    picture.CopyTo(half_->Framebuffer(), band(picture, b.x, b.y), band(*half_, b.x, b.y));
    half_->CopyTo(quarter_->Framebuffer(), band(*half_, b.x, b.y), band(*quarter_, b.x, b.y));
  }
  glBindFramebuffer(GL_FRAMEBUFFER, picture.ResolvedFramebuffer());
  glViewport(0, 0, width, height);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  // The picture's own alpha stays as it was; only its colours are blended.
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
  program_.Use();
  program_.Set(texel_, glm::vec2(4.f / width, 4.f / height));
  quarter_->Color().Bind(0);
  program_.Set(band_, glm::vec2(1 - top, 1));
  gpu::DrawQuad();
  program_.Set(band_, glm::vec2(bottom, 0));
  gpu::DrawQuad();
}
