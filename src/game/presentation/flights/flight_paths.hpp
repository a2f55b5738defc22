#pragma once
#include <memory>
#include <optional>
#include <utility>

#include <glm/vec3.hpp>

#include "foundation/tracking/ui_tracker.hpp"
#include "game/presentation/flights/flight_settings.hpp"

namespace ladle::world::inline ui {

/// What one element has drawn, each from 0 to 1: its place between two splines, and between two curves.
struct RandomFlightValue {
  float randomPathValue = 0, randomSpeedValue = 0, randomSizeValue = 0, randomAlphaValue = 0;
};

struct FlightTransformInfo {
  glm::vec2 LocalScale{1, 1};
  glm::vec3 LocalEulerAngles{0, 0, 0};
};
struct FlightPositionInfo {
  glm::vec2 ScreenPosition{0, 0};  // pixels
};
struct FlightColorInfo {
  float Alpha = 1;
};

/// What the flights of one sequence share.
struct FlightParams : FlightSettings {
  Owned<zeph::UITracker> StartTracker = zeph::UITracker::Empty(), EndTracker = zeph::UITracker::Empty();
};

/// Where an element is, how large and how opaque, by its progress from 0 to 1.
class IFlightPathHandler {
 public:
  virtual ~IFlightPathHandler() = default;
  /// Comes before all else.
  virtual void Setup(std::shared_ptr<const FlightParams> settings) = 0;
  virtual Ease GetEase() const = 0;
  virtual FlightPositionInfo CalculatePositionInfo(float progress, const RandomFlightValue& random) const = 0;
  virtual FlightTransformInfo CalculateTransformInfo(float progress, const RandomFlightValue& random) const = 0;
  virtual FlightColorInfo CalculateColorInfo(float progress, const RandomFlightValue& random) const = 0;
};

class FlightPathHandlerBase : public IFlightPathHandler {
 public:
  void Setup(std::shared_ptr<const FlightParams> settings) override { settings_ = std::move(settings); }
  Ease GetEase() const override { return Ease::Linear; }

 protected:
  std::shared_ptr<const FlightParams> settings_;
};

/// Straight from the middle of one tracker to that of the other, wherever they are by now.
class LinearFlightPathLerp final : public FlightPathHandlerBase {
 public:
  FlightPositionInfo CalculatePositionInfo(float progress, const RandomFlightValue&) const override;
  FlightTransformInfo CalculateTransformInfo(float progress, const RandomFlightValue&) const override;
  FlightColorInfo CalculateColorInfo(float, const RandomFlightValue&) const override { return {}; }
};

/// Goes along one spline, or between two. The pace is that which is even on the splines as they were written.
class BezierPathHandler {
 public:
  explicit BezierPathHandler(const BezierSettings& settings);
  void SetBezierEndPoints(glm::vec2 head, glm::vec2 tail);
  glm::vec2 BezierLerp(float t, float randomCoeff) const;

 private:
  struct Way {
    explicit Way(const std::vector<SplinePoint>& points);
    glm::vec2 At(float share) const { return spline.at(spacing.parameterAt(share)); }
    BezierSpline spline;
    EvenSpacing spacing;
  };
  Way first_;
  std::optional<Way> second_;
};

/// The path of all that a launcher sends: on its splines, with size and opacity by its curves.
class QuorFlightPathHandler final : public FlightPathHandlerBase {
 public:
  QuorFlightPathHandler(const BezierSettings& splines, float pixelsPerUnit);
  void SetBezierEndPoints(const Rectangle& start, const Rectangle& end);

  FlightPositionInfo CalculatePositionInfo(float progress, const RandomFlightValue& random) const override;
  FlightTransformInfo CalculateTransformInfo(float progress, const RandomFlightValue& random) const override;
  FlightColorInfo CalculateColorInfo(float progress, const RandomFlightValue& random) const override;

 private:
  BezierPathHandler bezierPathHandler_;
  float pixelsPerUnit_;
};

namespace SizeHandler {
glm::vec2 GetScale(const SizeSettings& settings, float randomSizeValue, float t);
}
namespace AlphaHandler {
float GetAlpha(const AlphaSettings& settings, float randomAlphaValue, float t);
}
namespace FlightHelperFunctions {
/// At the start and at the end; what is not above 0 means the natural size.
std::pair<glm::vec2, glm::vec2> GetScales(const SizeSettings& settings);
}  // namespace FlightHelperFunctions

}  // namespace ladle::world::inline ui
