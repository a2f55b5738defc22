/*
 * Runs a Host on a virtual clock in a temporary folder. One test starts it twice and reads the
 * numbered log that each session leaves; the other makes several taps before a single frame and
 * counts those that are heard.
 */
#include "app/host/host.hpp"

#include <fstream>
#include <sstream>

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/input/input.hpp"
#include "kernel/clock.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::HasSubstr;

TEST(Host, EveryStartAddsAFileToTheLog) {
  TemporaryFolder folder;
  Host::Settings settings;
  settings.data = folder.path() / "data";
  settings.content = assetFolders();
  for (int session = 1; session <= 2; ++session) {
    {
      // The inner braces destroy the Host before its log is read.
      Host host(std::make_unique<VirtualClock>(), settings);
      host.loop().frame();
      host.leave();
    }
    std::ifstream file(folder.path() / "data/archive" / ("zeph" + std::to_string(session) + ".log"));
    std::stringstream text;
    text << file.rdbuf();
    EXPECT_THAT(text.str(), HasSubstr("Session Started!"));
    EXPECT_THAT(text.str(), HasSubstr("Session Ended!"));
  }
}

TEST(Host, HearsEveryTapHoweverSeldomPicturesCome) {
  TemporaryFolder folder;
  Host::Settings settings;
  settings.data = folder.path() / "data";
  settings.content = assetFolders();
  auto clock = std::make_unique<VirtualClock>();
  clock->setStep(0.3);
  Host host(std::move(clock), settings);
  int ended = 0;
  auto hearing = host.input().changed().add([&] {
    // All three taps use the same finger and place and fall into one frame, so merging them would
    // give less than 3.
    for (const Touch& touch : host.input().touches()) ended += touch.phase == Touch::Phase::Ended;
  });
  for (int tap = 0; tap < 3; ++tap) {
    host.input().press(0, {9, 9});
    host.input().release(0, {9, 9});
  }
  host.frame();
  EXPECT_EQ(ended, 3);
}
