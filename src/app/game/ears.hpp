#pragma once
#include <glm/vec2.hpp>

#include "app/game/typing.hpp"

struct SDL_TouchFingerEvent;

namespace ladle {

class Host;
class Window;

/// Brings what the window hears to the game, in pixels from the bottom left corner, and whether it is seen at all.
class Ears {
 public:
  Ears(Host& host, Window& window);

  /// Once a frame. False when the player closes the window, or the system ends the game.
  bool listen();

 private:
  void hear(const SDL_Event& event);
  void keepScreenAwake() const;
  glm::vec2 pixel(float x, float y) const;
  glm::vec2 pixel(const SDL_TouchFingerEvent& finger) const;

  Host& host_;
  Window& window_;
  Typing typing_;
  double lastTouch_;
};

}  // namespace ladle
