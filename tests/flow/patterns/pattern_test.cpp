/*
 * Checks how Pattern searches text and which exceptions report a broken or too costly expression.
 */
#include "flow/patterns/pattern.hpp"

#include <gtest/gtest.h>

using namespace ladle;

TEST(Pattern, SearchesAnywhereUnlessAnchored) {
  EXPECT_TRUE(Pattern("burger").isFoundIn("cheeseburger"));
  EXPECT_FALSE(Pattern("^burger$").isFoundIn("cheeseburger"));
  // The dot has to take ä, which is two bytes in UTF-8, as one character.
  EXPECT_TRUE(Pattern("^K.se$").isFoundIn("Käse"));
  EXPECT_TRUE(Pattern("se").isFoundIn("K\xe4se"));
  EXPECT_TRUE(Pattern("").isFoundIn({}));
  EXPECT_THROW(Pattern("(bun"), std::invalid_argument);
}

TEST(Pattern, GivesUpWhatWouldTakeForEver) {
  // The nested repeats can split eighty letters in exponentially many ways before the match fails.
  EXPECT_THROW(Pattern("^(a+)+$").isFoundIn(std::string(80, 'a') + "!"), std::runtime_error);
}
