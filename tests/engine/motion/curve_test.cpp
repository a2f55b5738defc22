/*
 * Checks that a curve reads a number, an ease's name or a list of keys, and that it keeps its
 * values when written and read again.
 */
#include <gtest/gtest.h>

#include "engine/motion/ease.hpp"
#include "kernel/json.hpp"

using namespace ladle;

TEST(Curve, IsReadInEachOfItsFormsAndWrittenBack) {
  struct Case {
    const char* written;
    float time, value;
  };
  // Keys of four numbers add slopes: arriving at 1 with slope 2 lowers the middle from 0.5 to
  // 0.25.
  for (auto [written, time, value] : {Case{"0.5", 7, 0.5f},
                                      {R"("OutBack")", 0.7f, ease(Ease::OutBack, 0.7f)},
                                      {"[[0, 0], [2, 4], [3, 0]]", 0.5f, 1},
                                      {"[[0, 0], [2, 4], [3, 0]]", 2.25f, 3},
                                      {"[[0, 0, 0, 0], [1, 1, 2, 0]]", 0.5f, 0.25f}}) {
    Curve read, again;
    read.fromNode(JsonNode::parse(written));
    JsonNode node;
    read.toNode(node);
    again.fromNode(node);
    EXPECT_NEAR(again.at(time), value, 0.001f) << written;
  }
  // An unknown ease, two keys at one time, a key of three numbers, and an object.
  for (const char* wrong : {R"("Sideways")", "[[1, 0], [1, 1]]", "[[0, 1, 2]]", "{}"})
    EXPECT_THROW(Curve().fromNode(JsonNode::parse(wrong)), std::invalid_argument) << wrong;
}
