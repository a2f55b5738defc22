#include "game/universe/ui/world_transition_ui.hpp"

#include <algorithm>
#include <cmath>

#include "engine/device/device.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/clock.hpp"
#include "kernel/text.hpp"

namespace ladle::universe {

FIELDS(WorldTransitionUI, frame_, restaurants_, wifiNotification_, truck_, slider_, wifiNotificationText_, sliderInfo_,
       label_, percentageText_)

using enum WorldTransitionState;

void WorldTransitionUI::SetDestination(const std::string& world) {
  const Object* own = restaurants_->find(world);
  if (!own) return;
  for (auto& restaurant : restaurants_->children()) restaurant->setActive(restaurant.get() == own);
}

void WorldTransitionUI::SetUp(const zeph::BundleGroupDownloadInformation& information) {
  slider_->setShare(shown_ = 0);
  megabytesToDownload_ = float(information.totalBytes - information.downloadedBytes) / 1e6f;
  state_ = information.downloadedBundles != information.totalBundles ? Download : WorldTransitionState::Scene;
  label_->setKey(state_ == Download ? "Universal UI Table/WT_downloading" : "Universal UI Table/WT_travelling");
  SetProgress(0);
}

void WorldTransitionUI::Follow(float progress, WorldTransitionState next) {
  if (next == state_) return;  // it had nothing to wait for, so nothing of it has been done yet
  SetProgress(progress);
  if (next == Ignored) return;
  state_ = next;
  if (state_ != Download) label_->setKey("Universal UI Table/WT_travelling");
  SetProgress(0);
}

void WorldTransitionUI::SetProgress(float progress) {
  if (state_ == Download) return ShowDownload(progress);
  sliderInfo_->setKey("Universal UI Table/WT_preparing");
  ShowShare(state_ == WorldTransitionState::Scene ? progress : 0);
}

void WorldTransitionUI::ShowDownload(float progress) {
  if (megabytesToDownload_ < 1)  // "0 MB of 0 MB" tells nobody anything
    sliderInfo_->setKey("Universal UI Table/WT_fetching");
  else
    sliderInfo_->setKey("Universal UI Table/WT_megabytes", {{"progress", toText(int(megabytesToDownload_ * progress))},
                                                            {"total", toText(int(megabytesToDownload_))}});
  ShowShare(progress);
}

void WorldTransitionUI::ShowShare(float share) {
  shown_ = std::clamp(share, shown_, 1.f);
  percentageText_->setKey("Common/percent", {{"0", toText(int(shown_ * 100))}});
  slider_->glideTo(shown_, 0.25);
}

void WorldTransitionUI::SetInformation(std::string text) {
  wifiNotificationText_->setText(std::move(text));
  hasInformation_ = true;
}

void WorldTransitionUI::update() {
  wifiNotification_->setActive(state_ == Download &&
                               (hasInformation_ || device_->reachability() != Reachability::Wifi));

  // The truck comes from the right, and is at the door when all is done.
  const float goal = std::lerp(420.f, -40.f, slider_->share()),
              seconds = float(Loop::current().clock().unscaledDelta());
  glm::vec2 place = truck_->anchoredPosition();
  truck_->setAnchoredPosition({std::lerp(goal, place.x, std::exp(-3 * seconds)), place.y});
}

Task<> WorldTransitionUI::CloseUI() {
  co_await frame_->close(Frame::Sound::Mute);
  object().destroy();
}

}  // namespace ladle::universe
