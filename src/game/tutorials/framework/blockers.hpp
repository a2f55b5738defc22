#pragma once
#include "engine/forward.hpp"
#include "engine/paint/rect.hpp"
#include "kernel/colour.hpp"

namespace ladle::zeph::inline tracking {
class UITracker;
}

/// What keeps the player's fingers and eyes on one place. Rectangles are pixels of the screen; a tracker is only
/// listened to, and may end first. While there is no tutorial canvas, all calls do nothing.
namespace ladle::world::inline tutorials {

/// Catches all touches outside of a rectangle.
class IUIBlockerManager {
 public:
  virtual ~IUIBlockerManager() = default;
  virtual void Activate(zeph::UITracker& tracker) = 0;
  /// It holds for three more frames, so that no touch slips in between two steps.
  virtual void Deactivate() = 0;
  virtual void SetForRect(Rect rect) = 0;
  /// The canvas that catches them, which has nothing else on it; or none.
  virtual const Canvas* GetGraphicRaycaster() const = 0;
};

/// Dims all outside of a rectangle.
class IUIVisualBlockerManager {
 public:
  virtual ~IUIVisualBlockerManager() = default;
  virtual void SetTarget(zeph::UITracker& tracker) = 0;
  virtual void Deactivate() = 0;
  virtual void SetForRect(Rect rect) = 0;
  /// Fades to it.
  virtual void SetColor(Colour color) = 0;
};

}  // namespace ladle::world::inline tutorials
