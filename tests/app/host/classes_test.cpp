#include <gmock/gmock.h>

#include "kernel/class.hpp"

/// This program holds every class of the game, so it sees two that share a name and bases whose fields were forgotten.
TEST(Classes, AreDescribedWithoutFault) {
  EXPECT_THAT(ladle::classFaults(), testing::IsEmpty());
}
