#include "engine/gpu/x_display.hpp"

#include <atomic>

#include <SDL.h>
#include <SDL_syswm.h>
#include <dlfcn.h>

namespace ladle::x_display {
namespace {

std::atomic<bool> isLost = false;

Display* displayOf(SDL_Window* window) {
  SDL_SysWMinfo about;
  SDL_VERSION(&about.version);
  return SDL_GetWindowWMInfo(window, &about) && about.subsystem == SDL_SYSWM_X11 ? about.info.x11.display : nullptr;
}

/// Of a library that SDL has loaded; none where its release lacks it.
template <class Function>
Function* function(const char* library, const char* name) {
  void* loaded = dlopen(library, RTLD_LAZY | RTLD_NOLOAD);
  return loaded ? reinterpret_cast<Function*>(dlsym(loaded, name)) : nullptr;
}

}  // namespace

void outlive(SDL_Window* window) {
  using Handler = int(Display*);
  using ExitHandler = void(Display*, void*);
  Display* display = displayOf(window);
  auto* set = function<Handler*(Handler*)>("libX11.so.6", "XSetIOErrorHandler");
  auto* setExit = function<void(Display*, ExitHandler*, void*)>("libX11.so.6", "XSetIOErrorExitHandler");
  if (!display || !set || !setExit) return;
  set([](Display*) { return 0; });  // the usual one would end the program, as would the usual exit handler
  setExit(display, [](Display*, void*) { isLost = true; }, nullptr);
}

bool isGone() {
  return isLost;
}

void allowScreenSaver(SDL_Window* window) {
  Display* display = displayOf(window);
  auto* suspend = function<void(Display*, int)>("libXss.so.1", "XScreenSaverSuspend");
  if (display && suspend) suspend(display, false);
}

}  // namespace ladle::x_display
