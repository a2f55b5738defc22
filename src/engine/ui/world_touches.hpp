#pragma once
#include <vector>

#include "engine/input/input.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/interface.hpp"

namespace ladle {

class Scene;

/// Brings the touches that the interface leaves alone to the things in the world: a Pressable on an object with a
/// collider, or above it. A tap is short and stays where it began.
class WorldTouches {
 public:
  static constexpr double tapSeconds = 0.25;
  static constexpr float tapPixels = 25;

  WorldTouches(Stage& stage, Input& input, const Interface& interface);

  /// The fingers that do not touch the interface: for whoever moves the camera.
  const std::vector<Touch>& free() const { return free_; }
  /// What a player could tap in the world now, nearest to the viewer first.
  std::vector<Interface::Touchable> touchables() const;

 private:
  struct Held {
    int finger;
    Ref<Component> pressed;
  };
  void read();
  /// The component that a touch at this point of the screen means.
  Component* find(glm::vec2 pixel) const;

  Stage& stage_;
  Input& input_;
  const Interface& interface_;
  std::vector<Touch> free_;
  std::vector<Held> held_;
  Subscription touches_;
};

}  // namespace ladle
