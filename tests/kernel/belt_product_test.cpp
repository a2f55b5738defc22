// A bun on its belt: pooled, moved at each frame's end at a pace that may change under way, then cut by the events of
// an animation, which is what adds stock.
#include <functional>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/waits.hpp"

using namespace ladle;

namespace {

struct Line {
  Event<float> speedChanged;
  float speed = 1;
  void setSpeed(float factor) {
    speed = factor;
    speedChanged(factor);
  }
};

class Bun : public Lifetime {
 public:
  void start(Line& line, std::function<void(Bun&)> ended) {
    ended_ = std::move(ended);
    position = 0;
    speed_ = line.speed;
    speedChange_ = line.speedChanged.add([this](float factor) { speed_ = factor; });
    trip_ = CancelSource();
    ride(trip_.token()).forget();
  }
  void stop() { trip_.cancel(); }
  float position = 0;
  bool isCut = false;

 private:
  static constexpr float beltSpeed = 0.75f, length = 1.5f;

  Task<> ride(CancelToken trip) {
    double duration = length / beltSpeed, elapsed = 0;
    while (elapsed < duration) {
      if (!co_await endOfFrame(trip).quietly()) co_return;
      elapsed += Loop::current().clock().delta() * speed_;
      position = float(std::min(elapsed / duration, 1.0)) * length;
    }
    co_await seconds(0.5, trip);  // the knife comes down
    isCut = true;
    speedChange_ = {};
    ended_(*this);  // may start the next trip right away
  }

  std::function<void(Bun&)> ended_;
  float speed_ = 1;
  CancelSource trip_;
  Subscription speedChange_;
};

TEST(BeltProduct, RidesIsCutAndRidesAgain) {
  Loop loop(std::make_unique<VirtualClock>());
  Line line;
  int stock = 0;
  auto bun = makeOwned<Bun>();
  std::function<void(Bun&)> again = [&](Bun& cut) {
    ++stock;
    cut.start(line, again);
  };
  bun->start(line, again);
  loop.run(1);
  EXPECT_NEAR(bun->position, 0.75f, 0.02f);
  line.setSpeed(2);  // the second half takes half of its time
  loop.run(0.5);
  EXPECT_NEAR(bun->position, 1.5f, 0.02f);
  EXPECT_EQ(stock, 0);
  loop.run(0.55);
  EXPECT_EQ(stock, 1);
  loop.run(15.2);  // a round takes 1 s on the belt and half a second under the knife
  EXPECT_EQ(stock, 11);
  EXPECT_EQ(line.speedChanged.count(), 1u);
  bun->stop();
  loop.run(5);
  EXPECT_EQ(stock, 11);
  bun->start(line, again);
  bun.reset();
  loop.run(5);
  EXPECT_EQ(stock, 11);
  EXPECT_TRUE(line.speedChanged.isEmpty());
}

}  // namespace
