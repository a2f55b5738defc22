/*
 * Plays an advertising network on the device: loading and showing run as tasks that answer through
 * the events of their kind. fetch() enters kind and unit in loaded_, isReady() looks there, and
 * present() takes the entry out, so one showing uses up what was loaded. While screen_ is alive
 * nothing counts as ready, which keeps a second advertisement from opening over the first.
 */
#include "services/advertising/local_ad_service.hpp"

#include "engine/device/device.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/stage.hpp"
#include "kernel/waits.hpp"
#include "services/advertising/house_advertisement.hpp"

namespace ladle {
namespace {

AdDetails detailsOf(AdKind kind, std::string unit) {
  const bool isRewarded = kind == AdKind::Rewarded;
  return {std::move(unit), isRewarded ? "REWARDED" : "INTER", "House", "", 0, "exact"};
}

}  // namespace

FIELDS_OF(LocalAdService::Line, ServiceLine, hasNone, failsToShow, seconds)

Task<> LocalAdService::answer() {
  co_await seconds(line_.delay, TimeKind::Real);
  co_await when([this] { return !line_.isSilent; });
}

Task<> LocalAdService::start() {
  co_await answer();
  initialized_();
}

Task<> LocalAdService::fetch(AdKind kind, std::string unit) {
  co_await answer();
  Events& told = events(kind);
  if (!device_.isOnline()) co_return told.loadFailed(unit, {AdError::Code::NetworkError, "there is no network"});
  if (!line_.failure.empty()) co_return told.loadFailed(unit, {AdError::Code::NetworkError, line_.failure});
  if (line_.hasNone) co_return told.loadFailed(unit, {AdError::Code::NoFill, "there is no advertisement"});
  // Entered before the event, so that a listener can ask isReady() at once. Loading the same unit
  // twice still leaves one entry.
  loaded_.emplace(kind, unit);
  told.loaded(detailsOf(kind, unit));
}

bool LocalAdService::isReady(AdKind kind, const std::string& unit) const {
  return !screen_ && loaded_.contains({kind, unit});
}

Task<> LocalAdService::present(AdKind kind, std::string unit) {
  Events& told = events(kind);
  const AdDetails details = detailsOf(kind, unit);
  // Asked before the entry is erased, since isReady() would say no afterwards. The entry goes even
  // if the showing fails, so the unit must be loaded again.
  const bool wasReady = isReady(kind, unit);
  loaded_.erase({kind, unit});

  // The screen is covered at once: a second tap must not reach the game.
  Ref<HouseAdvertisement> advertisement;
  if (wasReady && !line_.failsToShow) {
    screen_ = prefabs_.make("screens/advertisement.json", stage_.lasting());
    advertisement = screen_->get<HouseAdvertisement>();
    // A prefab without the component would leave a screen that nobody closes; it goes, and the
    // failure is told below.
    if (!advertisement) screen_->destroy();
  }
  co_await nextFrame();
  if (!advertisement) {
    auto code = wasReady ? AdError::Code::DisplayFailed : AdError::Code::NotReady;
    co_return told.displayFailed({code, "the advertisement cannot be shown"}, details);
  }

  told.displayed(details);
  told.revenuePaid(details);
  const bool wasWatched = (co_await advertisement->play(line_.seconds).quietly()).value_or(false);
  if (screen_) screen_->destroy();
  // The reward is told before hidden, so a listener that resumes the game on hidden has it
  // already.
  if (wasWatched && kind == AdKind::Rewarded) told.rewardReceived({"reward", 1});
  told.hidden(details);
}

}  // namespace ladle
