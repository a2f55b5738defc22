/*
 * Checks how the country that a geolocation service answers becomes a storage bucket. Each test
 * sets the answer of a local service, makes a provider on it and reads the finished task. Unusable
 * answers and a service that is down lead to the fallback bucket, and a forced region outranks the
 * lookup.
 */
#include "foundation/region/bucket_region_provider.hpp"

#include <gtest/gtest.h>

#include "engine/device/device.hpp"
#include "kernel/clock.hpp"
#include "services/web/geolocation.hpp"
#include "support/finish.hpp"

using namespace ladle;
using zeph::BucketRegionProvider;

namespace {

struct Buckets : testing::Test {
  Owned<BucketRegionProvider> make() {
    return makeOwned<BucketRegionProvider>(zeph::RegionBuckets(), service, device, nullptr);
  }

  Loop loop{std::make_unique<VirtualClock>()};
  HeadlessDevice device;
  LocalGeolocation service{loop.clock(), device};
};

TEST_F(Buckets, FollowTheCountryIfThatIsOne) {
  struct Case {
    const char *answer, *bucket, *country;
  };
  // FJ shares the fallback's bucket but keeps its own country code, so it doesn't count as the
  // default region.
  for (Case one :
       {Case{R"({"countryCode": "JP"})", "asia-store/", "JP"}, Case{R"({"countryCode": "BR"})", "us-store/", "BR"},
        Case{R"({"countryCode": "FJ"})", "eu-store/", "FJ"}, Case{R"({"countryCode": ".."})", "eu-store/", "DE"},
        Case{"{}", "eu-store/", "DE"}, Case{"<html>", "eu-store/", "DE"}}) {
    service.line().answer = one.answer;
    auto regions = make();
    EXPECT_EQ(finish(regions->GetAsync()), one.bucket) << one.answer;
    EXPECT_EQ(regions->CurrentCountryCode(), one.country);
    EXPECT_EQ(regions->IsDefaultRegion(), one.country == std::string("DE"));
    // A second call is done at once, even after an unusable answer such as <html>.
    EXPECT_TRUE(regions->GetAsync().isDone());
  }
}

TEST_F(Buckets, AFailedServiceIsAskedAgain) {
  auto regions = make();
  service.line().isDown = true;
  EXPECT_EQ(finish(regions->GetAsync()), "eu-store/");
  // Replacing the whole line also resets isDown. The fallback from the failed call wasn't kept, so
  // the same provider now finds US.
  service.line() = {.answer = R"({"countryCode": "US"})"};
  EXPECT_EQ(finish(regions->GetAsync()), "us-store/");
}

TEST_F(Buckets, AForcedRegionStays) {
  auto regions = make();
  Task<std::string> asking = regions->GetAsync();
  // The lookup has already begun here, yet its result follows the forced region.
  regions->SetForcedRegion(BucketRegionProvider::RegionID::ASIA);
  EXPECT_EQ(finish(std::move(asking)), "asia-store/");
}

}  // namespace
