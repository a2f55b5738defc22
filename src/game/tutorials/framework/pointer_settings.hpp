#pragma once
#include <glm/vec2.hpp>

#include "kernel/describe.hpp"

namespace ladle::zeph::inline tracking {
class UITracker;
}

namespace ladle::world::inline tutorials {

enum class PointerAnimation { Static, Point, Press };
ENUM(PointerAnimation, Static, Point, Press)

enum class PointDirection { Up, UpperRight, Right, LowerRight, Down, LowerLeft, Left, UpperLeft };

/// On which side of its target the pointer is.
enum class PointerAnchor { Top, TopRight, Right, BottomRight, Bottom, BottomLeft, Left, TopLeft };
ENUM(PointerAnchor, Top, TopRight, Right, BottomRight, Bottom, BottomLeft, Left, TopLeft)

struct UIPointerSettings {
  glm::vec2 rectAnchor{0.5f, 1};  // the point of the target, in shares of it, on which the pointer's pivot lies
  glm::vec2 selfPivot{0.5f, 0};
  float pointerSize = 1;
  PointerAnimation pointerAnimation = PointerAnimation::Point;
  PointDirection pointDirection = PointDirection::Down;
};

/// As nodes write it: the pointer lies beside its target and points at it.
struct SimplePointerSettings {
  PointerAnchor anchor = PointerAnchor::Top;
  float pointerSize = 1;
  PointerAnimation pointerAnimation = PointerAnimation::Point;

  UIPointerSettings GetFullSettings() const;
  // These throw std::out_of_range for what is no anchor.
  static glm::vec2 GetSelfPivot(PointerAnchor anchor);
  static glm::vec2 GetRectAnchored(PointerAnchor anchor);
  static PointDirection GetSelfDirection(PointerAnchor anchor);
  DESCRIBED(SimplePointerSettings);
};

/// The pointing hand. While there is no tutorial canvas, calls do nothing.
class IUIPointerManager {
 public:
  virtual ~IUIPointerManager() = default;
  /// Passed over while it points at something else.
  virtual void Activate(zeph::UITracker& tracker, UIPointerSettings settings) = 0;
  virtual void Deactivate() = 0;
};

}  // namespace ladle::world::inline tutorials
