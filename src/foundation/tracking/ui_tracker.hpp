#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/forward.hpp"
#include "engine/paint/rect.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

/// Following things on the screen. All lengths are pixels, from the bottom left corner.
namespace ladle::zeph::inline tracking {

struct Padding {
  int up = 0, right = 0, left = 0, down = 0;
  static const Padding Zero;
  /// Fractions are cut off.
  Padding operator*(float factor) const;
  bool operator==(const Padding&) const = default;
  DESCRIBED(Padding);
};

struct UITrackerSettings {
  bool IsStatic = false;  // it never runs, and tells of no change
  tracking::Padding Padding;
  float DiffMargin = 0.1f;  // what is no more than this is no change
  static const UITrackerSettings Default, Static;
};

class ITrackerTarget {
 public:
  virtual ~ITrackerTarget() = default;
  /// May throw once it is no longer valid.
  virtual Rect GetWorldRect() const = 0;
  virtual bool CheckValidity() const = 0;
};

/// A rectangle on any canvas, be it on the screen or in the world.
class RectTransformTrackerTarget : public ITrackerTarget {
 public:
  explicit RectTransformTrackerTarget(Rectangle& rectangle);
  Rect GetWorldRect() const override;
  bool CheckValidity() const override;

 private:
  Ref<Rectangle> rectTransform_;
};

/// Only its middle.
class RectTransformCenterTrackerTarget final : public RectTransformTrackerTarget {
 public:
  using RectTransformTrackerTarget::RectTransformTrackerTarget;
  Rect GetWorldRect() const override { return {RectTransformTrackerTarget::GetWorldRect().middle()}; }
};

class StaticPositionTrackerTarget : public ITrackerTarget {
 public:
  explicit StaticPositionTrackerTarget(Rect rect) : givenRect_(rect) {}
  explicit StaticPositionTrackerTarget(glm::vec2 position, glm::vec2 size = {0, 0}) : givenRect_{position, size} {}
  Rect GetWorldRect() const override { return givenRect_; }
  bool CheckValidity() const override { return true; }

 private:
  Rect givenRect_;
};

class NilTrackerTarget final : public StaticPositionTrackerTarget {
 public:
  NilTrackerTarget() : StaticPositionTrackerTarget(Rect{}) {}
};

/// Tells its listeners the rectangle round its targets whenever that has changed. It looks at the end of each frame,
/// from its start until it is stopped, ends, or loses a target; it cannot be started again. Hold it as an Owned<>.
class UITracker : public Lifetime {
 public:
  using Targets = std::vector<std::shared_ptr<ITrackerTarget>>;

  explicit UITracker(Targets targets, UITrackerSettings settings = {});
  explicit UITracker(const std::vector<Rectangle*>& rectangles, UITrackerSettings settings = {});
  virtual ~UITracker() = default;
  static Owned<UITracker> Empty();

  void StartTracking(CancelToken token = {});
  /// Its listeners hear no more.
  void StopTracking();
  /// Called at once too.
  Subscription BindToRect(std::function<void(Rect)> callback);

  /// With the padding. Where a target cannot be measured it answers a small square, and the tracking ends.
  Rect GetRect();
  bool AllTargetsStillValid() const;
  static Rect Union(const Rect& r1, const Rect& r2);
  static float ShiftDifference(const Rect& r1, const Rect& r2);

 protected:
  virtual void OnRectChanged(Rect rect) { rectChanged_(rect); }

 private:
  Task<> Track(CancelToken token);

  Targets targets_;
  UITrackerSettings settings_;
  CancelSource trackingLoopCts_;
  Event<Rect> rectChanged_;
  bool trackingUsedUp_ = false;
};

/// Where the middle of a rectangle is on the screen now.
glm::vec2 ScreenCenterOf(const Rectangle& rectangle);

}  // namespace ladle::zeph::inline tracking
