/*
 * Works out place, size and opacity of an element from its progress and its random draws. The
 * linear path reads both trackers at each call, so it follows ends that move. The spline path
 * computes in canvas units and converts to pixels at its borders, while size and opacity come from
 * the curves in the shared settings. Those are read through settings_, so Setup has to come before
 * such calls.
 */
#include "game/presentation/flights/flight_paths.hpp"

#include <algorithm>

#include "foundation/numbers/zeph_math.hpp"

namespace ladle::world::inline ui {
namespace {

glm::vec2 Between(glm::vec2 from, glm::vec2 to, float share) {
  // Held within 0 and 1, so a progress of 1.2 stays at the end instead of passing it.
  return glm::mix(from, to, std::clamp(share, 0.f, 1.f));
}

}  // namespace

FlightPositionInfo LinearFlightPathLerp::CalculatePositionInfo(float progress, const RandomFlightValue&) const {
  return {Between(settings_->StartTracker->GetRect().middle(), settings_->EndTracker->GetRect().middle(), progress)};
}

FlightTransformInfo LinearFlightPathLerp::CalculateTransformInfo(float progress, const RandomFlightValue&) const {
  auto [start, end] = FlightHelperFunctions::GetScales(settings_->sizeSettings);
  return {Between(start, end, progress)};
}

// The spacing is measured from the spline, so spline must stay declared before it in Way.
BezierPathHandler::Way::Way(const std::vector<SplinePoint>& points)
    : spline{{points.begin(), points.end()}}, spacing(spline, 10, 3) {}

BezierPathHandler::BezierPathHandler(const BezierSettings& settings) : first_(settings.firstBezierSpline) {
  // Only this type gets a second way; without one, BezierLerp ignores the random share.
  if (settings.bezierType == BezierType::RandomBetweenTwoBezierCurves) second_ = Way(settings.secondBezierSpline);
}

void BezierPathHandler::SetBezierEndPoints(glm::vec2 head, glm::vec2 tail) {
  // Only the splines move here; the spacing measured in the constructor is not taken anew.
  first_.spline.moveEnds(head, tail);
  if (second_) second_->spline.moveEnds(head, tail);
}

glm::vec2 BezierPathHandler::BezierLerp(float t, float randomCoeff) const {
  // Both ways are read at the same t, then mixed: a share of 0.25 lies a quarter of the way from
  // the first to the second.
  return second_ ? Between(first_.At(t), second_->At(t), randomCoeff) : first_.At(t);
}

QuorFlightPathHandler::QuorFlightPathHandler(const BezierSettings& splines, float pixelsPerUnit)
    : bezierPathHandler_(splines), pixelsPerUnit_(pixelsPerUnit) {}

void QuorFlightPathHandler::SetBezierEndPoints(const Rectangle& start, const Rectangle& end) {
  // Splines are in canvas units. At 2 pixels per unit a centre at 600 is stored as 300, and
  // CalculatePositionInfo makes it 600 again.
  bezierPathHandler_.SetBezierEndPoints(zeph::ScreenCenterOf(start) / pixelsPerUnit_,
                                        zeph::ScreenCenterOf(end) / pixelsPerUnit_);
}

FlightPositionInfo QuorFlightPathHandler::CalculatePositionInfo(float progress, const RandomFlightValue& random) const {
  return {bezierPathHandler_.BezierLerp(progress, random.randomPathValue) * pixelsPerUnit_};
}

FlightTransformInfo QuorFlightPathHandler::CalculateTransformInfo(float progress,
                                                                  const RandomFlightValue& random) const {
  return {SizeHandler::GetScale(settings_->sizeSettings, random.randomSizeValue, progress)};
}

FlightColorInfo QuorFlightPathHandler::CalculateColorInfo(float progress, const RandomFlightValue& random) const {
  return {AlphaHandler::GetAlpha(settings_->alphaSettings, random.randomAlphaValue, progress)};
}

glm::vec2 SizeHandler::GetScale(const SizeSettings& settings, float randomSizeValue, float t) {
  switch (settings.sizeAdjustmentType) {
    case SizeAdjustmentType::Constant:
      return settings.startScaleOverride;
    case SizeAdjustmentType::Linear:
      // From scale 1 to 0.5, a t of 0.5 gives 0.75. The overrides count as they stand here,
      // without the replacement that GetScales makes.
      return Between(settings.startScaleOverride, settings.endScaleOverride, t);
    case SizeAdjustmentType::AnimationCurve:
      // A curve yields one number, which serves for both width and height.
      return glm::vec2(settings.sizeCurve1.at(t));
    case SizeAdjustmentType::RandomBetweenTwoAnimationCurves:
      return glm::vec2(zeph::ZephMath::EvaluateWightedAverageOfTwoCurves(settings.sizeCurve1, settings.sizeCurve2, t,
                                                                         randomSizeValue));
  }
  // Reached only by a value outside the cases above, which gets the natural size.
  return {1, 1};
}

float AlphaHandler::GetAlpha(const AlphaSettings& settings, float randomAlphaValue, float t) {
  if (settings.alphaAdjustmentType == AlphaAdjustmentType::UsePrefabValue) return 1;
  if (settings.alphaAdjustmentType == AlphaAdjustmentType::AnimationCurve) return settings.alphaCurve1.at(t);
  // What is left is the type with two curves, weighted by the element's own draw.
  return zeph::ZephMath::EvaluateWightedAverageOfTwoCurves(settings.alphaCurve1, settings.alphaCurve2, t,
                                                           randomAlphaValue);
}

std::pair<glm::vec2, glm::vec2> FlightHelperFunctions::GetScales(const SizeSettings& settings) {
  // Each axis is judged by itself: (0, 2) becomes (1, 2).
  auto natural = [](glm::vec2 scale) { return glm::vec2(scale.x > 0 ? scale.x : 1, scale.y > 0 ? scale.y : 1); };
  return {natural(settings.startScaleOverride), natural(settings.endScaleOverride)};
}

}  // namespace ladle::world::inline ui
