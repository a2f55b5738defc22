/*
 * Checks two diagnostic helpers: a registry that lists the systems registered with it, and a timer
 * that nests named steps into a text report. The timing tests share a fixture whose virtual clock
 * moves on only in pass(), so the expected milliseconds are exact. The fixture also silences the
 * console echo and gathers the console lines, so that complaints can be compared as text.
 */
#include <gtest/gtest.h>

#include "foundation/diagnostics/speed_tester.hpp"
#include "foundation/diagnostics/system_tracker.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/lifetime.hpp"
#include "kernel/loop.hpp"

using namespace ladle;
using namespace ladle::zeph;

TEST(SystemTracker, ReportsWhatIsThere) {
  struct Service final : ITrackableSystem, Lifetime {
    UnitSystemData GetSystemData() override { return UnitSystemData::Warn("Saves", "slow disk"); }
  };
  auto service = makeOwned<Service>();
  SystemTracker::TrackSystem(*service);
  // The repeated call is deliberate: a system registered twice is listed twice, and both entries
  // go when its owner is reset.
  SystemTracker::TrackSystem(*service);
  // Registering alone does not make the game count as running; without a Loop the state is Off.
  EXPECT_EQ(SystemTracker::GetData().systemState, State::Off);
  Loop loop(std::make_unique<VirtualClock>());
  UnitSystemData game = SystemTracker::GetData();
  EXPECT_EQ(game.systemName, "Game");
  // The warning of a child does not lower the state of the whole.
  EXPECT_EQ(game.systemState, State::Functional);
  ASSERT_EQ(game.subData.size(), 2u);
  EXPECT_EQ(game.subData[1].stateMessage, "slow disk");
  service.reset();
  EXPECT_TRUE(SystemTracker::GetData().subData.empty());
}

struct Speed : testing::Test {
  Speed() { console::setEcho(console::Echo::Off); }
  ~Speed() override { console::setEcho(console::Echo::All); }
  void pass(double milliseconds) {
    clock.setStep(milliseconds / 1000);
    clock.tick();
  }
  VirtualClock clock;
  SpeedTester tester{clock};
  std::string logged;
  Subscription log = console::listen([this](auto, std::string_view text) { (logged += text) += '\n'; });
};

TEST_F(Speed, ReportsATreeOfSteps) {
  {
    auto loading = tester.AutoTrack("Loading");
    pass(1);
    auto download = tester.AutoIndependentTrack("Download");
    {
      auto scene = tester.AutoTrack("Scene");
      pass(2.5);
    }
    tester.StartTrack("Scene");  // the first of a name is the one that counts
    pass(4);
    tester.EndTrack();
  }
  pass(0.25);
  // Root is 1 + 2.5 + 4 + 0.25 = 7.75 ms. Loading took 7.5, and only the first Scene's 2.5 is
  // taken off, which leaves 5 for itself. Download runs from the first millisecond to the end of
  // the block, 6.5 ms, and is not subtracted.
  EXPECT_EQ(tester.End(),
            "--- Root: 7.750 ms | Self: 0.250 ms\n"
            "\t--- Loading: 7.500 ms | Self: 5.000 ms\n"
            "\t\t--- Scene: 2.500 ms\n"
            "\t\t---I: <i>Download : 6.5 ms</i> \n");
}

TEST_F(Speed, TellsWhatWasForgotten) {
  tester.StartTrack("Open");
  pass(1);
  EXPECT_EQ(tester.End(), "--- Root: 1.000 ms | Self: 0.000 ms\n\t--- Open: 1.000 ms\n");
  // End has closed the tree, so this call and the next End each log a complaint, until Reset
  // starts a new root.
  tester.EndTrack();
  EXPECT_EQ(tester.End(), "");
  EXPECT_EQ(logged, "Unfinished track left: Open\nNo active track on SpeedTester!\nNo active track on SpeedTester!\n");
  tester.Reset();
  EXPECT_EQ(tester.End(), "--- Root: 0.000 ms\n");
}
