#include "app/two_devices/two_devices.hpp"

#include <gmock/gmock.h>

#include "support/temporary_folder.hpp"

using namespace ladle;

/// The program of the same name does this for as long as one likes.
TEST(TwoDevices, KeepWhatWasPaidForAndWhatGemsHaveBought) {
  TemporaryFolder folder;
  const TwoDevicesFigures figures = playTwoDevices(folder.path(), 15, 3);
  EXPECT_THAT(figures.faults, testing::IsEmpty());
  EXPECT_EQ(figures.reunions, 1);
  EXPECT_GT(figures.purchases, 0) << "the first device is new, and buys before it signs in";
}
