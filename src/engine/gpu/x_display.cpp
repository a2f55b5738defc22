#include "engine/gpu/x_display.hpp"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <string_view>

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/extensions/Xrandr.h>
#include <dlfcn.h>

namespace ladle::x_display {
namespace {

std::atomic<bool> isLost = false;
std::atomic<XID> outliving = None;

/// Of a window on another kind of display, nothing.
decltype(SDL_SysWMinfo::info.x11) placeOf(SDL_Window* window) {
  SDL_SysWMinfo about;
  SDL_VERSION(&about.version);
  if (SDL_GetWindowWMInfo(window, &about) && about.subsystem == SDL_SYSWM_X11) return about.info.x11;
  return {};
}

/// Of a library that SDL has loaded; none where its release lacks it.
template <class Function>
Function* function(const char* library, const char* name) {
  void* loaded = dlopen(library, RTLD_LAZY | RTLD_NOLOAD);
  return loaded ? reinterpret_cast<Function*>(dlsym(loaded, name)) : nullptr;
}

/// What the display has told, until it is given back.
template <class T, auto release>
struct Release {
  void operator()(T* told) const { release(told); }
};
template <class T, auto release>
using Known = std::unique_ptr<T, Release<T, release>>;

}  // namespace

void outliveRefusals() {
  using Refusal = int(Display*, XErrorEvent*);
  auto* set = function<Refusal*(Refusal*)>("libX11.so.6", "XSetErrorHandler");
  if (!set) return;
  set([](Display*, XErrorEvent* refused) {
    const bool isMissing = refused->error_code == BadWindow || refused->error_code == BadDrawable;
    if (isMissing && outliving != None && refused->resourceid == outliving) isLost = true;
    return 0;
  });
}

void outlive(SDL_Window* window) {
  using Handler = int(Display*);
  using ExitHandler = void(Display*, void*);
  auto [display, id] = placeOf(window);
  auto* set = function<Handler*(Handler*)>("libX11.so.6", "XSetIOErrorHandler");
  auto* setExit = function<void(Display*, ExitHandler*, void*)>("libX11.so.6", "XSetIOErrorExitHandler");
  if (!display || !set || !setExit) return;
  outliving = id;
  set([](Display*) { return 0; });  // the usual one would end the program, as would the usual exit handler
  setExit(display, [](Display*, void*) { isLost = true; }, nullptr);
}

bool isGone() {
  return isLost;
}

float scale() {
  const char* driver = SDL_GetCurrentVideoDriver();
  auto* open = function<Display*(const char*)>("libX11.so.6", "XOpenDisplay");
  auto* close = function<int(Display*)>("libX11.so.6", "XCloseDisplay");
  auto* setting = function<char*(Display*, const char*, const char*)>("libX11.so.6", "XGetDefault");
  if (!driver || driver != std::string_view("x11") || !open || !close || !setting) return 1;
  Display* display = open(nullptr);
  if (!display) return 1;
  // Desktops say it as the size of texts. Without one, what the display was started with counts.
  const char* texts = setting(display, "Xft", "dpi");
  const float height = float(DisplayHeightMM(display, DefaultScreen(display))) / 25.4f;
  const float dotsPerInch =
      texts ? float(std::atof(texts)) : float(DisplayHeight(display, DefaultScreen(display))) / std::max(height, 1.f);
  close(display);
  return std::clamp(std::floor(dotsPerInch / 96 * 4) / 4, 1.f, 4.f);  // desktops scale in quarters
}

int rate(SDL_Window* window) {
  Display* display = placeOf(window).display;
  if (!display) return 0;
  SDL_Rect place;
  SDL_GetWindowPosition(window, &place.x, &place.y);
  SDL_GetWindowSize(window, &place.w, &place.h);
  const SDL_Point middle{place.x + place.w / 2, place.y + place.h / 2};
  const Known<XRRScreenResources, XRRFreeScreenResources> all(
      XRRGetScreenResourcesCurrent(display, DefaultRootWindow(display)));
  for (int i = 0; all && i < all->ncrtc; ++i) {
    const Known<XRRCrtcInfo, XRRFreeCrtcInfo> monitor(XRRGetCrtcInfo(display, all.get(), all->crtcs[i]));
    if (!monitor) continue;
    const SDL_Rect area{monitor->x, monitor->y, int(monitor->width), int(monitor->height)};
    const auto* mode =
        std::find_if(all->modes, all->modes + all->nmode, [&](auto& one) { return one.id == monitor->mode; });
    if (SDL_PointInRect(&middle, &area) && mode != all->modes + all->nmode && mode->hTotal && mode->vTotal)
      return int(std::lround(double(mode->dotClock) / mode->hTotal / mode->vTotal));
  }
  return 0;
}

void allowScreenSaver(SDL_Window* window) {
  Display* display = placeOf(window).display;
  auto* suspend = function<void(Display*, int)>("libXss.so.1", "XScreenSaverSuspend");
  if (display && suspend) suspend(display, false);
}

}  // namespace ladle::x_display
