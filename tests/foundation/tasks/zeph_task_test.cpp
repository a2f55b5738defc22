/*
 * Checks waiting for a condition and running work on the main thread. Waiter holds the coroutines,
 * which write their outcome into a string that told() reads and empties. Work given from the main
 * thread runs at once and hands its result, failure or inner task to the caller. Work from another
 * thread waits for the loop's next frame.
 */
#include "foundation/tasks/zeph_task.hpp"

#include <stdexcept>
#include <thread>

#include <gtest/gtest.h>

#include "kernel/clock.hpp"
#include "kernel/console.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

struct Waiter : Lifetime {
  // The condition is taken by reference so that the test can change it during the wait; it must
  // outlive that wait.
  Task<> wait(const bool& condition, CancelToken token) {
    bool isMet = co_await ZephTask::WaitUntil([&condition] { return condition; }, token).quietly();
    told += isMet ? "met" : "cancelled";
  }
  Task<> runHere() {
    told += std::to_string(co_await ZephTask::RunOnMainThread([] { return 5; }));
    try {
      co_await ZephTask::RunOnMainThread([] { throw std::runtime_error("!"); });
    } catch (const std::runtime_error& failure) {
      told += failure.what();
    }
  }
  // Gives 0 at once and 1 after a frame, and with 2 throws after two frames.
  Task<int> simmer(int frames) {
    for (int i = 0; i < frames; ++i) co_await nextFrame();
    if (frames > 1) throw std::runtime_error("burnt");
    co_return frames;
  }
  Task<> runTasks() {
    try {
      for (int frames : {0, 1, 2})
        told += std::to_string(co_await ZephTask::RunOnMainThread([=, this] { return simmer(frames); }));
    } catch (const std::runtime_error& failure) {
      told += failure.what();
    }
  }
  std::string told;
};

struct ZephTasks : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Owned<Waiter> waiter = makeOwned<Waiter>();
  std::string told() { return std::exchange(waiter->told, ""); }
};

TEST_F(ZephTasks, WaitUntilGoesStraightOnOrAsksEachFrame) {
  CancelSource cancelled;
  cancelled.cancel();
  bool condition = true;
  waiter->wait(condition, cancelled.token()).forget();
  // The condition is looked at before the token, so one that already holds wins over a cancelled
  // token.
  EXPECT_EQ(told(), "met");
  condition = false;
  waiter->wait(condition, cancelled.token()).forget();
  EXPECT_EQ(told(), "cancelled");

  waiter->wait(condition, {}).forget();
  loop.frame();
  condition = true;
  // The change isn't noticed until the next frame asks again.
  EXPECT_EQ(told(), "");
  loop.frame();
  EXPECT_EQ(told(), "met");
}

TEST_F(ZephTasks, RunOnMainThreadRunsAtOnceThereAndInTheNextUpdateFromElsewhere) {
  waiter->runHere().forget();
  EXPECT_EQ(told(), "5!");

  std::thread::id ranOn;
  CancelSource cancel;
  std::thread([&] {
    ZephTask::RunOnMainThread([&] { ranOn = std::this_thread::get_id(); });
    ZephTask::RunOnMainThread([&] { waiter->told += "never"; }, cancel.token());
    ZephTask::RunOnMainThread([] { throw std::runtime_error("spilt"); });
  }).join();
  // Still the empty id: the work was only posted. The join above makes it safe to read the
  // variable here.
  EXPECT_EQ(ranOn, std::thread::id());
  // Cancelled after posting but before the frame, which is early enough to keep the work from
  // running.
  cancel.cancel();
  std::string logged;
  auto log = console::listen([&](auto, std::string_view text) { logged += text; });
  loop.frame();
  EXPECT_EQ(ranOn, std::this_thread::get_id());
  EXPECT_EQ(told(), "");
  // Nobody awaits the posted work, so its failure goes to the console instead.
  EXPECT_EQ(logged, "while running what another thread posted: spilt");
}

TEST_F(ZephTasks, RunOnMainThreadEndsWithTheTaskThatItsWorkBegins) {
  waiter->runTasks().forget();
  // Work that needs no frame ends at once. The next two wait for the tasks they began, and the
  // last one's failure reaches the caller.
  EXPECT_EQ(told(), "0");
  loop.run(0.1);
  EXPECT_EQ(told(), "1burnt");
  waiter->runTasks().forget();  // and nothing is left behind when all ends meanwhile
}

}  // namespace
