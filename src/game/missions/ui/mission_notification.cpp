/*
 * Turns progress events of missions into toasts that stand one below the other. The handler drops
 * small steps, finds or makes a place for the mission, opens the toast there and starts a task
 * that waits for the place's end to pass. A place is free while its mission string is empty; the
 * task and the opening of the missions screen both empty it, and close the toast if it was taken.
 * Places are added but not removed, so an index stays good across the wait.
 */
#include "game/missions/ui/mission_notification.hpp"

#include <cmath>

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(MissionNotificationItem, textField_, slider_, canvasGroup_, completionImage_, completionGround_, openTime_,
       closeTime_, sliderAnimationTime_, punchStrength_, punchTime_)
METHODS(MissionNotificationItem, Clicked)
FIELDS(MissionNotificationHandler, toast_, upperPadding_, spacing_, awakeTime_, steps_)

static constexpr float hurriedFade = 0.15f;

static double Now() {
  return Loop::current().clock().unscaledTime();
}

// A toast

void MissionNotificationItem::Open(std::string text, float progress) {
  object().setActive(true);
  // A flourish still waiting from the mission shown here before would otherwise appear on the new
  // one.
  completion_.kill();
  ShowCompletion(false);
  textField_->setText(std::move(text));
  slider_->setShare(progress);
  Fade(1, openTime_);
}

void MissionNotificationItem::ShowProgress(float progress, bool isGoalReached) {
  slider_->glideTo(progress, sliderAnimationTime_);
  if (!isGoalReached) return;
  // The wait is as long as the bar's glide, so the flourish comes when the bar has arrived.
  completion_ = Sequence(*this).wait(sliderAnimationTime_).call([this] { ShowCompletion(true); }).play(scene());
  completion_.realTime();
}

void MissionNotificationItem::ShowCompletion(bool isComplete) {
  completionGround_->setActive(isComplete);
  if (!isComplete) return completionImage_->setActive(false);
  PopIn(*completionImage_);
  Knock(punchStrength_, punchTime_);
}

void MissionNotificationItem::Close(float fadeTimeMultiplier) {
  Fade(0, closeTime_ * fadeTimeMultiplier).onComplete([this] { object().setActive(false); });
}

void MissionNotificationItem::Knock(float by, float seconds, Punch how) {
  knock_.kill();
  object().setLocalScale(glm::vec3(1));  // the last one may have been on its way
  knock_ = punchScale(object(), glm::vec3(by), seconds, how);
}

Tween& MissionNotificationItem::Fade(float alpha, float seconds) {
  fade_.kill();
  // Starts from the alpha of this moment, so a toast reopened halfway through its closing goes on
  // without a jump.
  fade_ = tweenValue(*this, canvasGroup_->alpha(), alpha, seconds, [this](float now) { canvasGroup_->setAlpha(now); });
  return fade_.realTime();
}

// All of them

void MissionNotificationHandler::started() {
  listening_ += signals_->on<MissionProgressChanged>([this](auto& change) { OnProgress(change); });
  listening_ += signals_->on<OnUIScreenOpened>([this](const OnUIScreenOpened& screen) {
    if (screen.Identifier != screens_->MissionsUIIdentifier()) return;
    for (Place& place : places_)
      if (!std::exchange(place.mission, {}).empty()) place.item->Close(hurriedFade);
  });
}

bool MissionNotificationHandler::IsNews(const MissionProgressChanged& change) const {
  // With 10 steps, 0.28 to 0.31 goes from step 2 to 3 and is news, while 0.31 to 0.35 stays at 3.
  // The small addition lets a value that rounding left just under a step still reach it.
  auto step = [this](float progress) { return std::floor(std::max(progress, 0.f) * float(steps_) + 0.001f); };
  return change.IsGoalReached || step(change.Progress) > step(change.PreviousProgress);
}

void MissionNotificationHandler::OnProgress(const MissionProgressChanged& change) {
  if (isEnding()) return;
  const std::string& mission = change.MissionBase->Identifier();
  const bool isNews = IsNews(change);
  std::size_t index = PlaceOf(mission);
  const bool isShown = index < places_.size();
  if (!isShown) {
    if (!isNews) return;
    index = PlaceOf({});
    if (index == places_.size()) AddPlace();
    places_[index].mission = mission;
    // Opens at the old progress, so that the bar can glide from there to the new one.
    places_[index].item->Open(missions_->Get(mission)->GenerateMissionText(), std::max(change.PreviousProgress, 0.f));
  }
  // Small progress moves the bar of an open toast but does not prolong it. A toast opened just
  // above has news, so its end is set before the task below reads it.
  if (isNews) places_[index].end = Now() + awakeTime_;
  places_[index].item->ShowProgress(std::max(change.Progress, 0.f), change.IsGoalReached);
  if (!isShown) Expire(index).forget();
}

std::size_t MissionNotificationHandler::PlaceOf(const std::string& mission) const {
  auto place = std::find_if(places_.begin(), places_.end(), [&](auto& other) { return other.mission == mission; });
  return std::size_t(place - places_.begin());
}

void MissionNotificationHandler::AddPlace() {
  Object& toast = prefabs_->make(toast_, scene(), &object());
  toast.setName(toText(places_.size()));
  Rectangle& rectangle = need<Rectangle>(toast);
  const float height = rectangle.size().y;
  // With no padding, a spacing of 10 and a height of 80, the third place lies at -(40 + 90 * 2) =
  // -220.
  rectangle.setAnchoredPosition({0, -(upperPadding_ + height / 2 + (height + spacing_) * float(places_.size()))});
  places_.push_back({toast.get<MissionNotificationItem>(), {}});
}

Task<> MissionNotificationHandler::Expire(std::size_t index) {
  // Looks the place up afresh at each test: news may have moved its end, and an added place may
  // have moved the vector's storage.
  co_await nextFrameWhen([this, index] { return Now() >= places_[index].end; });
  if (!std::exchange(places_[index].mission, {}).empty()) places_[index].item->Close(1);
}

}  // namespace ladle::world::inline ui
