/*
 * Checks what AnalyticsManager sends and when, and how LocalAnalytics gets its lines into a file.
 * Events go from the manager through an adapter to a recording service, whose names and parameters
 * the tests compare. Until the adapter reports success the manager holds them back. The virtual
 * clock decides the session ids and how much time passes.
 */
#include <fstream>

#include <gmock/gmock.h>

#include "engine/device/device.hpp"
#include "kernel/loop.hpp"
#include "services/analytics/local_analytics.hpp"
#include "support/recording_analytics.hpp"
#include "support/temporary_folder.hpp"

namespace ladle::zeph {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct Analytics : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  RecordingAnalytics service{loop.clock()};
  AnalyticsManager manager{service.adapter, service.logger, loop.clock()};

  // Whole seconds of the loop's clock, less a fixed offset. The result moves with the clock, so a
  // test that needs an earlier id has to keep it before running the loop.
  std::string Session() {
    using namespace std::chrono;
    return toText(duration_cast<seconds>(loop.clock().utc().time_since_epoch()).count() - 978307200);
  }
};

TEST_F(Analytics, TheFullFormAddsAndRewritesParameters) {
  manager.Initialize();
  manager.SetWorldIdentifier("USWorld");
  manager.SetSoftCurrency("1.2e15");
  manager.SetUserLevel(7);
  // The full form cuts the name from 60 to 39 characters, puts the world before prog_id and behind
  // content, rewrites amounts (2.5e3-SC becomes 2.5E+3-SC) and turns amount into text, while value
  // stays a number.
  manager.TrackCustomAnalyticsEvent(
      std::string(60, 'n'), WithCurrency::Yes, WithWorldId::Yes,
      {{"prog_id", 12}, {"content", "null"}, {"cost", "2.5e3-SC"}, {"amount", 4}, {"value", 0.5}});
  EXPECT_EQ(service.names.back(), std::string(39, 'n'));
  EXPECT_EQ(toJson(service.parameters.back()),
            R"({"world_id":"USWorld","player_SC":"1.2E+15","player_HC":"","prog_id":"USWorld_12",)"
            R"("content":"null-USWorld","cost":"2.5E+3-SC","amount":"4","value":0.5,"zeph_session_id":)" +
                Session() + R"(,"level":7})");

  // The short form leaves the name at 50 characters and "2e3" as it is; only the level is added.
  manager.TrackCustomAnalyticsEvent(std::string(50, 'n'), {"cost", "2e3"});
  EXPECT_EQ(service.names.back().size(), 50u);
  EXPECT_EQ(toJson(service.parameters.back()), R"({"cost":"2e3","level":7})");
}

TEST_F(Analytics, EarlyEventsWaitWithTheValuesOfTheirMoment) {
  const std::string first = Session();
  manager.TrackCustomAnalyticsEvent("Early", WithCurrency::No, WithWorldId::Yes, {});
  manager.SetUserLevel(3);
  manager.TrackSplashLoaded();
  loop.run(2);
  manager.SetWorldIdentifier("USWorld");
  manager.ReinitializeAnalyticsManager();
  EXPECT_THAT(service.names, ElementsAre());

  manager.Initialize();
  ASSERT_THAT(service.names, ElementsAre("Early", "app_open", "App_Started"));
  // The level and the world were set before Initialize sent this event, yet it still shows level 0
  // and no world: parameters are fixed when an event is tracked, not when it is sent.
  EXPECT_EQ(toJson(service.parameters[0]), R"({"world_id":"","zeph_session_id":)" + first + R"(,"level":0})");
  EXPECT_EQ(toJson(service.parameters[1]), R"({"level":3})");
  EXPECT_EQ(toJson(service.parameters[2]), R"({"zeph_session_id":)" + Session() + "}");
}

TEST_F(Analytics, EventsStayQueuedAfterTheAdapterHasFailed) {
  struct Reluctant final : CloudAnalyticsAdapter {
    using CloudAnalyticsAdapter::CloudAnalyticsAdapter;
    void InitializeAdapter(std::function<void()> onSuccess, std::function<void()> onFail, int) override {
      // Keeps the success callback and reports failure at once, so the test can let the same
      // adapter succeed later without a second Initialize.
      recover = onSuccess;
      onFail();
    }
    std::function<void()> recover;
  } adapter{service};
  AnalyticsManager waiting(adapter, service.logger, loop.clock());
  waiting.Initialize();
  waiting.TrackCustomAnalyticsEvent("Kept");
  EXPECT_FALSE(waiting.IsInitialized());
  EXPECT_THAT(service.names, ElementsAre());
  adapter.recover();
  EXPECT_THAT(service.names, ElementsAre("Kept"));
}

TEST_F(Analytics, TheStandInWritesItsLinesOnceTheyGetThrough) {
  TemporaryFolder folder;
  HeadlessDevice device;
  auto lines = [&] {
    std::vector<std::string> all;
    std::ifstream file(folder.path() / "events");
    for (std::string line; std::getline(file, line);) all.push_back(line);
    return all;
  };
  {
    LocalAnalytics local(loop.clock(), device, folder.path() / "events");
    device.setReachability(Reachability::None);
    local.logEvent("First", JsonNode::object());
    local.setUserId("A");
    loop.run(5);
    device.setReachability(Reachability::Wifi);
    // The network is back but the line stays silent, so being reachable alone must not bring the
    // lines into the file.
    local.line().isSilent = true;
    loop.run(5);
    EXPECT_THAT(lines(), ElementsAre());
    local.line().isSilent = false;
    loop.run(2);
    local.logEvent("Last", JsonNode::object());
    // "Last" has been logged but not yet written. It is in the file only after the block ends,
    // which shows that destroying LocalAnalytics writes what is left.
    EXPECT_THAT(lines(), ElementsAre(HasSubstr("First"), HasSubstr("user_id")));
  }
  EXPECT_THAT(lines().back(), HasSubstr("Last"));
}

}  // namespace
}  // namespace ladle::zeph
