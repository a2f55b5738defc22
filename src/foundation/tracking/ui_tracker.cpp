/*
 * Measures rectangles on the screen and tells listeners when the box round them has moved or
 * changed size. GetRect joins the targets' rectangles and adds the padding; the loop in Track
 * compares that box once a frame with the one last told. StopTracking and a failed measurement
 * cancel the same source, trackingLoopCts_, which ends the loop for good.
 */
#include "foundation/tracking/ui_tracker.hpp"

#include <algorithm>

#include <glm/geometric.hpp>

#include "engine/ui/canvas.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline tracking {

FIELDS(Padding, up, right, left, down)

const Padding Padding::Zero{};
const UITrackerSettings UITrackerSettings::Default{}, UITrackerSettings::Static{true, {}, 15};

Padding Padding::operator*(float factor) const {
  // The cast cuts towards zero: 5 times 0.5 is 2.5 and gives 2.
  auto times = [factor](int side) { return int(float(side) * factor); };
  return {times(up), times(right), times(left), times(down)};
}

glm::vec2 ScreenCenterOf(const Rectangle& rectangle) {
  return Canvas::toScreen(rectangle.object(), rectangle.rect().middle());
}

RectTransformTrackerTarget::RectTransformTrackerTarget(Rectangle& rectangle) : rectTransform_(rectangle) {}

Rect RectTransformTrackerTarget::GetWorldRect() const {
  Rect own = rectTransform_->rect();
  auto onScreen = [this](glm::vec2 point) { return Canvas::toScreen(rectTransform_->object(), point); };
  glm::vec2 corner = onScreen(own.corner);
  // The far corner is put together from two projected points: x from the bottom right one, y from
  // the top left one.
  glm::vec2 end(onScreen({own.end().x, own.corner.y}).x, onScreen({own.corner.x, own.end().y}).y);
  return {corner, end - corner};
}

bool RectTransformTrackerTarget::CheckValidity() const {
  return bool(rectTransform_);
}

UITracker::UITracker(Targets targets, UITrackerSettings settings) : targets_(std::move(targets)), settings_(settings) {}

UITracker::UITracker(const std::vector<Rectangle*>& rectangles, UITrackerSettings settings) : settings_(settings) {
  for (Rectangle* rectangle : rectangles) {
    if (rectangle)
      targets_.push_back(std::make_shared<RectTransformTrackerTarget>(*rectangle));
    else
      targets_.push_back(std::make_shared<NilTrackerTarget>());
  }
}

Owned<UITracker> UITracker::Empty() {
  return makeOwned<UITracker>(Targets{std::make_shared<NilTrackerTarget>()});
}

void UITracker::StartTracking(CancelToken token) {
  // The first call sets the flag and nothing resets it, so a later call does nothing, even after
  // StopTracking.
  if (!settings_.IsStatic && !std::exchange(trackingUsedUp_, true)) Track(std::move(token)).forget();
}

void UITracker::StopTracking() {
  trackingLoopCts_.cancel();
}

Subscription UITracker::BindToRect(std::function<void(Rect)> callback) {
  callback(GetRect());
  return settings_.IsStatic ? Subscription() : rectChanged_.add(std::move(callback));
}

Task<> UITracker::Track(CancelToken token) {
  CancelSource any{token, trackingLoopCts_.token()};
  for (Rect last; !any.isCancelled(); co_await endOfFrame(any.token()).quietly()) {
    if (!AllTargetsStillValid()) {
      console::warn("UITracker: Some targets no longer valid. Exiting tracking loop");
      co_return;
    }
    Rect now = GetRect();
    // last moves only when a change is told, so slow drift adds up: with a margin of 0.1, a first
    // step of 0.06 goes untold, and a second makes it 0.12, which is told.
    if (ShiftDifference(last, now) > settings_.DiffMargin) OnRectChanged(last = now);
  }
}

Rect UITracker::GetRect() {
  if (targets_.empty()) return {};
  try {
    Rect all = targets_[0]->GetWorldRect();
    for (std::size_t i = 1; i < targets_.size(); ++i) all = Union(all, targets_[i]->GetWorldRect());
    auto [up, right, left, down] = settings_.Padding;
    // With corner (10, 10), size (20, 20) and padding up 1, right 2, left 3, down 4, the answer is
    // corner (7, 6) and size (25, 25).
    return {all.corner - glm::vec2(left, down), all.size + glm::vec2(left + right, up + down)};
  } catch (const std::exception&) {
    // If Track was the caller, it still tells this square as a change, where it differs from the
    // last one, before its loop ends.
    trackingLoopCts_.cancel();
    return {{100, 100}, {50, 50}};
  }
}

bool UITracker::AllTargetsStillValid() const {
  return std::ranges::all_of(targets_, [](auto& target) { return target->CheckValidity(); });
}

Rect UITracker::Union(const Rect& r1, const Rect& r2) {
  glm::vec2 corner = glm::min(r1.corner, r2.corner);
  return {corner, glm::max(r1.end(), r2.end()) - corner};
}

float UITracker::ShiftDifference(const Rect& r1, const Rect& r2) {
  glm::vec2 growth = glm::abs(r1.size - r2.size);
  return std::max({glm::distance(r1.corner, r2.corner), growth.x, growth.y});
}

}  // namespace ladle::zeph::inline tracking
