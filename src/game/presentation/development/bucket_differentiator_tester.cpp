/*
 * Asks a web service for the device's country, waits over frames for the answer, and logs the
 * region that a fixed table gives for it. An answer that cannot be parsed is logged as an error,
 * while a country outside the table throws from RegionOf, past that handler.
 */
#include <stdexcept>

#include "foundation/region/ip_api_response.hpp"
#include "game/presentation/development/development_script.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"
#include "services/web/geolocation.hpp"

namespace ladle::world::inline development {
namespace {

struct Region {
  std::string_view name, countries;
};

constexpr Region regions[] = {
    {"us", "AR BR CA CL"},
    {"eu", "AM AT BE BG BA CH CZ DE DK ES FI FR GB GR HU IE IS IT TR"},
    {"asia", "AU"},
    {"",  // not decided yet
     "AF AL AE AZ BD BH BY BZ BO BN CN CO CR DO DZ EC EG EE ET FO GE GL GT HK HN HR ID IN IR IQ IL JM JO JP KZ KE KG "
     "KH KR KW LA LB LY LI LK LT LU LV MO MA MC MV MX MK MT ME MN MY NG NI NL NO NP NZ OM PK PA PE PH PL PR PT PY QA "
     "RO RU RW SA CS SN SG SV RS SK SI SE SY TJ TH TM TT TN TW UA UY US UZ VE VN YE ZA ZW"},
};

// Spaces around both strings make it match whole codes: "AR" is found in " AR BR CA CL ", but "A"
// is not. A country of the last row gives an empty name, not an exception.
std::string RegionOf(const std::string& country) {
  for (const Region& region : regions)
    if ((' ' + std::string(region.countries) + ' ').find(' ' + country + ' ') != std::string::npos)
      return std::string(region.name);
  throw std::out_of_range("no region is known for the country \"" + country + '"');
}

}  // namespace

/// Asks where the device is, and logs the storage region of that country.
class BucketDifferentiatorTester final : public DevelopmentScript {
 public:
  void GetRegion() { GetRequest(zeph::IpAPIResponse::path).forget(); }

  Task<> GetRequest(std::string uri) {
    auto request = service_->ask(uri);
    co_await nextFrameWhen([&] { return request->isDone(); });
    zeph::IpAPIResponse response;
    try {
      response = zeph::IpAPIResponse::Parse(request->answer());
    } catch (const std::exception& failure) {
      // The error is headed by what follows the last slash. Without a slash, npos + 1 wraps to 0
      // and the whole uri is shown.
      co_return console::error(uri.substr(uri.rfind('/') + 1) + ": Error: " + failure.what());
    }
    console::info(RegionOf(response.countryCode));
  }

 private:
  DESCRIBED(BucketDifferentiatorTester);
  Geolocation* service_ = nullptr;
  WANTS(BucketDifferentiatorTester, service_);
};

FIELDS(BucketDifferentiatorTester)
METHODS(BucketDifferentiatorTester, GetRegion)

}  // namespace ladle::world::inline development
