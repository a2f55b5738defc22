/*
 * Declares the source of ad timings, unit ids and the count of watched rewarded videos, with one
 * optional set of data behind them. Initialize starts the loading without waiting for it, so
 * callers need to ask DataIsReady before they read timings or units. Dispose cancels the token
 * that Load waits with.
 */
#pragma once
#include <optional>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/universe_data.hpp"
#include "kernel/injection/injected.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::inline ab_tests {
class ITestDataImporter;
}

namespace ladle::universe {

/// Takes it from the universe's content, and is ready when that and the player's country are known. The count goes on
/// from what the save has of today.
class RestaurantAdDataGetter final : public Lifetime,
                                     public zeph::IAdDataGetter,
                                     public IInitializable,
                                     public IDisposable {
 public:
  INJECTED(RestaurantAdDataGetter, (IDataLoaderManager & loaders, const ITestDataImporter& tests,
                                    zeph::ZephRegionProvider& regions, const Device& device))
      : loaders_(loaders), tests_(tests), regions_(regions), device_(device) {}
  void Initialize() override { Load().forget(); }
  void Dispose() override { disposal_.cancel(); }

  // value() throws std::bad_optional_access while the data is missing; this holds for the three
  // getters below and for the unit ids too.
  float MinTimeAfterRewardedVideo() const override { return ads_.value().minTimeAfterRV; }
  float MinTimeAfterInterstitialVideo() const override { return ads_.value().minTimeAfterIV; }
  float FirstInterstitialVideoWaitTime() const override { return ads_.value().minTimeBeforeFirstIV; }
  float MaxVideoAmountForADay() const { return ads_.value().maxRewardedVideoAmountForADay; }

  const std::vector<std::string>& RewardedUnitIDs() const;
  const std::vector<std::string>& InterstitialUnitIDs() const override;
  int DefaultRewardedUnitID() const;
  const std::string& GetRewardedUnitID() const override;
  bool DataIsReady() const override { return ads_.has_value(); }

  // False until the data is there, so MaxVideoAmountForADay is not called without it. With a limit
  // of 3, a count of 2 gives false and 3 gives true; a limit of 0 is reached at once.
  bool MaxRewardedVideoWatched() const override { return ads_ && MaxVideoAmountForADay() <= float(videoAmount_); }
  void SetRewardedVideoWatchedCount(int count) override;
  Subscription RegisterToNewLimit(std::function<void()> callback) override { return limited_.add(std::move(callback)); }
  void IncrementWatchedAdsCount() override;
  Subscription RegisterToIncrement(std::function<void()> callback) override;

 private:
  Task<> Load();

  IDataLoaderManager& loaders_;
  const ITestDataImporter& tests_;
  zeph::ZephRegionProvider& regions_;
  const Device& device_;
  std::optional<AdsData> ads_;
  // Empty means not known yet: Load waits until it is filled.
  std::string region_;
  // Starts at 0 until SetRewardedVideoWatchedCount brings in an earlier count.
  int videoAmount_ = 0;
  Event<> incremented_, limited_;
  CancelSource disposal_;
};

}  // namespace ladle::universe
