/*
 * Runs tweens on a coin under a virtual clock and checks where it is at chosen moments and which
 * callbacks have run. tell() makes callbacks that append a word to told, so one string shows both
 * which of them ran and in what order. Tweens start by themselves once made, while a Sequence
 * gathers them and starts with play().
 */
#include <glm/glm.hpp>
#include <gtest/gtest.h>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/stage.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

using namespace ladle;

namespace {

struct Tweening : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Scene& scene = stage.open("Room");
  Object& coin = scene.add("coin");
  std::string told;
  // The word is copied into the callback, which outlives this call.
  std::function<void()> tell(std::string what) {
    return [this, what] { told += what; };
  }
  float x() const { return coin.localPosition().x; }
};

TEST_F(Tweening, MovesOverItsTimeAndTells) {
  auto tween = moveLocalTo(coin, {6, 0, 0}, 1).ease(Ease::Linear).delay(0.5);
  tween.onComplete(tell("done ")).onKill(tell("killed "));
  loop.run(0.5);
  EXPECT_NEAR(x(), 0, 1e-4);
  loop.run(0.5);
  EXPECT_NEAR(x(), 3, 1e-4);
  EXPECT_EQ(told, "");
  loop.run(0.5);
  EXPECT_EQ(x(), 6);
  // Completion is told before the end, and a tween that completes is told of both.
  EXPECT_EQ(told, "done killed ");
  EXPECT_FALSE(tween.isAlive());
  EXPECT_EQ(scene.part<Tweens>().count(), 0u);
}

TEST_F(Tweening, LoopsEndWhereTheyShould) {
  struct Case {
    int rounds;
    Repeat repeat;
    double at;
    float x;
  };
  // A round takes one second and covers 10 units. Going back and forth, 1.25 is a quarter into the
  // way back, hence 7.5, and two rounds end at the start. OnAndOn begins each round where the last
  // one ended, so three reach 30.
  for (auto [rounds, repeat, at, expected] : {
           Case{3, Repeat::Restart, 1.5, 5},
           Case{3, Repeat::Restart, 9, 10},
           Case{3, Repeat::BackAndForth, 1.25, 7.5},
           Case{2, Repeat::BackAndForth, 9, 0},
           Case{3, Repeat::OnAndOn, 9, 30},
           Case{Tween::forever, Repeat::BackAndForth, 100.5, 5},
       }) {
    coin.setLocalPosition({0, 0, 0});
    auto tween = moveLocalTo(coin, {10, 0, 0}, 1).ease(Ease::Linear).loops(rounds, repeat);
    loop.run(at);
    EXPECT_NEAR(x(), expected, 1e-3) << rounds << " rounds at " << at;
    // Some cases stop before their tween has ended; left alive, it would go on moving the coin in
    // the next case.
    tween.kill();
  }
}

TEST_F(Tweening, SequencesRunInOrderAndAgain) {
  Sequence steps(coin);
  steps.append(moveLocalTo(coin, {1, 0, 0}, 0.5)).call(tell("a ")).wait(0.5);
  // The joined scaling starts together with the move before it. A round thus takes 0.5 for the
  // first move, 0.5 of waiting and 0.5 for the second move: 1.5 seconds.
  steps.append(moveLocalTo(coin, {1, 2, 0}, 0.5)).join(scaleTo(coin, {3, 3, 3}, 0.25)).call(tell("b "));
  auto tween = steps.play(scene).loops(2);
  loop.run(0.75);
  EXPECT_EQ(x(), 1);
  EXPECT_EQ(told, "a ");
  loop.run(0.8);
  EXPECT_EQ(told, "a b ");
  // At 1.55 seconds the second round has just begun, and height and scale are back at their
  // starting values.
  EXPECT_LT(coin.localPosition().y, 0.01f);
  EXPECT_NEAR(coin.localScale().x, 1, 1e-4);
  loop.run(2);
  EXPECT_EQ(told, "a b a b ");
  EXPECT_EQ(coin.localPosition(), glm::vec3(1, 2, 0));
  EXPECT_FALSE(tween.isAlive());
}

TEST_F(Tweening, KillingCompletingAndLosingTheTarget) {
  auto endless = moveLocalTo(coin, {5, 0, 0}, 1).loops(Tween::forever).onComplete(tell("complete "));
  auto turning = turnLocalTo(coin, {0, 90, 0}, 1).onComplete(tell("complete ")).onKill(tell("killed "));
  loop.run(0.5);
  turning.kill();
  EXPECT_EQ(told, "killed ");
  // Completing an endless tween takes it to the end of a round, where x is 5.
  endless.complete();
  EXPECT_EQ(told, "killed complete ");
  EXPECT_EQ(x(), 5);
  auto lost = moveLocalTo(coin, {0, 0, 0}, 1).onComplete(tell("never")).onKill(tell("never"));
  coin.destroy();
  loop.run(2);
  EXPECT_EQ(told, "killed complete ");
  // With its target gone a tween calls neither callback, but whoever waits for its end is still
  // released.
  EXPECT_TRUE(lost.ended().isDone());
}

TEST_F(Tweening, PunchesAndShakesComeBack) {
  punchScale(coin, {0.5, 0.5, 0.5}, 0.4);
  shakePosition(coin, {1, 0, 1}, 0.4);
  float widest = 0, farthest = 0;
  // Thirty frames are half a second, longer than both effects. Afterwards the coin must be back
  // exactly, with nothing left over from rounding.
  for (int i = 0; i < 30; ++i) {
    loop.frame();
    widest = std::max(widest, coin.localScale().x);
    farthest = std::max(farthest, glm::length(coin.localPosition()));
  }
  EXPECT_GT(widest, 1.3f);
  EXPECT_GT(farthest, 0.2f);
  EXPECT_EQ(coin.localScale(), glm::vec3(1));
  EXPECT_EQ(coin.localPosition(), glm::vec3(0));
}

TEST_F(Tweening, TurnsTheShortWay) {
  coin.setLocalEuler({0, 170, 0});
  turnLocalTo(coin, {0, -170, 0}, 1).ease(Ease::Linear);
  loop.run(0.5);
  // From 170 to -170 it is 20 degrees by way of 180, not 340 by way of 0. Halfway the angle may
  // read as 180 or -180.
  EXPECT_NEAR(std::abs(toEuler(coin.localRotation()).y), 180, 1e-2);
}

}  // namespace
