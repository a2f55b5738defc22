#include "app/game/ears.hpp"

#include <SDL.h>

#include "app/host/host.hpp"
#include "engine/gpu/window.hpp"
#include "engine/input/keyboard.hpp"
#include "kernel/clock.hpp"

namespace ladle {
namespace {

constexpr int mouse = 0;
constexpr double longestWatching = 600;  // seconds without a touch, after which nobody seems to be there

int finger(const SDL_TouchFingerEvent& event) {
  return 1 + int(event.fingerId % 50);
}

bool isTouch(const SDL_Event& event) {
  return event.type >= SDL_KEYDOWN && event.type < SDL_CLIPBOARDUPDATE;  // all devices of input lie between them
}

}  // namespace

Ears::Ears(Host& host, Window& window)
    : host_(host),
      window_(window),
      typing_(host.container().get<Keyboard>(), window),
      lastTouch_(host.loop().clock().stopwatch()) {}

bool Ears::listen() {
  typing_.follow();
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_QUIT) return false;
    if (isTouch(event)) lastTouch_ = host_.loop().clock().stopwatch();
    if (!typing_.hear(event)) hear(event);
  }
  host_.setHidden(window_.isMinimised());
  keepScreenAwake();
  return !window_.isGone();
}

void Ears::hear(const SDL_Event& event) {
  Input& input = host_.input();
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
        input.press(mouse, pixel(float(event.button.x), float(event.button.y)));
      break;
    case SDL_MOUSEMOTION:
      if (event.motion.which != SDL_TOUCH_MOUSEID)
        input.move(mouse, pixel(float(event.motion.x), float(event.motion.y)));
      break;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
        input.release(mouse, pixel(float(event.button.x), float(event.button.y)));
      break;
    case SDL_MOUSEWHEEL: {
      int x, y;
      SDL_GetMouseState(&x, &y);
      host_.turnWheel(pixel(float(x), float(y)), glm::vec2(event.wheel.x, event.wheel.y));
      break;
    }
    case SDL_FINGERDOWN:
      input.press(finger(event.tfinger), pixel(event.tfinger));
      break;
    case SDL_FINGERMOTION:
      input.move(finger(event.tfinger), pixel(event.tfinger));
      break;
    case SDL_FINGERUP:
      input.release(finger(event.tfinger), pixel(event.tfinger));
      break;
    case SDL_WINDOWEVENT:
      // Nobody tells of a release that another window gets, and in another size their places mean others.
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST || event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
        input.cancelAll();
      break;
  }
}

/// While he plays or watches. Who works elsewhere, or has gone, wants his screen to lock itself.
void Ears::keepScreenAwake() const {
  const bool isWatched = window_.hasFocus() && host_.loop().clock().stopwatch() - lastTouch_ < longestWatching;
  window_.keepAwake(isWatched && host_.container().get<Device>().sleep() == Sleep::Never);
}

glm::vec2 Ears::pixel(float x, float y) const {
  const float density = window_.density();
  return {x * density, float(window_.target().size.y) - y * density};
}

glm::vec2 Ears::pixel(const SDL_TouchFingerEvent& finger) const {
  const glm::vec2 size(window_.target().size);
  return {finger.x * size.x, (1 - finger.y) * size.y};
}

}  // namespace ladle
