#pragma once

struct SDL_Window;

/// What SDL leaves undone on a display of X. On others these do nothing.
namespace ladle::x_display {

/// X ends a program on the spot when its display goes, as at a logout, saves or not. From now on this one goes on, and
/// isGone() answers true.
void outlive(SDL_Window* window);
bool isGone();

/// Takes back what SDL_DisableScreenSaver() has told the display. SDL only takes back what it has told the desktop.
void allowScreenSaver(SDL_Window* window);

}  // namespace ladle::x_display
