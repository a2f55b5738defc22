#pragma once

struct SDL_Window;

/// What SDL leaves undone on a display of X. On others these do nothing.
namespace ladle::x_display {

/// X ends a program on the spot, saves or not, when it refuses anything: a driver's drawing surface, or the clipboard
/// for another program that is gone. From now on this one goes on. Called before SDL tries any driver.
void outliveRefusals();
/// The same for when its display goes, as at a logout. isGone() answers true once the display or the window is no
/// longer there.
void outlive(SDL_Window* window);
bool isGone();

/// How much larger than a plain one the desktop wants everything: X counts windows in pixels, however small those are.
float scale();

/// Beats a second of the monitor that the window is on; 0 if nobody knows. SDL only tells those with which the program
/// began.
int rate(SDL_Window* window);

/// Takes back what SDL_DisableScreenSaver() has told the display. SDL only takes back what it has told the desktop.
void allowScreenSaver(SDL_Window* window);

}  // namespace ladle::x_display
