/*
 * Checks that the echo setting limits only what reaches stderr, while a listener hears messages of
 * every level.
 */
#include "kernel/console.hpp"

#include <string>

#include <gtest/gtest.h>

namespace ladle {
namespace {

TEST(Console, ShowsPlayersOnlyWhatTheyShouldHeedButTellsItsListenersAll) {
  std::string heard;
  auto listening = console::listen([&](auto, std::string_view text) { heard += text; });
  testing::internal::CaptureStderr();
  console::setEcho(console::Echo::Warnings);
  console::info("1");
  console::warn("2");
  console::error("3");
  // The setting is global, so it is put back for later tests.
  console::setEcho(console::Echo::All);
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "warning: 2\nerror: 3\n");
  EXPECT_EQ(heard, "123");
}

}  // namespace
}  // namespace ladle
