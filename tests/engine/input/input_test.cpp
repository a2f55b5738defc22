/*
 * Feeds presses, moves, wheel pinches and cancellations into an Input and checks what its
 * listeners are told as a Loop on a virtual clock runs frame by frame.
 */
#include "engine/input/input.hpp"

#include <string>

#include <gtest/gtest.h>

#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

using namespace ladle;

TEST(Input, EveryTouchIsSeenToBeginAndToEnd) {
  Loop loop(std::make_unique<VirtualClock>());
  Input input(loop);
  std::string seen;
  auto listener = input.changed().add([&] {
    // Each call adds a bar, then finger and phase letter for each touch, so "|0B|0E" means two
    // calls.
    seen += "|";
    for (auto& touch : input.touches()) seen += std::to_string(touch.finger) + "BMSEC"[int(touch.phase)];
  });
  input.move(0, {5, 5});  // no button
  input.press(0, {10, 10});
  input.move(0, {12, 10});
  input.move(0, {15, 10});
  input.release(0, {20, 10});
  loop.frame();
  loop.frame();
  // Press, moves and release all came before the first frame, yet beginning and end are told in
  // separate frames.
  EXPECT_EQ(seen, "|0B|0E");
  EXPECT_EQ(input.touches()[0].delta, glm::vec2(10, 0));
  EXPECT_EQ(input.touches()[0].start, glm::vec2(10, 10));
  loop.frame();
  loop.frame();
  // Once the touch is gone, listeners hear of the empty list a single time.
  EXPECT_EQ(seen, "|0B|0E|");
  seen.clear();
  input.press(0, {0, 0});
  loop.frame();
  input.press(1, {0, 0});
  input.cancelAll();
  loop.run(0.1);
  // Finger 1 was cancelled before a frame had shown its beginning, and is still told as cancelled.
  EXPECT_EQ(seen, "|0B|0C1C|");
  EXPECT_TRUE(input.isIdle());
}

TEST(Input, TheWheelPinches) {
  Loop loop(std::make_unique<VirtualClock>());
  Input input(loop);
  float first = 0, last = 0;
  auto listener = input.changed().add([&] {
    if (input.touches().size() < 2) return;
    last = std::abs(input.touches()[0].position.x - input.touches()[1].position.x);
    if (first == 0) first = last;
  });
  input.pinch({100, 100}, 0.5f);
  loop.run(0.5);
  EXPECT_NEAR(last / first, 0.5f, 1e-4);
  EXPECT_TRUE(input.isIdle());
}
