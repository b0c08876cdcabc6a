#include "engine/play/MessageBox.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <csignal>
#include <cstring>

#include "engine/object/Math.h"
#include "engine/ui/TextLayout.h"

namespace {
constexpr float kWidth = 560, kMargin = 40, kLetters = 26;
constexpr vec2 kButton{200, 72};
constexpr float kRound = 22;
constexpr vec3 kPaper{255, 246, 224}, kInk{19, 32, 44}, kYellow{255, 200, 60};

void Blend(uint8_t* pixel, vec3 color, float part) {
  for (int i = 0; i < 3; i++)
    pixel[i] = uint8_t(std::lround(float(pixel[i]) + (color[i] - float(pixel[i])) * part));
  pixel[3] = 255;
}

void FillRounded(Pixels& onto, vec2 from, vec2 size, float round, vec3 color) {
  const vec2 half = size / 2.f, middle = from + half;
  for (int y = int(from.y); y < int(from.y + size.y); y++)
    for (int x = int(from.x); x < int(from.x + size.x); x++) {
      const vec2 corner =
          glm::max(glm::abs(vec2(x + .5f, y + .5f) - middle) - half + round, vec2(0));
      Blend(onto.At(x, y), color, std::clamp(round - glm::length(corner) + .5f, 0.f, 1.f));
    }
}

void Write(Pixels& onto, const TextLayout& text, vec2 from) {
  for (const TextLayout::Letter& letter : text.letters) {
    const vec2 pen = from + letter.pen;
    const letters::Bitmap shape =
        letters::Draw(letter.glyph.face, letter.glyph.id, text.size, 0, pen.x - std::floor(pen.x));
    const int left = int(std::floor(pen.x)) + shape.left, top = int(std::lround(pen.y)) + shape.top;
    for (int y = std::max(0, -top); y < std::min(shape.height, onto.height - top); y++)
      for (int x = std::max(0, -left); x < std::min(shape.width, onto.width - left); x++)
        Blend(onto.At(left + x, top + y), kInk,
              float(shape.coverage[size_t(y) * shape.width + x]) / 255);
  }
}

vec2 CornerOfButton(const Pixels& picture, float scale) {
  return {(float(picture.width) - kButton.x * scale) / 2,
          float(picture.height) - (kMargin + kButton.y) * scale};
}

// Its button, or a key that presses one. Others may lead to the window where the player looks for
// the file that is named here.
bool IsAnswer(const SDL_Event& event, const Pixels& picture, float scale) {
  const vec2 inButton = vec2(event.button.x, event.button.y) - CornerOfButton(picture, scale);
  const SDL_Keysym& key = event.key.keysym;
  switch (event.type) {
    case SDL_QUIT:
      return true;
    case SDL_WINDOWEVENT:
      return event.window.event == SDL_WINDOWEVENT_CLOSE;
    case SDL_MOUSEBUTTONUP:
      return inButton == glm::clamp(inButton, vec2(0), kButton * scale);
    case SDL_KEYUP:
      return (key.mod & (KMOD_CTRL | KMOD_ALT | KMOD_GUI)) == 0 &&
             (key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER || key.sym == SDLK_SPACE ||
              key.sym == SDLK_ESCAPE);
    default:
      return false;
  }
}

void Show(SDL_Window* window, Pixels& picture) {
  SDL_Surface* from =
      SDL_CreateRGBSurfaceWithFormatFrom(picture.rgba.data(), picture.width, picture.height, 32,
                                         picture.width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_BlitSurface(from, nullptr, SDL_GetWindowSurface(window), nullptr);
  SDL_FreeSurface(from);
  SDL_UpdateWindowSurface(window);
}
}  // namespace

Pixels PaintMessage(const std::string& text, float scale) {
  const TextLook look{.weight = letters::Weight::Bold,
                      .size = kLetters * scale,
                      .lineHeight = 1.35f,
                      .down = Align::Start,
                      .wrap = true,
                      .fit = false,
                      .rich = false};
  const float width = kWidth * scale, margin = kMargin * scale;
  const vec2 button = kButton * scale;
  const TextLayout words = LayOut(text, look, {width - 2 * margin, 0});
  Pixels picture(int(width), int(words.extent.y + button.y + 3 * margin));
  for (int y = 0; y < picture.height; y++)
    for (int x = 0; x < picture.width; x++) Blend(picture.At(x, y), kPaper, 1);
  Write(picture, words, vec2(margin));
  const vec2 corner = CornerOfButton(picture, scale);
  FillRounded(picture, corner, button, kRound * scale, kYellow);
  const TextLook yes{.size = 2 * look.size};
  Write(picture, LayOut(letters::Icon("check"), yes, button), corner);
  return picture;
}

void ShowMessage(const std::string& title, const std::string& text) {
  for (const int signal : {SIGTERM, SIGINT, SIGHUP}) std::signal(signal, SIG_DFL);
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return;
  if (std::strcmp(SDL_GetCurrentVideoDriver(), "offscreen") == 0) return;  // nobody sees it
  SDL_Rect display{0, 0, 1920, 1080};
  SDL_GetDisplayUsableBounds(0, &display);
  const float scale = std::max(1.f, float(display.h) / 1080);
  Pixels picture = PaintMessage(text, scale);
  SDL_Window* window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED,
                                        SDL_WINDOWPOS_CENTERED, picture.width, picture.height, 0);
  if (!window) return;
  if (!SDL_GetWindowSurface(window)) {  // a display of 256 colours
    SDL_DestroyWindow(window);
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
    return;
  }
  SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
  for (SDL_Event event{}; !IsAnswer(event, picture, scale);) {
    Show(window, picture);
    SDL_WaitEventTimeout(&event, 1000);
  }
  SDL_DestroyWindow(window);
}
