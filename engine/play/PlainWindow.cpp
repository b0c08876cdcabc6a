#include "engine/play/PlainWindow.h"

#include <SDL.h>

#include <utility>

#include "engine/play/Backdrop.h"
#include "engine/render/Gpu.h"

static Raster Part(const SDL_Surface& surface, glm::ivec4 area) {
  const int pitch = surface.pitch / 4;
  return {static_cast<uint32_t*>(surface.pixels) + size_t(area.y) * pitch + area.x,
          {area.z, area.w},
          pitch};
}

bool PlainWindow::Show(SDL_Window* window, const gpu::Canvas& picture, glm::ivec4 area,
                       bool isUncovered) {
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  SDL_Surface* surface = SDL_GetWindowSurface(window);
  if (!surface || surface->format->BytesPerPixel != 4 || surface->format->Rmask != 0xff0000 ||
      surface->w < area.x + area.z || surface->h < area.y + area.w)
    return false;
  const glm::ivec2 size(surface->w, surface->h);
  const bool hasBackdrop = glm::ivec2(area.z, area.w) != size;
  const glm::vec3 light = hasBackdrop ? LightBeside() : light_;
  // A window that was resized has new memory.
  const bool isNew =
      std::exchange(surface->userdata, this) != this || area != area_ || light != light_;
  if (isNew) {
    area_ = area;
    light_ = light;
    std::vector<uint32_t> backdrop;
    if (hasBackdrop) PaintBackdrop(size, area, light)->ReadRaw(backdrop);
    if (!backdrop.empty()) stretch_.Draw(backdrop, size, Part(*surface, {0, 0, size}));
  }
  picture.ReadRaw(read_);
  stretch_.Draw(read_, {picture.Width(), picture.Height()}, Part(*surface, area));
  SDL_Rect part{area.x, area.y, area.z, area.w};
  if (isNew || isUncovered) part = {0, 0, surface->w, surface->h};
  return SDL_UpdateWindowSurfaceRects(window, &part, 1) == 0;
}
