/*
 * Loads the advertising part of the universe's data, picks ad units from it by platform and
 * region, and counts the rewarded videos watched. Load waits for the region and the imported tests
 * before it fetches the data. The getters of units need that data, while the count can be set and
 * raised without it.
 */
#include "game/online/advertising/restaurant_ad_data_getter.hpp"

#include <limits>

#include "engine/device/device.hpp"
#include "foundation/region/region_provider.hpp"
#include "game/ab_tests/test_data_importer.hpp"
#include "game/data/data_loaders.hpp"
#include "kernel/waits.hpp"

namespace ladle::universe {

Task<> RestaurantAdDataGetter::Load() {
  const CancelToken token = disposal_.token();
  // The answer may come after this object is gone, so the reference is tested first.
  auto setRegion = [self = Ref(this)](const std::string& region) {
    if (self) self->region_ = region;
  };
  regions_.GetAsync(setRegion, token).forget();
  co_await nextFrameWhen([this] { return !region_.empty() && tests_.IsImported(); }, token);  // a test may change it
  auto universe = co_await loaders_.GetUniverseDataLoader().GetUniverseData(token, true);
  if (universe.Data) ads_ = universe.Data->adsData;
}

const std::vector<std::string>& RestaurantAdDataGetter::RewardedUnitIDs() const {
  const AdsData& ads = ads_.value();
  return device_.platform() == Platform::Android ? ads.androidRewardedAdUnitIds : ads.iOSRewardedAdUnitIds;
}

const std::vector<std::string>& RestaurantAdDataGetter::InterstitialUnitIDs() const {
  const AdsData& ads = ads_.value();
  return device_.platform() == Platform::Android ? ads.androidInterstitialAdUnitIds : ads.iOSInterstitialAdUnitIds;
}

int RestaurantAdDataGetter::DefaultRewardedUnitID() const {
  const int* index = ads_.value().regionAdMapping.Find(zeph::ZephRegionProvider::DefaultAddress);
  return index ? *index : 0;
}

const std::string& RestaurantAdDataGetter::GetRewardedUnitID() const {
  const int* index = ads_.value().regionAdMapping.Find(region_);
  const std::vector<std::string>& units = RewardedUnitIDs();
  // A region without an entry takes the default's index. With 3 units, an index of 5 falls back to
  // unit 0, and so does -1, which turns into a huge unsigned number; an empty list makes at()
  // throw.
  const auto unit = std::size_t(index ? *index : DefaultRewardedUnitID());
  return units.at(unit < units.size() ? unit : 0);
}

void RestaurantAdDataGetter::SetRewardedVideoWatchedCount(int count) {
  // Listeners hear of a crossing in either direction: with a limit of 5, going from 4 to 5 or from
  // 6 to 0 tells them, going from 5 to 6 does not.
  const bool wasAtLimit = MaxRewardedVideoWatched();
  videoAmount_ = count;
  if (MaxRewardedVideoWatched() != wasAtLimit) limited_();
}

void RestaurantAdDataGetter::IncrementWatchedAdsCount() {
  // Stays at the largest int, as signed overflow is undefined.
  if (videoAmount_ < std::numeric_limits<int>::max()) ++videoAmount_;
  incremented_();
}

Subscription RestaurantAdDataGetter::RegisterToIncrement(std::function<void()> callback) {
  return incremented_.add(std::move(callback));
}

}  // namespace ladle::universe
