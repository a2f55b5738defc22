/*
 * Carries one borrowed element from a start to an end. The setters fill params_ until Start closes
 * them; Start then sets up the path, draws the random values, takes an element from the controller
 * and runs a tween whose steps call Show. When the tween completes, Land gives the element back
 * and tells the listeners. ForceComplete completes that same tween, so an early landing takes the
 * same way as a normal one.
 */
#include "game/presentation/flights/flight.hpp"

#include "engine/scene/scene.hpp"
#include "foundation/numbers/zeph_math.hpp"
#include "game/presentation/flights/flight_controller.hpp"
#include "game/presentation/flights/flight_over_target_animator.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {
namespace {

Owned<zeph::UITracker> TrackerOf(Flight::Place place) {
  zeph::UITracker::Targets targets;
  // A rectangle is tracked by its centre and must not be null, as it is dereferenced here; a point
  // stays where it is.
  if (auto* rectangle = std::get_if<Rectangle*>(&place))
    targets.push_back(std::make_shared<zeph::RectTransformCenterTrackerTarget>(**rectangle));
  else
    targets.push_back(std::make_shared<zeph::StaticPositionTrackerTarget>(std::get<glm::vec2>(place)));
  return makeOwned<zeph::UITracker>(std::move(targets), zeph::UITrackerSettings::Static);
}

// Taking and returning an element both ask this, so that it goes back under the name it was taken
// by. The settings must therefore not change in between.
std::string TemplateOf(const ElementPrefabSettings& looks) {
  return looks.elementPrefabOverrideType == ElementPrefabOverrideType::UseDefaultPrefab ? "" : looks.flightElement;
}

}  // namespace

Flight::Flight(FlightController& controller) : flightController_(controller) {}

Flight::~Flight() {
  ReturnElement();
}

Flight& Flight::SetSettings(const FlightSettings& settings) {
  // Only the FlightSettings part of params_ is replaced, so trackers that were set before stay.
  if (!started_) static_cast<FlightSettings&>(*params_) = settings;
  return *this;
}

Flight& Flight::SetSprite(std::string icon) {
  if (!started_) params_->elementPrefabSettings.spriteSettings.sprite = std::move(icon);
  return *this;
}

Flight& Flight::Set(Place start, Place end) {
  if (started_) return *this;
  params_->StartTracker = TrackerOf(start);
  params_->EndTracker = TrackerOf(end);
  return *this;
}

Flight& Flight::AssignPathHandler(std::shared_ptr<IFlightPathHandler> handler) {
  if (!started_) flightPathHandler_ = std::move(handler);
  return *this;
}

Flight& Flight::Follow(const Flight& other) {
  // The pointer is shared, not a copy of the values: a later SetSprite on either flight, before
  // its start, changes both.
  if (!started_) params_ = other.params_;
  return AssignPathHandler(other.flightPathHandler_);
}

void Flight::Start(CancelToken token) {
  if (std::exchange(started_, true)) return;
  if (!flightPathHandler_) flightPathHandler_ = std::make_shared<LinearFlightPathLerp>();
  flightPathHandler_->Setup(params_);
  auto draw = [this] { return flightController_->Dice().between(0.f, 1.f); };
  randomFlightValue_ = {draw(), draw(), draw(), draw()};
  TakeElement();
  // Puts the element at the start of its way before the first step of the tween.
  Show(0);
  auto step = [this](float time) {
    if (flightElement_) Show(time);
  };
  activeTween_ = flightElement_->scene().part<Tweens>().run(*this, params_->flightTime, step);
  // The tween stays linear because Show applies the easing itself; another ease here would bend
  // the time twice.
  activeTween_.ease(Ease::Linear).late().onComplete([this] { Land(); });
  // This comes after the tween is made, since ForceComplete acts on activeTween_.
  cancellation_ = token.onCancelled([this] { ForceComplete(); });
}

Task<> Flight::StartAsync(CancelToken token) {
  Start(token);
  co_await GetCompletionAwaiter(token);
}

// A flight that was never started does not complete, so this would wait until the token is
// cancelled.
Task<> Flight::GetCompletionAwaiter(CancelToken token) {
  co_await nextFrameWhen([this] { return isComplete_; }, token);
}

void Flight::TakeElement() {
  const ElementPrefabSettings& looks = params_->elementPrefabSettings;
  flightElement_ = flightController_->GetElement(TemplateOf(looks));
  if (looks.spriteSettings.spriteOverrideType != SpriteOverrideType::DontOverrideSprite)
    flightElement_->SetSprite(looks.spriteSettings.sprite);
  if (looks.useBackgroundColor) flightElement_->SetBackgroundColor(looks.backgroundColor);
  flightElement_->StartEffects(randomFlightValue_.randomSizeValue);
}

void Flight::ReturnElement() {
  // Emptying flightElement_ first makes a second call harmless: the destructor runs this again
  // after Land has done so. If the controller is already gone, there is no pool to return the
  // element to.
  Ref<FlightElement> element = std::exchange(flightElement_, nullptr);
  if (element && flightController_)
    flightController_->ReturnElement(*element, TemplateOf(params_->elementPrefabSettings));
}

FlightTransformInfo Flight::Show(float time) {
  const IFlightPathHandler& path = *flightPathHandler_;
  // Scale, rotation and alpha follow the path handler's ease, while the position has its own
  // progress from ProgressAt. An element can thus be halfway grown without being halfway there.
  float progress = ease(path.GetEase(), time);
  FlightTransformInfo info = path.CalculateTransformInfo(progress, randomFlightValue_);
  flightElement_->object().setLocalScale({info.LocalScale, 1});
  flightElement_->object().setLocalEuler(info.LocalEulerAngles);
  if (params_->alphaSettings.alphaAdjustmentType != AlphaAdjustmentType::UsePrefabValue)
    flightElement_->SetAlpha(path.CalculateColorInfo(progress, randomFlightValue_).Alpha);
  flightElement_->SetPosition(path.CalculatePositionInfo(ProgressAt(time), randomFlightValue_).ScreenPosition);
  return info;
}

/// Along the path, which has a pace of its own.
float Flight::ProgressAt(float time) const {
  const PositionEaseSettings& pace = params_->positionEaseSettings;
  switch (pace.positionEaseType) {
    case PositionEaseType::RandomBetweenTwoAnimationCurves:
      // The random value was drawn once in Start, so the flight keeps one blend of the two curves
      // all the way.
      return zeph::ZephMath::EvaluateWightedAverageOfTwoCurves(pace.firstSpeedCurve, pace.secondSpeedCurve, time,
                                                               randomFlightValue_.randomSpeedValue);
    case PositionEaseType::FollowOneAnimationCurve:
      return pace.firstSpeedCurve.at(time);
    case PositionEaseType::UseEase:
      return ease(pace.positionEase, time);
    case PositionEaseType::Default:
      break;
  }
  // By default the position keeps step with scale and alpha, which use this same ease.
  return ease(flightPathHandler_->GetEase(), time);
}

/// Listeners come last, so that one of them may end the flight.
void Flight::Land() {
  const TargetAnimSettings& target = params_->targetAnimSettings;
  if (target.flightOverAnimAssignmentType != FlightOverAnimAssignmentType::NoFlightOverAnim &&
      target.flightOverTargetAnimator)
    target.flightOverTargetAnimator->OnFlightOver();
  // The element is returned and the flag set before the listeners are called, so they find a
  // finished flight and may start another that takes the same element.
  ReturnElement();
  isComplete_ = true;
  onComplete_();
}

}  // namespace ladle::world::inline ui
