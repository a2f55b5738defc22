/*
 * Checks that a request for the country always ends with one, or with "Default", within about two
 * seconds. The fixture collects the countries handed to the callback, the console's messages and
 * the crash reports, so that the tests can compare the three. Time is virtual and passes only as
 * the loop runs. The last test asks a small HTTP server instead of the local service.
 */
#include "foundation/region/region_provider.hpp"

#include <gtest/gtest.h>

#include "engine/device/device.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "services/crashes/crash_reports.hpp"
#include "services/web/geolocation.hpp"
#include "support/small_server.hpp"

using namespace ladle;
using zeph::ZephRegionProvider;

namespace {

struct Crashes final : CrashReporter {
  void setKey(std::string_view, std::string_view) override {}
  void log(std::string_view) override {}
  // Keeps the described text, which lets a test compare reports with console messages directly.
  void report(std::exception_ptr failure) override { reports.push_back(console::describe(failure)); }
  std::vector<std::string> reports;
};

struct RegionTest : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  HeadlessDevice device;
  LocalGeolocation service{loop.clock(), device};
  Crashes crashes;
  Owned<ZephRegionProvider> provider = makeOwned<ZephRegionProvider>(service, device, &crashes);
  std::vector<std::string> countries, warnings;
  Subscription listening =
      console::listen([this](auto, std::string_view text) { warnings.push_back(std::string(text)); });

  void ask(CancelToken token = {}) {
    provider->GetAsync([this](const std::string& country) { countries.push_back(country); }, token).forget();
  }
};

using Countries = std::vector<std::string>;

TEST_F(RegionTest, EveryAnswerEndsInACountry) {
  struct Case {
    const char* answer;
    const char* country;
    std::size_t warnings;
  };
  // A readable answer without a country code gives "Default" silently. One that can't be read, or
  // whose code isn't a string, also gives a warning and a crash report with the same text.
  for (Case one : {Case{R"({"continent": "Europe", "countryCode": "DE", "city": "Bonn"})", "DE", 0},
                   Case{R"({"continent": "Europe"})", "Default", 0}, Case{"<html>", "Default", 1},
                   Case{R"({"countryCode": 7})", "Default", 1}, Case{"[]", "Default", 1}}) {
    service.line().answer = one.answer;
    countries.clear(), warnings.clear(), crashes.reports.clear();
    ask();
    loop.run(0.2);
    EXPECT_EQ(countries, Countries{one.country}) << one.answer;
    EXPECT_EQ(warnings.size(), one.warnings);
    EXPECT_EQ(crashes.reports, warnings);
  }
  service.line().answer.clear();
  device.setLocale("pt-BR");
  // The comma operator sets the delay to 0 before Get() asks. The locale pt-BR then supplies BR.
  EXPECT_EQ((service.line().delay = 0, provider->Get()), "BR");
}

TEST_F(RegionTest, NobodyWaitsForLong) {
  CancelSource source;
  service.line().delay = 5;
  ask();
  ask(source.token());
  source.cancel();
  // A request that ends without an answer calls back twice, so the one cancelled request makes two
  // entries while the other still waits.
  EXPECT_EQ(countries, Countries(2, "Default"));
  loop.run(1.9);
  EXPECT_EQ(countries.size(), 2u);
  // The limit lies between 1.9 and 2.1 seconds, well before the service's delay of 5, and adds the
  // second pair.
  loop.run(0.2);
  EXPECT_EQ(countries, Countries(4, "Default"));

  device.setReachability(Reachability::None);
  ask();
  // Without a network the request gives up within 0.15 seconds instead of using the whole limit.
  loop.run(0.15);
  EXPECT_EQ(countries, Countries(6, "Default"));
  // One warning for each of the three requests, and unlike unreadable answers none of them becomes
  // a crash report.
  EXPECT_EQ(warnings.size(), 3u);
  EXPECT_TRUE(warnings[0].starts_with("Something went wrong in region provider: ")) << warnings[0];
  EXPECT_TRUE(crashes.reports.empty());
}

TEST_F(RegionTest, AsksAServiceInTheWeb) {
  SmallServer server("HTTP/1.0 200 OK\r\n\r\n{\"countryCode\": \"AT\"}");
  WebGeolocation web(server.address());
  EXPECT_EQ(ZephRegionProvider(web, device, nullptr).Get(), "AT");
  EXPECT_EQ(server.asked(), "GET /json/?fields=3145747 HTTP/1.1");
}

}  // namespace
