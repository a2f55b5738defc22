#pragma once

struct SDL_Window;

/// What SDL leaves undone on a display of X. On others these do nothing.
namespace ladle::x_display {

/// X ends a program on the spot, saves or not, when its display goes, as at a logout, or refuses anything: so does it
/// when another program has asked for the clipboard and is gone. From now on this one goes on. isGone() answers true
/// once the display or the window is no longer there.
void outlive(SDL_Window* window);
bool isGone();

/// Beats a second of the monitor that the window is on; 0 if nobody knows. SDL only tells those with which the program
/// began.
int rate(SDL_Window* window);

/// Takes back what SDL_DisableScreenSaver() has told the display. SDL only takes back what it has told the desktop.
void allowScreenSaver(SDL_Window* window);

}  // namespace ladle::x_display
