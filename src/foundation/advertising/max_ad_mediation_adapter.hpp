#pragma once
#include <optional>
#include <string>

#include "engine/forward.hpp"
#include "foundation/advertising/interstitial_pacing.hpp"
#include "foundation/forward.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"
#include "services/advertising/ad_service.hpp"
#include "services/config/remote_config.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::zeph::inline advertisements {

class AdReporter;

struct AdManagerSettings {
  std::string interstitialEnableRemoteConfigKey;  // in spite of its name, true there switches them off
  std::string sdkKey;
  DESCRIBED(AdManagerSettings);
};

/// For the AdService, which it starts once the ad data is ready. A load that fails is tried again after 2 seconds, then
/// after 4, and so on up to 64. The service outlives a session; the adapter leaves it when it is disposed.
class MaxAdMediationAdapter final : public Lifetime, public IAdMediationAdapter, public IDisposable {
 public:
  INJECTED(MaxAdMediationAdapter,
           (AdManagerSettings settings, AdService& service, IAdDataGetter& data, AdReporter& reporter,
            const IRemoteConfig& config, IApplicationEventListener& application, const Preferences& preferences,
            const Device& device, Clock& clock, IZephLogger& logger, IZephDevelopLogger& developLogger));
  void Dispose() override;

  void RequestRewardedAd() override;
  void ShowRewardedAd(OnShown callback) override;
  bool IsRewardedAdReady() const override;
  Subscription RegisterForRewardedVideoLoaded(std::function<void()> callback) override;

  void RequestInterstitialAd() override;
  void ShowInterstitialAd(OnShown callback) override;
  bool IsInterstitialAdReady() const override;
  Subscription RegisterForInterstitialVideoLoaded(std::function<void()> callback) override;

  void SetAdsDisabled(bool active) override { isPayer_ = active; }

 private:
  Task<> Start(std::string key, const Preferences* preferences, IApplicationEventListener* application);
  void OnInitialized();
  void Listen(AdKind kind);

  const std::string& Unit(AdKind kind) const;
  void Request(AdKind kind);
  void Load(AdKind kind, const std::string& unit);
  void OnLoaded(AdKind kind, const AdDetails& ad);
  void OnLoadFailed(AdKind kind, const std::string& unit, const AdError& error);
  Task<> Retry(AdKind kind, std::string unit);

  bool MayShowInterstitial();
  bool Show(AdKind kind);
  void OnRewardReceived(const AdReward& reward);
  void OnDisplayFailed(AdKind kind, const AdError& error, const AdDetails& ad);
  void OnHidden(AdKind kind, const AdDetails& ad);
  void Answer(bool isEarned);

  /// "AdMediationAdapter: Rewarded " and the text.
  void Tell(AdKind kind, const std::string& text, LogType type = LogType::INFO);

  AdService& service_;
  IAdDataGetter& data_;
  AdReporter& reporter_;
  const Device& device_;
  Clock& clock_;
  IZephLogger& logger_;
  IZephDevelopLogger& developLogger_;

  const bool areInterstitialsOff_;
  bool isPayer_ = false, isStarted_ = false, isRewardedRequested_ = false;
  int failedLoads_ = 0;  // in a row, of both kinds
  std::optional<InterstitialPacing> pacing_;
  OnShown callback_;  // of the rewarded one that is being shown
  Event<> rewardedLoaded_, interstitialLoaded_;
  Subscription starting_;
  Subscriptions listening_;
  CancelSource disposal_;
};

}  // namespace ladle::zeph::inline advertisements
