/*
 * Shows advertisements through the adapter and hands the outcome to callers as a task. Both kinds
 * take the same path: if none is ready, one is requested and the answer is false at once;
 * otherwise Outcome starts the show and waits for the adapter's callback. Only the rewarded path
 * turns failures into an answer; exceptions of the interstitial path reach the caller.
 */
#include "foundation/advertising/ad_manager.hpp"

#include <memory>
#include <optional>

#include "foundation/errors/component_exception.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline advertisements {
namespace {

struct AdManagerException : ComponentException {
  AdManagerException(std::string_view message, int errorCode) : ComponentException("AdManager", message, errorCode) {}
};

}  // namespace

AdManager::AdManager(IZephLogger& logger, IAdMediationAdapter& adapter, IAdDataGetter& dataGetter,
                     SessionReloader& sessionReloader)
    : logger_(logger), adapter_(adapter), dataGetter_(dataGetter), sessionReloader_(sessionReloader) {
  // Both sources feed the same event. A new limit fires it without a look at the adapter, so
  // listeners should ask IsRewardedReady.
  listening_ += adapter.RegisterForRewardedVideoLoaded([this] { rewardedReady_(); });
  listening_ += dataGetter.RegisterToNewLimit([this] { rewardedReady_(); });
}

Task<bool> AdManager::ShowRewardedAd() {
  try {
    console::info("Showing Rewarded Ad: " + toText(adapter_.IsRewardedAdReady()));
    if (!adapter_.IsRewardedAdReady()) {
      console::info("Requesting Ad: " + classOf(adapter_).fullName);
      adapter_.RequestRewardedAd();
      co_return false;
    }
    // Lives until the coroutine leaves this block, so the reloader's errands include the show for
    // as long as its outcome is awaited.
    UnderWay::Mark errand(sessionReloader_.Errands());
    const bool isEarned = co_await Outcome(&IAdMediationAdapter::ShowRewardedAd);
    // Fired whether or not the reward was earned, since the show has changed what is ready.
    rewardedReady_();
    co_return isEarned;
  } catch (const OperationCancelled&) {
    // Caught ahead of the general failure, so that a cancelled wait earns nothing instead of the
    // true below.
    co_return false;
  } catch (const std::exception& failure) {
    logger_.E(std::string("Exception at AdManager.ShowRewardedAd: ") + failure.what(), {},
              std::make_exception_ptr(AdManagerException(failure.what(), 0)));
    co_return true;  // our fault must not cost the player his reward
  }
}

Task<bool> AdManager::ShowInterstitialAd() {
  if (isFirstSession_ || areInterstitialsStopped_) co_return false;
  console::info("Showing Interstitial Ad: " + toText(adapter_.IsInterstitialAdReady()));
  if (!adapter_.IsInterstitialAdReady()) {
    adapter_.RequestInterstitialAd();
    co_return false;
  }
  co_return co_await Outcome(&IAdMediationAdapter::ShowInterstitialAd);
}

/// Callers go on in an update of their own, not in the midst of the service's events.
Task<bool> AdManager::Outcome(void (IAdMediationAdapter::*show)(IAdMediationAdapter::OnShown)) {
  // Shared with the callback, which may still be called after a cancelled wait has destroyed this
  // coroutine and its locals.
  auto outcome = std::make_shared<std::optional<bool>>();
  (adapter_.*show)([outcome](bool isSuccessful) { *outcome = isSuccessful; });
  // Also covers an adapter that calls back before its show method returns: the value is already
  // there when the wait begins.
  co_await nextFrameWhen([&] { return outcome->has_value(); });
  co_return **outcome;
}

bool AdManager::IsRewardedReady() {
  // Asking has an effect: each call that finds none ready requests one. The adapter is then asked
  // again, in case the request was met at once.
  if (!adapter_.IsRewardedAdReady()) adapter_.RequestRewardedAd();
  return adapter_.IsRewardedAdReady();
}

Subscription AdManager::RegisterForRewardedVideoReadyEvent(std::function<void()> callback) {
  Subscription listening = rewardedReady_.add(std::move(callback));
  // Fires the whole event, so those who registered earlier hear it again and must bear repeats.
  if (adapter_.IsRewardedAdReady()) rewardedReady_();
  return listening;
}

Subscription AdManager::RegisterForInterstitialVideoReadyEvent(std::function<void()> callback) {
  Subscription listening = interstitialReady_.add(std::move(callback));
  if (adapter_.IsInterstitialAdReady()) interstitialReady_();
  return listening;
}

}  // namespace ladle::zeph::inline advertisements
