/*
 * Tests AssetProgressTracker, which asks a set of functions about an operation as frames pass and
 * tells callbacks and awaiters when it ends. The tests steer it by changing isDone and progress
 * and then running frames. They also cover late results, disposal, exceptions, and how long a
 * tracker lives once nobody holds it.
 */
#include "foundation/assets/asset_progress_tracker.hpp"

#include <gmock/gmock.h>

#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

struct Tracker : testing::Test {
  Tracker() { console::setEcho(console::Echo::Off); }
  ~Tracker() override { console::setEcho(console::Echo::All); }

  // The first two lambdas read the members when called, so a test can steer a tracker that already
  // exists. The last two make the operation fail, and the 2 arrives as
  // BundleErrorCode::NetworkError.
  AssetProgressTracker<>::Sampling sampling{[this] { return isDone; }, [this] { return progress; },
                                            [] { return false; }, [] { return 2; }};
  Loop loop{std::make_unique<VirtualClock>()};
  bool isDone = false;
  float progress = 0;
  std::vector<std::string> lines;
  // Declared after lines, so it is destroyed first and the listener does not outlive the vector it
  // fills.
  Subscription heard = console::listen([this](auto, std::string_view line) { lines.emplace_back(line); });
};

TEST_F(Tracker, NoticesCompletionInTheNextFrame) {
  auto tracker = AssetProgressTracker<>::Complete();
  bool seen = true;
  // seen starts as true, so finding it false proves that the callback ran, and ran before the
  // tracker counted as complete. The throwing callback next to it must not keep the tracker from
  // completing.
  tracker->AddOnCompleteCallback([&] { seen = tracker->IsComplete(); });
  tracker->AddOnCompleteCallback([] { throw std::runtime_error("is logged"); });
  auto waiting = tracker->GetAwaiter();
  EXPECT_FALSE(tracker->IsComplete());
  loop.frame();
  EXPECT_FALSE(seen) << "callbacks come first";
  EXPECT_TRUE(tracker->IsComplete() && tracker->Success() && waiting.isDone());
  EXPECT_EQ(tracker->Progress(), 1);
  EXPECT_EQ(tracker->ErrorCode(), BundleErrorCode::Success);
}

TEST_F(Tracker, FollowsAFailingOperation) {
  SharedTracker<> tracker = makeOwned<AssetProgressTracker<>>(sampling);
  progress = 0.4f;
  loop.frame();
  EXPECT_EQ(tracker->Progress(), 0.4f);
  isDone = true;
  loop.frame();
  EXPECT_TRUE(tracker->IsComplete());
  EXPECT_FALSE(tracker->Success());
  EXPECT_EQ(tracker->ErrorCode(), BundleErrorCode::NetworkError);
}

TEST_F(Tracker, WaitsForAResultThatComesLate) {
  // Two frames late, the third question finds 7. Nine frames late, the tracker has to give up
  // within the eight frames: it still releases its waiter, but with a null result.
  for (int framesLate : {2, 9}) {
    int asked = 0;
    auto find = [&] { return asked++ < framesLate ? nullptr : std::make_shared<int>(7); };
    isDone = true;
    SharedTracker<std::shared_ptr<int>> tracker = makeOwned<AssetProgressTracker<std::shared_ptr<int>>>(sampling, find);
    auto waiting = tracker->GetAwaiter();
    for (int i = 0; i < 8; ++i) loop.frame();
    EXPECT_TRUE(waiting.isDone());
    EXPECT_EQ(tracker->Result() != nullptr, framesLate == 2);
  }
}

TEST_F(Tracker, DisposalEndsThoseWhoWait) {
  SharedTracker<int> tracker = makeOwned<AssetProgressTracker<int>>(sampling, [] { return 7; });
  auto waiting = tracker->GetAwaiter();
  // Disposal releases the waiter without completing the tracker, and the operation finishing
  // afterwards does not change that.
  tracker->Dispose();
  isDone = true;
  loop.frame();
  EXPECT_TRUE(waiting.isDone());
  EXPECT_FALSE(tracker->IsComplete());
  EXPECT_EQ(tracker->ErrorCode(), BundleErrorCode::Cancelled);
}

TEST_F(Tracker, SurvivesThrowingQuestions) {
  sampling.progress = []() -> float { throw std::runtime_error("no idea"); };
  SharedTracker<> tracker = makeOwned<AssetProgressTracker<>>(sampling);
  loop.frame();
  loop.frame();
  // One line for each of the two frames: the exception is caught every time, and the tracker goes
  // on asking.
  EXPECT_EQ(std::ranges::count(lines, "AssetProgressTracker: GetProgress <b>failed</b>. "), 2);
  isDone = true;
  loop.frame();
  EXPECT_TRUE(tracker->IsComplete());
}

TEST_F(Tracker, OneThatNobodyHoldsStillTellsAndThenGoes) {
  std::string told;
  CancelSource gone;
  auto make = [&] { return SharedTracker<int>(makeOwned<AssetProgressTracker<int>>(sampling, [] { return 7; })); };
  std::weak_ptr<AssetProgressTracker<int>> weak;
  {
    auto tracker = make();
    weak = tracker;
    tracker->AddOnCompleteCallback([&] { told += "never"; }, gone.token());
    tracker->AddOnCompleteCallback([&](const int& result) {
      // Nine callbacks are added while the callbacks are being called. They run after the current
      // one, not inside the adding call, which is why "7" comes before the nine plus signs.
      for (int i = 0; i < 9; ++i) weak.lock()->AddOnCompleteCallback([&](const int&) { told += "+"; });
      told += std::to_string(result);
    });
  }
  // The temporary tracker is gone from the test's hands at once, so the pending awaiter has to
  // keep it going until the operation is done.
  auto waiting = make()->GetAwaiter();
  gone.cancel();
  loop.frame();
  EXPECT_FALSE(waiting.isDone());
  isDone = true;
  loop.run(0.1);
  EXPECT_EQ(told, "7+++++++++");
  EXPECT_TRUE(waiting.isDone());
  EXPECT_TRUE(weak.expired());
}

TEST_F(Tracker, OneThatNobodyHoldsEndsWithWhatItAsks) {
  CancelSource backEnd;
  sampling.source = backEnd.token();
  SharedTracker<> tracker = makeOwned<AssetProgressTracker<>>(sampling);
  tracker->AddOnCompleteCallback([] { ADD_FAILURE(); });
  tracker->GetAwaiter().forget();
  // Drops the test's last reference; the callback and the forgotten awaiter still keep the tracker
  // alive. Cancelling the source must free it at once, without a frame and without calling the
  // callback.
  std::weak_ptr weak = std::exchange(tracker, nullptr);
  backEnd.cancel();
  EXPECT_TRUE(weak.expired());
}

}  // namespace
