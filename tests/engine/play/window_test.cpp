#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/platform/Files.h"
#include "engine/play/Program.h"

// The size that the player gave it, in the next run too.
TEST(Window, OpensAsLargeAsItWasLeft) {
  UseThrowAwayFolder();
  const auto play = [](int newWidth, int newHeight) {
    Program program("", Program::Sight::Memory);
    program.RememberWindow();
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    SDL_SetWindowSize(window, newWidth, newHeight);
    return std::pair(width, height);
  };
  EXPECT_EQ(play(600, 1200), std::pair(720, 1280));
  EXPECT_EQ(play(300, 500), std::pair(600, 1200));
  EXPECT_EQ(play(300, 500), std::pair(300, 500));
}
