/*
 * Checks that equal seeds draw alike and that draws are spread evenly within their bounds.
 */
#include "kernel/random.hpp"

#include <gtest/gtest.h>

using namespace ladle;

TEST(Random, DrawsAreFixedBySeedAndStayInRange) {
  Random random(42);
  EXPECT_EQ(random.next(), Random(42).next());
  EXPECT_NE(random.next(), Random(43).next());
  int counts[6] = {};
  double sum = 0;
  for (int i = 0; i < 60000; ++i) {
    ++counts[random.between(0, 5)];
    sum += random.unit();
  }
  // 60000 draws over six values average 10000.
  for (int count : counts) EXPECT_NEAR(count, 10000, 500);
  EXPECT_NEAR(sum / 60000, 0.5, 0.01);
  // Written as a subtraction because 2147483648 exceeds int.
  EXPECT_EQ(random.between(-2147483647 - 1, -2147483647 - 1), -2147483647 - 1);
}
