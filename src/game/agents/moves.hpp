#pragma once
#include <functional>

/// The two ways to walk somewhere. A stop action runs on arrival, and not when a later move took this one's place.
namespace ladle::world {

/// Sets the triggers "Walk" and "Idle" itself, and ends turned as its target is.
struct AnimatedMove {
  bool walkAnimation = true, idleAnimation = true;
  std::function<void()> stopAction{};
};

/// Leaves the animations to its caller. It does not heed the caller's token.
struct PlainMove {
  std::function<void()> idleAction{};  // after the stop action
  bool rotate = false;
  bool continueBeforeReach = false;  // ends one unit early, still walking: for points that are only passed
  std::function<void()> stopAction{};
};

}  // namespace ladle::world
