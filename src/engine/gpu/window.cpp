#include "engine/gpu/window.hpp"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <string_view>
#include <utility>

#include <SDL.h>
#include <epoxy/gl.h>
#include <glm/common.hpp>

#include "engine/gpu/picture.hpp"
#include "engine/gpu/x_display.hpp"

namespace ladle {

namespace {

std::string complaint(const char* missing) {
  const std::string reason = SDL_GetError();
  return std::string("cannot draw: no ") + missing + (reason.empty() ? "" : " (" + reason + ')');
}

template <class T>
T* orThrow(T* made, const char* what) {
  if (!made) throw std::runtime_error(complaint(what));
  return made;
}

// SDL's way to draw without a display.
constexpr std::string_view offScreenDriver = "offscreen";

constexpr glm::ivec2 smallest{270, 480};  // where texts can just be read

// Video stays on until the program ends: loading the device's driver takes longer than opening a window, and some
// drivers lose memory when they are unloaded.
void startVideo(Window::Kind kind) {
  if (!SDL_GetCurrentVideoDriver()) {
    if (kind == Window::Kind::OffScreen)
      SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, offScreenDriver.data(), SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(complaint("display"));
    x_display::outliveRefusals();
    if (SDL_GL_LoadLibrary(nullptr) != 0) throw std::runtime_error(complaint("OpenGL ES driver"));
  }
  // Without a display, SDL may have settled for the driver that shows nothing.
  if (kind == Window::Kind::OnScreen && SDL_GetCurrentVideoDriver() == offScreenDriver)
    throw std::runtime_error("cannot draw: no display");
}

// Where the desktop has room for a window of so many points, with a title bar above it. Small laptops are lower than a
// phone's window, and dense displays on which X counts single pixels need a larger one.
SDL_Rect fitted(glm::ivec2 size) {
  const glm::vec2 wanted = glm::vec2(size) * x_display::scale();
  SDL_Rect desktop;
  if (SDL_GetDisplayUsableBounds(0, &desktop) != 0)
    return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(wanted.x), int(wanted.y)};
  constexpr float forTitleBar = 0.06f;
  const glm::vec2 whole(desktop.w, desktop.h), room = whole * glm::vec2(1, 1 - forTitleBar);
  const glm::ivec2 fits = wanted * std::min({room.x / wanted.x, room.y / wanted.y, 1.f});
  const glm::ivec2 corner = glm::ivec2(desktop.x, desktop.y) + (glm::ivec2(room) - fits) / 2;
  return {corner.x, corner.y, fits.x, fits.y};
}

SDL_Window* openWindow(const std::string& title, glm::ivec2 size, Window::Kind kind) {
  startVideo(kind);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // frames are drawn elsewhere and only copied here
  if (kind == Window::Kind::OffScreen)
    return SDL_CreateWindow(title.c_str(), 0, 0, size.x, size.y, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
  const SDL_Rect place = fitted(size);
  SDL_Window* window = SDL_CreateWindow(title.c_str(), place.x, place.y, place.w, place.h,
                                        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (window) SDL_SetWindowMinimumSize(window, std::min(place.w, smallest.x), std::min(place.h, smallest.y));
  return window;
}

}  // namespace

void Window::Closer::operator()(SDL_Window* window) const {
  if (!x_display::isGone()) SDL_DestroyWindow(window);  // or it waits for an answer for ever
}
void Window::Closer::operator()(void* context) const {
  SDL_GL_DeleteContext(context);
}

Window::Window(const std::string& title, glm::ivec2 size, Kind kind)
    : kind_(kind),
      window_(orThrow(openWindow(title, size, kind), "window")),
      context_(orThrow(SDL_GL_CreateContext(window_.get()), "OpenGL ES 3")) {
  if (epoxy_gl_version() < 30) throw std::runtime_error("cannot draw: " + deviceName() + " is older than OpenGL ES 3");
  if (kind == Kind::OffScreen) {
    resize(size);
  } else {
    SDL_GL_SetSwapInterval(beats_);
    x_display::outlive(window_.get());
  }
}

Window::~Window() = default;

DrawTarget Window::target() {
  if (picture_) return picture_->target();
  glm::ivec2 size;
  SDL_GL_GetDrawableSize(window_.get(), &size.x, &size.y);
  return {0, glm::max(size, 1)};  // a minimised window has none
}

float Window::density() const {
  if (picture_) return 1;
  int pixels = 1, points = 1;
  SDL_GL_GetDrawableSize(window_.get(), &pixels, nullptr);
  SDL_GetWindowSize(window_.get(), &points, nullptr);
  return float(pixels) / float(points);
}

void Window::resize(glm::ivec2 size) {
  if (kind_ == Kind::OffScreen)
    picture_.emplace(size, FrameBuffer::Kind::Scene);
  else
    SDL_SetWindowSize(window_.get(), size.x, size.y);
}

void Window::setIcon(const Picture& icon) {
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
      SDL_CreateRGBSurfaceWithFormat(0, icon.size.x, icon.size.y, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
  if (!surface) return;
  for (int y = 0; y < icon.size.y; ++y)
    std::copy_n(icon.pixel(0, icon.size.y - 1 - y), icon.size.x * 4,
                static_cast<std::uint8_t*>(surface->pixels) + std::ptrdiff_t(y) * surface->pitch);
  SDL_SetWindowIcon(window_.get(), surface.get());
}

void Window::present() {
  if (kind_ == Kind::OnScreen) SDL_GL_SwapWindow(window_.get());
}

int Window::displayRate() const {
  if (const int rate = x_display::rate(window_.get())) return rate;
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window_.get()), 0), &mode);
  return mode.refresh_rate;
}

void Window::setBeats(int beats) {
  if (std::exchange(beats_, beats) != beats) SDL_GL_SetSwapInterval(beats);
}

bool Window::isMinimised() const {
  return SDL_GetWindowFlags(window_.get()) & SDL_WINDOW_MINIMIZED;
}

bool Window::hasFocus() const {
  return SDL_GetWindowFlags(window_.get()) & SDL_WINDOW_INPUT_FOCUS;
}

void Window::keepAwake(bool isAwake) {
  if (isAwake != bool(SDL_IsScreenSaverEnabled())) return;
  if (isAwake) return SDL_DisableScreenSaver();
  SDL_EnableScreenSaver();
  x_display::allowScreenSaver(window_.get());
}

bool Window::isGone() {
  return x_display::isGone();
}

std::string Window::deviceName() const {
  auto part = [](GLenum name) { return std::string(reinterpret_cast<const char*>(glGetString(name))); };
  return part(GL_VERSION) + ", " + part(GL_RENDERER);
}
bool Window::isSoftware() const {
  const std::string name = deviceName();
  return std::ranges::any_of(std::array{"llvmpipe", "softpipe", "SwiftShader"},
                             [&](const char* software) { return name.find(software) != name.npos; });
}

}  // namespace ladle
