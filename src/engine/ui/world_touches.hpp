#pragma once
#include <vector>

#include "engine/input/input.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/interface.hpp"

namespace ladle {

class Canvas;
class Scene;

/// Brings the touches that the interface leaves alone to the things in the world: a Pressable on an object with a
/// collider, or above it. A tap is shorter than this, stays nearer than this to where it began, and is the only finger
/// on the screen.
class WorldTouches {
 public:
  static constexpr double tapSeconds = 0.25;
  static constexpr float tapPixels = 25;
  /// What is smaller than a finger can be missed by so much, where nothing else is nearer: a share of the screen's
  /// shorter edge.
  static constexpr float fingertip = 0.036f;
  /// What bears this tag on a canvas never keeps taps and drags from the world.
  static constexpr const char* openTag = "NonWorldDragBlockingBlocker";

  WorldTouches(Stage& stage, Input& input, Interface& interface);

  /// The fingers that do not touch the interface: for whoever moves the camera.
  const std::vector<Touch>& free() const { return free_; }
  /// Whoever touches the world has only stopped the moving view: he taps nothing.
  void dropTaps();
  /// The mouse's wheel turned at a pixel, by so many notches forwards. It is told on unless the interface lies there.
  void wheel(glm::vec2 pixel, float notches);
  Event<glm::vec2, float>& wheeled() { return wheeled_; }
  /// Whether taps on a canvas reach the world behind it as well.
  void lookThrough(const Canvas& canvas, bool isOpen);

  /// What a player could tap in the world now, nearest to the viewer first.
  std::vector<Interface::Touchable> touchables() const;

 private:
  void read();
  bool isBlocked(glm::vec2 pixel) const;
  bool isCovered(glm::vec2 pixel) const;
  /// The component that a touch at this point of the screen means.
  Component* find(glm::vec2 pixel) const;
  /// The nearest one that can be touched, if a touch hit none.
  Component* findNear(glm::vec2 pixel) const;

  Stage& stage_;
  Input& input_;
  Interface& interface_;
  std::vector<Touch> free_;
  std::vector<int> passing_;  // fingers that the interface holds, but only by what is open
  Event<glm::vec2, float> wheeled_;
  std::vector<const Canvas*> open_;  // only compared
  Ref<Component> pressed_;
  Subscription touches_;
};

}  // namespace ladle
