#include <SDL.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "engine/object/World.h"
#include "engine/platform/Files.h"
#include "engine/play/Backdrop.h"
#include "engine/play/MessageBox.h"
#include "engine/play/PlainWindow.h"
#include "engine/play/Program.h"
#include "engine/render/Gpu.h"
#include "engine/render/Light.h"
#include "tests/support/XServer.h"

// As the player left it, unless that is beyond all screens, or its title is.
TEST(Window, OpensWhereAndAsLargeAsItWasLeft) {
  UseThrowAwayFolder();
  const auto play = [](SDL_Rect next) {
    Program program("", Program::Sight::Memory);
    program.RememberWindow();
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    SDL_Rect place;
    SDL_GetWindowPosition(window, &place.x, &place.y);
    SDL_GetWindowSize(window, &place.w, &place.h);
    SDL_SetWindowSize(window, next.w, next.h);
    SDL_SetWindowPosition(window, next.x, next.y);
    return std::tuple(place.x, place.y, place.w, place.h);
  };
  const auto [left, top, width, height] = play({50, 60, 600, 1200});
  EXPECT_EQ(std::pair(width, height), std::pair(720, 1280));
  EXPECT_EQ(play({-100, 10, 300, 500}), std::tuple(50, 60, 600, 1200));
  EXPECT_EQ(play({5000, 10, 720, 1280}), std::tuple(-100, 10, 300, 500));
  EXPECT_EQ(play({100, -400, 720, 1280}), std::tuple(left, top, 720, 1280)) << "in the middle";
  EXPECT_EQ(play({}), std::tuple(left, top, 720, 1280)) << "its title was out of reach";
}

// Not by Alt+Tab, with which he looks for the file that it names.
TEST(Window, AMessageIsClosedByItsButtonOrAKeyThatPressesOne) {
  const auto key = [](SDL_Keycode code, Uint16 held = 0) {
    SDL_Event event{.type = SDL_KEYUP};
    event.key.keysym.sym = code, event.key.keysym.mod = held;
    return event;
  };
  const Pixels message = PaintMessage("", 1280.f / 1080);  // as high as the display wants it
  const auto click = [&](int y) {
    SDL_Event event{.type = SDL_MOUSEBUTTONUP};
    event.button.x = message.width / 2, event.button.y = y;
    return event;
  };
  const SDL_Event others[] = {key(SDLK_TAB, KMOD_ALT), key(SDLK_LALT), key('x'), click(10)},
                  answers[] = {key(SDLK_RETURN), key(SDLK_SPACE), key(SDLK_ESCAPE),
                               click(message.height - 90)};
  const XServer display;
  const int status = display.Run([&] {
    for (SDL_Event answer : answers) {
      std::atomic<bool> isClosed = false;
      std::thread player([&] {
        for (int round = 0; round < 2; round++) {  // the first may come before the window
          for (SDL_Event other : others)
            while (SDL_PushEvent(&other) != 1) SDL_Delay(5);
          while (SDL_HasEvent(SDL_KEYUP) || SDL_HasEvent(SDL_MOUSEBUTTONUP)) SDL_Delay(5);
        }
        SDL_Delay(30);
        if (isClosed) _exit(1);
        for (int i = 0; i < 500 && !isClosed; i++) SDL_PushEvent(&answer), SDL_Delay(10);
        if (!isClosed) _exit(2);
      });
      ShowMessage("", "");
      isClosed = true;
      player.join();
    }
  });
  EXPECT_EQ(status, 0);
}

// Without a card the picture stands in the middle of the window, upright, before the wall of the
// menu; also after the player has pulled the window larger.
TEST(Window, ShowsItsPictureWithoutACard) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  const gpu::Canvas picture(36, 64), ground(36, 32);
  picture.Clear({1, 0, 0, 1});
  ground.Clear({0, 1, 0, 1});
  ground.CopyTo(picture.Framebuffer(), {0, 0, 36, 32}, {0, 0, 36, 32});
  PlainWindow plain;
  for (const glm::ivec2 size : {glm::ivec2(300, 128), {500, 256}}) {
    SDL_SetWindowSize(context->Window(), size.x, size.y);
    SDL_PumpEvents();
    const glm::ivec4 area(100, 0, 72, size.y);
    for (int i = 0; i < 2; i++) ASSERT_TRUE(plain.Show(context->Window(), picture, area, false));
    const SDL_Surface* window = SDL_GetWindowSurface(context->Window());
    const auto at = [&](int x, int y) {
      return static_cast<const uint32_t*>(window->pixels)[y * window->pitch / 4 + x] & 0xffffff;
    };
    EXPECT_EQ(at(136, 5), 0xff0000u) << size.x;
    EXPECT_EQ(at(136, size.y - 5), 0x00ff00u) << size.x;
    for (const int x : {2, 98, 173, size.x - 2}) {
      const uint32_t wall = at(x, size.y / 2);
      EXPECT_GT(wall & 255, wall >> 16) << x << " is blue";
    }
  }
}

// The page has pegs of its own: every 48 of its 720 units, from 24 on.
TEST(Window, ThePegsOfItsWallGoOnAsOnThePage) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  const struct {
    glm::ivec2 window;
    glm::ivec4 page;
  } cases[] = {{{1056, 1280}, {168, 0, 720, 1280}}, {{1000, 1280}, {140, 0, 720, 1280}},
               {{1920, 1080}, {656, 0, 608, 1080}}, {{760, 1560}, {20, 0, 720, 1560}},
               {{720, 1400}, {0, 60, 720, 1280}},   {{540, 1300}, {0, 65, 540, 1170}}};
  for (const auto& [window, page] : cases) {
    std::vector<uint32_t> pixels;
    PaintBackdrop(window, page, glm::vec3(1))->ReadRaw(pixels);
    const float unit = static_cast<float>(page.z) / 720, cell = 48 * unit;
    const auto blue = [&](float x, float y) {  // units from the page's upper left corner
      const glm::ivec2 at(glm::mod(vec2(page) + vec2(x, y) * unit, cell) + cell);
      return static_cast<int>(pixels[(window.y - 1 - at.y) * window.x + at.x] & 255);
    };
    EXPECT_GT(blue(0, 0), blue(24, 24) + 40) << window.x << " x " << window.y;
    for (const float aside : {-4.f, 4.f}) {
      EXPECT_NEAR(blue(24 + aside, 24), blue(24, 24), 5) << window.x << " x " << window.y;
      EXPECT_NEAR(blue(24, 24 + aside), blue(24, 24), 5) << window.x << " x " << window.y;
    }
  }
}

// Beside a street it is as dark as there, and bright again beside the menu.
TEST(Window, ItsWallTakesTheLightOfTheStreet) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  SDL_SetWindowSize(context->Window(), 300, 128);
  SDL_PumpEvents();
  const gpu::Canvas picture(36, 64);
  picture.Clear({1, 0, 0, 1});
  PlainWindow plain;
  const auto wall = [&] {
    EXPECT_TRUE(plain.Show(context->Window(), picture, {100, 0, 72, 128}, false));
    const SDL_Surface* window = SDL_GetWindowSurface(context->Window());
    return static_cast<const uint32_t*>(window->pixels)[20 * window->pitch / 4 + 20] & 255;
  };
  const uint32_t atTheStart = wall();
  SceneObject* sun = World::New("Sun");
  sun->SetTag("MainLight");
  Light& light = *sun->Add<Light>();
  const uint32_t atNoon = wall();
  light.Use("city.night");
  const uint32_t atNight = wall();
  light.Use("board");
  EXPECT_EQ(wall(), atTheStart);
  EXPECT_LT(atNoon, atTheStart * 0.9f);
  EXPECT_LT(atNight, atNoon * 0.8f);
  World::Reset();
}
