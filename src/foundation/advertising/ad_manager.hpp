/*
 * Declares the manager through which the game asks for advertisements, without knowing the adapter
 * behind it. It holds references only, so the four objects it is given must outlive it. Its own
 * state is three flags and two events; whether an advertisement is ready is left to the adapter.
 */
#pragma once
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::zeph::inline advertisements {

class AdManager final : public Lifetime, public IAdManager, public IDisposable {
 public:
  INJECTED(AdManager, (IZephLogger & logger, IAdMediationAdapter& adapter, IAdDataGetter& dataGetter,
                       SessionReloader& sessionReloader));
  void Dispose() override { listening_.clear(); }

  Task<bool> ShowRewardedAd() override;
  Subscription RegisterForRewardedVideoReadyEvent(std::function<void()> callback) override;
  bool IsRewardedReady() override;
  // The limit is kept by the data getter; the manager counts nothing itself.
  bool IsMaxRewardedWatched() const override { return dataGetter_.MaxRewardedVideoWatched(); }

  void StopInterstitials() override { areInterstitialsStopped_ = true; }
  void OpenInterstitials() override { areInterstitialsStopped_ = false; }
  Task<bool> ShowInterstitialAd() override;
  // Nothing sets this back, so this manager shows no interstitials from then on, even after
  // OpenInterstitials.
  void FirstSession() override { isFirstSession_ = true; }
  Subscription RegisterForInterstitialVideoReadyEvent(std::function<void()> callback) override;
  // The adapter's word alone: it can be true while a stop or the first session makes
  // ShowInterstitialAd answer false.
  bool IsInterstitialReady() const override { return adapter_.IsInterstitialAdReady(); }

  // False on the first call and true on later ones, as asking is what sets the flag.
  bool IsOpenedBefore() override { return std::exchange(wasOpened_, true); }

 private:
  Task<bool> Outcome(void (IAdMediationAdapter::*show)(IAdMediationAdapter::OnShown));

  IZephLogger& logger_;
  IAdMediationAdapter& adapter_;
  IAdDataGetter& dataGetter_;
  SessionReloader& sessionReloader_;
  Event<> rewardedReady_, interstitialReady_;
  // Their callbacks capture this manager, so they must end no later than it does.
  Subscriptions listening_;
  bool isFirstSession_ = false, areInterstitialsStopped_ = false, wasOpened_ = false;
};

}  // namespace ladle::zeph::inline advertisements
