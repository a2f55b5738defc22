#pragma once
#include <functional>
#include <string>

#include "engine/forward.hpp"
#include "foundation/errors/component_exception.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline util {

/// The buckets of the cloud's file storage, each with a slash at the end.
struct RegionBuckets {
  std::string us = "us-store/", eu = "eu-store/", asia = "asia-store/";
  DESCRIBED(RegionBuckets);
};

/// Chooses the bucket that is closest to the player, once for the whole run, and knows his country. Whatever goes wrong
/// ends in Europe, with Germany for a country.
class BucketRegionProvider final : public Lifetime {
 public:
  enum class RegionID { US, EU, ASIA };
  static constexpr RegionID DefaultRegionId = RegionID::EU;

  struct BucketRegionProviderException : ComponentException {
    explicit BucketRegionProviderException(std::string_view text)
        : ComponentException("BucketRegionProvider", text, 140) {}
  };

  INJECTED(BucketRegionProvider,
           (RegionBuckets buckets, Geolocation& service, const Device& device, CrashReporter* crashes));

  /// The bucket's address; the default one until a region is chosen.
  const std::string& Get() const { return AddressOf(region_); }
  const std::string& DefaultAddress() const { return AddressOf(DefaultRegionId); }
  RegionID GetRegionID() const { return region_; }
  /// Where a bucket has the bundles: what the asset provider is given.
  static std::string BundleFolder(const std::string& bucket) { return bucket + "packs/"; }

  /// Yields Get(): at once where the region is final, else after asking the service for two seconds at most. A
  /// cancellation counts as no answer.
  Task<std::string> GetAsync(CancelToken token = {});
  /// Final, whatever a question that is under way brings.
  void SetForcedRegion(RegionID region);

  /// Two capital letters; both are empty before the first answer.
  const std::string& CurrentCountryCode() const { return countryCode_; }
  const std::string& CurrentCountry() const { return country_; }
  /// The country is the fallback, not one that was looked up.
  bool IsDefaultRegion() const { return isDefaultRegion_; }

 private:
  enum class Final : bool { No, Yes };
  const std::string& AddressOf(RegionID region) const;
  Task<> LookUp(CancelToken token);
  void Take(const std::string& answer);
  void FallBack(RegionID region, Final final);

  RegionBuckets buckets_;
  Geolocation& service_;
  const Device& device_;
  CrashReporter* crashes_;

  RegionID region_ = DefaultRegionId;
  std::string countryCode_, country_;
  bool isFinal_ = false, isDefaultRegion_ = false;
  CancelSource forced_;
};

}  // namespace ladle::zeph::inline util
