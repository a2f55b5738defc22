#include "foundation/region/bucket_region_provider.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "foundation/region/ip_api_response.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/waits.hpp"
#include "services/crashes/crash_reports.hpp"
#include "services/web/geolocation.hpp"

namespace ladle::zeph::inline util {

FIELDS(RegionBuckets, us, eu, asia)

namespace {

using RegionID = BucketRegionProvider::RegionID;

// All other countries are served from Europe.
constexpr std::string_view american = "AM AR BO BR CA CL CO CR DO EC GT HN JM KE MV MX NI PA PE PR PY SV US UY VE";
constexpr std::string_view asian =
    "AE AF AU BD BZ CN HK ID IN JP KG KH KR KZ LA LK MN MO MY NP NZ PH PK SG TH TJ TM TT TW UZ VN";

RegionID RegionOf(std::string_view countryCode) {
  if (american.find(countryCode) != american.npos) return RegionID::US;
  return asian.find(countryCode) != asian.npos ? RegionID::ASIA : RegionID::EU;
}

/// The code becomes a part of paths, and comes over a line that anybody can write to.
bool IsCountryCode(std::string_view text) {
  return text.size() == 2 && std::ranges::all_of(text, [](char letter) { return letter >= 'A' && letter <= 'Z'; });
}

}  // namespace

BucketRegionProvider::BucketRegionProvider(RegionBuckets buckets, Geolocation& service, const Device& device,
                                           CrashReporter* crashes)
    : buckets_(std::move(buckets)), service_(service), device_(device), crashes_(crashes) {}

const std::string& BucketRegionProvider::AddressOf(RegionID region) const {
  return region == RegionID::US ? buckets_.us : region == RegionID::ASIA ? buckets_.asia : buckets_.eu;
}

Task<std::string> BucketRegionProvider::GetAsync(CancelToken token) {
  if (!isFinal_) co_await LookUp(std::move(token));
  co_return Get();
}

Task<> BucketRegionProvider::LookUp(CancelToken token) {
  CancelSource end{std::move(token), forced_.token()};
  end.cancelAfter(device_.isOnline() ? 2 : 0.1, TimeKind::Real);
  auto request = service_.ask(IpAPIResponse::path);
  bool isAnswered = co_await nextFrameWhen([&] { return request->isDone(); }, end.token()).quietly();
  if (isFinal_) co_return;  // forced, or another question was faster
  if (!isAnswered) {
    console::warn("Something went wrong in region provider: the service was not waited for any longer");
    co_return FallBack(DefaultRegionId, Final::Yes);
  }
  std::string answer;
  try {
    answer = request->answer();
  } catch (const std::exception&) {
    co_return FallBack(DefaultRegionId, Final::No);
  }
  Take(answer);
}

void BucketRegionProvider::Take(const std::string& answer) {
  try {
    IpAPIResponse response = IpAPIResponse::Parse(answer);
    if (!IsCountryCode(response.countryCode)) throw BucketRegionProviderException("The answer names no country");
    region_ = RegionOf(response.countryCode);
    countryCode_ = std::move(response.countryCode);
    country_ = std::move(response.country);
    isDefaultRegion_ = false;
    isFinal_ = true;
  } catch (const std::exception&) {
    if (crashes_) crashes_->report(std::current_exception());
    FallBack(DefaultRegionId, Final::Yes);
  }
}

void BucketRegionProvider::SetForcedRegion(RegionID region) {
  FallBack(region, Final::Yes);
  forced_.cancel();
}

void BucketRegionProvider::FallBack(RegionID region, Final final) {
  region_ = region;
  countryCode_ = "DE";
  country_ = "Germany";
  isDefaultRegion_ = true;
  isFinal_ = final == Final::Yes;
}

}  // namespace ladle::zeph::inline util
