/*
 * Drives the ad service for both kinds: starts it, keeps an advertisement loaded, shows it and
 * answers the caller. Start waits for the ad data and initializes the service; OnInitialized then
 * subscribes to its events and requests the first loads. After that the events keep the cycle
 * going: a failed load is retried, and a closed or undisplayed advertisement leads to a new
 * request. Until isStarted_ is set, requests and shows are turned away.
 */
#include "foundation/advertising/max_ad_mediation_adapter.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/advertising/ad_reporter.hpp"
#include "foundation/scenes/application_event_listener.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline advertisements {
namespace {

using enum AdKind;

std::string Prefix(AdKind kind) {
  return kind == Rewarded ? "AdMediationAdapter: Rewarded " : "AdMediationAdapter: Interstitial ";
}
std::string TextOf(const AdDetails& ad) {
  return ad.unit + " by " + ad.network + " for " + toText(ad.revenue);
}
std::string TextOf(const AdError& error) {
  return error.name() + " " + error.message;
}

}  // namespace

// The names by which data sets the two settings.
FIELDS(AdManagerSettings, interstitialEnableRemoteConfigKey, sdkKey)

MaxAdMediationAdapter::MaxAdMediationAdapter(AdManagerSettings settings, AdService& service, IAdDataGetter& data,
                                             AdReporter& reporter, const IRemoteConfig& config,
                                             IApplicationEventListener& application, const Preferences& preferences,
                                             const Device& device, Clock& clock, IZephLogger& logger,
                                             IZephDevelopLogger& developLogger)
    : service_(service),
      data_(data),
      reporter_(reporter),
      device_(device),
      clock_(clock),
      logger_(logger),
      developLogger_(developLogger),
      areInterstitialsOff_(config.value(settings.interstitialEnableRemoteConfigKey).truth()) {
  // Runs on by itself after the constructor returns; Dispose cancels its wait. The key can be
  // moved out here because the initializers have finished with the settings.
  Start(std::move(settings.sdkKey), &preferences, &application).forget();
}

void MaxAdMediationAdapter::Dispose() {
  // From here on, requests and shows are refused, whatever the service still holds.
  isStarted_ = false;
  starting_.end();
  listening_.clear();
  // Ends the waits in Start and Retry, which would otherwise resume on an adapter that may be
  // gone.
  disposal_.cancel();
}

// The start

Task<> MaxAdMediationAdapter::Start(std::string key, const Preferences* preferences,
                                    IApplicationEventListener* application) {
  co_await nextFrameWhen([this] { return data_.DataIsReady(); }, disposal_.token());
  // Must exist before the service is initialized: the pause listener and everything behind
  // isStarted_ use pacing_ without checking it. If the stored start time cannot be parsed, the
  // session counts from now.
  pacing_.emplace(clock_, data_, parseDate(preferences->text("AppStartTime")).value_or(clock_.utc()));
  listening_ += application->RegisterToApplicationPause([this](bool isPaused) { pacing_->OnPause(isPaused); });
  // Subscribed before the call below, so that the answer cannot be missed however soon it comes.
  starting_ = service_.initialized().add([this] { OnInitialized(); });
  service_.initialize(std::move(key), "USER_ID");
}

void MaxAdMediationAdapter::OnInitialized() {
  // One initialization is enough; a second event would subscribe to everything twice.
  starting_.end();
  isStarted_ = true;
  // Set before the first load is requested.
  service_.setHasUserConsent(false);
  developLogger_.DevelopLog(LogType::INFO, "AdMediationAdapter: SDK Initialized");
  reporter_.Started(Unit(Rewarded));
  developLogger_.DevelopLog(LogType::INFO, "Region Provider for ADs: " + Unit(Rewarded));
  // Each kind is listened to before it is requested, so that its answer is heard. With
  // interstitials switched off there are no listeners, and the request below loads nothing.
  if (!areInterstitialsOff_) Listen(Interstitial);
  RequestInterstitialAd();
  Listen(Rewarded);
  RequestRewardedAd();
  if (IsRewardedAdReady()) rewardedLoaded_();  // the session before has left one
}

void MaxAdMediationAdapter::Listen(AdKind kind) {
  AdService::Events& events = service_.events(kind);
  listening_ += events.loaded.add([=, this](auto& ad) { OnLoaded(kind, ad); });
  listening_ += events.loadFailed.add([=, this](auto& unit, auto& error) { OnLoadFailed(kind, unit, error); });
  listening_ += events.displayed.add([=, this](auto& ad) { Tell(kind, "Ad Displayed: " + TextOf(ad)); });
  listening_ += events.clicked.add([=, this](auto& ad) { Tell(kind, "Ad clicked: " + TextOf(ad)); });
  listening_ += events.displayFailed.add([=, this](auto& error, auto& ad) { OnDisplayFailed(kind, error, ad); });
  listening_ += events.hidden.add([=, this](auto& ad) { OnHidden(kind, ad); });
  listening_ += events.revenuePaid.add([=, this](auto& ad) {
    reporter_.Paid(kind, ad);
    Tell(kind, "Ad Revenue Paid: " + TextOf(ad));
  });
  // Interstitials have no reward, so only this kind gets the extra listener.
  if (kind == Rewarded) listening_ += events.rewardReceived.add([this](auto& reward) { OnRewardReceived(reward); });
}

// Loading

const std::string& MaxAdMediationAdapter::Unit(AdKind kind) const {
  // Only the first interstitial unit is used; an empty list throws std::out_of_range.
  return kind == Rewarded ? data_.GetRewardedUnitID() : data_.InterstitialUnitIDs().at(0);
}

/// One that was loaded while the day's last was running waits for tomorrow.
bool MaxAdMediationAdapter::IsRewardedAdReady() const {
  return isStarted_ && !data_.MaxRewardedVideoWatched() && service_.isReady(Rewarded, Unit(Rewarded));
}

bool MaxAdMediationAdapter::IsInterstitialAdReady() const {
  // The flag comes first, so neither unit nor service is asked before the start.
  return isStarted_ && !areInterstitialsOff_ && service_.isReady(Interstitial, Unit(Interstitial));
}

void MaxAdMediationAdapter::RequestRewardedAd() {
  // Before the start nobody would hear the answer, and the start asks for one anyway.
  if (!isStarted_ || isRewardedRequested_ || data_.MaxRewardedVideoWatched() || IsRewardedAdReady()) return;
  // Stays set through failed loads until one succeeds, so requests made meanwhile do not start a
  // second chain of retries. Retry calls Load directly and is not held up by it.
  isRewardedRequested_ = true;
  Load(Rewarded, Unit(Rewarded));
}

void MaxAdMediationAdapter::RequestInterstitialAd() {
  // Checked before the rest, so a payer's request is logged as cancelled even if nothing would
  // have been loaded.
  if (isPayer_) return Tell(Interstitial, "Request Cancelled Due to purchase happened.");
  if (isStarted_ && !areInterstitialsOff_ && !IsInterstitialAdReady()) Load(Interstitial, Unit(Interstitial));
}

void MaxAdMediationAdapter::Request(AdKind kind) {
  kind == Rewarded ? RequestRewardedAd() : RequestInterstitialAd();
}

void MaxAdMediationAdapter::Load(AdKind kind, const std::string& unit) {
  Tell(kind, "Ad Requested with id: " + unit);
  service_.load(kind, unit);
}

void MaxAdMediationAdapter::OnLoaded(AdKind kind, const AdDetails& ad) {
  Tell(kind, "Ad Loaded with info: " + TextOf(ad));
  reporter_.Loaded(kind, ad);
  (kind == Rewarded ? rewardedLoaded_ : interstitialLoaded_)();
  // The count is shared, so a success of either kind brings the next wait of both back to 2
  // seconds.
  failedLoads_ = 0;
  // Cleared after the callbacks, so a rewarded request made by one of them does nothing.
  if (kind == Rewarded) isRewardedRequested_ = false;
}

void MaxAdMediationAdapter::OnLoadFailed(AdKind kind, const std::string& unit, const AdError& error) {
  // A rewarded load that fails offline is neither logged nor reported, as that is to be expected;
  // it is retried all the same.
  if (kind == Interstitial || device_.isOnline())
    logger_.W(Prefix(kind) + "Ad Load Failed with error: " + TextOf(error) + " \n Retrying");
  if (kind == Rewarded && device_.isOnline()) reporter_.RewardedLoadFailed(error);
  Retry(kind, unit).forget();
}

// The unit is taken by value because the event's reference need not last through the wait.
Task<> MaxAdMediationAdapter::Retry(AdKind kind, std::string unit) {
  // Raised before the wait: the first failure gives 1 << 1 = 2 seconds, the sixth and later ones 1
  // << 6 = 64. One failure of each kind in a row makes the second wait 4 seconds.
  failedLoads_ = std::min(failedLoads_ + 1, 6);
  co_await seconds(1 << failedLoads_, TimeKind::Real, disposal_.token());
  Load(kind, unit);
}

Subscription MaxAdMediationAdapter::RegisterForRewardedVideoLoaded(std::function<void()> callback) {
  // Called at once for an advertisement that is already there, since its event has passed. Only
  // the new callback hears this.
  if (IsRewardedAdReady()) callback();
  return rewardedLoaded_.add(std::move(callback));
}

Subscription MaxAdMediationAdapter::RegisterForInterstitialVideoLoaded(std::function<void()> callback) {
  if (IsInterstitialAdReady()) callback();
  return interstitialLoaded_.add(std::move(callback));
}

// Showing

void MaxAdMediationAdapter::ShowRewardedAd(OnShown callback) {
  // A refused show answers its own caller and leaves the callback of an earlier one in place.
  if (!Show(Rewarded)) return callback(false);
  Answer(false);  // one of which nothing was heard again
  callback_ = std::move(callback);
}

void MaxAdMediationAdapter::ShowInterstitialAd(OnShown callback) {
  // Answers at once with whether the show was started, not whether it was watched to the end. If
  // pacing refuses, Show is not tried.
  callback(MayShowInterstitial() && Show(Interstitial));
}

bool MaxAdMediationAdapter::MayShowInterstitial() {
  // Guards pacing_ below, which is empty until the start. These two refusals are not logged.
  if (areInterstitialsOff_ || !isStarted_) return false;
  if (!isPayer_ && pacing_->Allows()) return true;
  Tell(Interstitial,
       isPayer_ ? "Show Cancelled Due to purchase happened." : "Show Cancelled Due to minimum time between ads.");
  return false;
}

bool MaxAdMediationAdapter::Show(AdKind kind) {
  // Asks the service alone; the day's limit is looked at in IsRewardedAdReady, before callers get
  // here.
  if (!isStarted_ || !service_.isReady(kind, Unit(kind))) {
    Tell(kind, "Ad Cant Show Even It is called", LogType::WARNING);
    return false;
  }
  // Reported ahead of the show, so the impression precedes whatever the service tells about it.
  reporter_.Shown(kind, Unit(kind));
  Tell(kind, "Ad Showing with id: " + Unit(kind));
  service_.show(kind, Unit(kind));
  return true;
}

void MaxAdMediationAdapter::OnRewardReceived(const AdReward& reward) {
  // Comes before the closing: this takes the callback, and the false in OnHidden then finds none
  // to call.
  Answer(true);
  Tell(Rewarded, "Ad Reward Received: " + toText(reward.amount) + " " + reward.label);
  data_.IncrementWatchedAdsCount();
}

void MaxAdMediationAdapter::OnDisplayFailed(AdKind kind, const AdError& error, const AdDetails& ad) {
  logger_.W(Prefix(kind) + "Ad Failed to Display with error: " + TextOf(error) + " and Ad info: " + TextOf(ad) +
            " \n Retrying");
  // Interstitials were answered when their show began, so only a rewarded caller is still waiting.
  if (kind == Rewarded) Answer(false);
  Request(kind);
}

void MaxAdMediationAdapter::OnHidden(AdKind kind, const AdDetails& ad) {
  if (kind == Rewarded) {
    // Reaches the caller only if no reward came first, that is, when the advertisement was left
    // early.
    Answer(false);
    // Whatever the scale was before, the game runs at normal speed after a rewarded one.
    clock_.setScale(1);
    // Lets the request at the end of this method through.
    isRewardedRequested_ = false;
  }
  reporter_.Closed(kind, ad);
  Tell(kind, "Ad is hidden: " + TextOf(ad));
  // Both kinds count, so a rewarded one also holds back the next interstitial.
  pacing_->OnClosed(kind);
  Request(kind);
}

void MaxAdMediationAdapter::Answer(bool isEarned) {
  // Emptied before the call, so each callback is answered once, and one that starts another show
  // does not have its new callback wiped afterwards.
  if (auto callback = std::exchange(callback_, nullptr)) callback(isEarned);
}

void MaxAdMediationAdapter::Tell(AdKind kind, const std::string& text, LogType type) {
  developLogger_.DevelopLog(type, Prefix(kind) + text);
}

}  // namespace ladle::zeph::inline advertisements
