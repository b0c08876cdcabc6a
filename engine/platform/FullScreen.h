// A window that fills the screen. Where no window manager resizes it, the game does so itself.
#pragma once

struct SDL_Window;

bool FillsScreen(SDL_Window* window);
void FillScreen(SDL_Window* window, bool fills);
