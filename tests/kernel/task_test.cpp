/*
 * Drives coroutine tasks frame by frame on a loop with a virtual clock. The tasks belong to
 * Lifetime objects and append to the shared string `told`, so its content shows in what order they
 * started, resumed, were cancelled or were destroyed. A test makes an owner, starts tasks with
 * forget(), steps the loop and compares the string. The last test starts, fails, cancels and
 * destroys tasks at random instead, and checks from inside each coroutine frame that its object is
 * still intact.
 */
#include "kernel/task.hpp"

#include <random>
#include <stdexcept>
#include <string>
#include <thread>

#include <gtest/gtest.h>

#include "kernel/background.hpp"
#include "kernel/clock.hpp"
#include "kernel/completion.hpp"
#include "kernel/console.hpp"
#include "kernel/service_failure.hpp"
#include "kernel/waits.hpp"

using namespace ladle;

namespace {

struct Tasks : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  std::string told;
  void frames(int count) {
    while (count--) loop.frame();
  }
};

struct Worker : Lifetime {
  explicit Worker(std::string& told) : told(&told) {}
  // Points into the fixture, which outlives the workers, so a task's destructors can still write
  // while its object is being destroyed.
  std::string* told;
  std::string name = "a name that is long enough to live on the heap";

  Task<> say(std::string text) {
    *told += text;
    co_return;
  }
  Task<int> count(int frames) {
    for (int i = 0; i < frames; ++i) co_await nextFrame();
    co_return frames;
  }
  Task<> fail() {
    co_await nextFrame();
    throw std::runtime_error("dropped the tray");
  }
};

TEST_F(Tasks, RunAtOnceAndResumeInTheOrderOfTheirWaits) {
  struct Order : Worker {
    using Worker::Worker;
    Task<> each(std::string id, int frames) {
      *told += id;
      co_await say("!");  // done already: does not yield
      for (int i = 0; i < frames; ++i) {
        co_await nextFrame();
        *told += id;
      }
    }
    Task<> phases() {
      co_await endOfFrame();
      *told += "[end]";
      co_await endOfFrame();
      *told += "[end]";
    }
    Task<> conditional() {
      co_await nextFrameWhen([] { return true; });
      *told += "[when]";
      co_await seconds(1);
      *told += "[1s]";
    }
  };
  auto worker = makeOwned<Order>(told);
  auto late = loop.on(Phase::LateUpdate, [&] { told += "|"; });
  worker->each("a", 2).forget();
  worker->each("b", 1).forget();
  worker->phases().forget();
  worker->conditional().forget();
  // Both tasks ran up to their first nextFrame() inside the call that started them. The other two
  // begin with a wait and have written nothing.
  EXPECT_EQ(told, "a!b!");
  told.clear();
  loop.frame();
  // Waits end in the order in which they began, a condition that is already true still costs one
  // frame, and endOfFrame() comes after LateUpdate, which writes the bar.
  EXPECT_EQ(told, "ab[when]|[end]");
  told.clear();
  loop.frame();
  EXPECT_EQ(told, "a|[end]");
  told.clear();
  // The wait of one second began in frame 1 and ends 60 frames later, in frame 61. Two frames have
  // run, so 58 more stay silent and the next one writes.
  frames(58);
  EXPECT_EQ(told, std::string(58, '|'));
  loop.frame();
  EXPECT_EQ(told, std::string(58, '|') + "[1s]|");
}

TEST_F(Tasks, FixedStepsKeepTheirPace) {
  struct Stepper : Worker {
    using Worker::Worker;
    int steps = 0;
    Task<> run() {
      for (;;) {
        co_await fixedStep();
        ++steps;
      }
    }
  };
  auto stepper = makeOwned<Stepper>(told);
  stepper->run().forget();
  // 600 frames at 60 a second are 10 seconds, and 500 steps in that time are one every 0.02
  // seconds. The margin of one allows for a step that falls on the edge.
  frames(600);
  EXPECT_NEAR(stepper->steps, 500, 1);
}

TEST_F(Tasks, FailuresReachWhoeverAwaitsOrTheOneSink) {
  // Keeps the expected failures off the console; listeners still receive them, as `logged` shows.
  console::setEcho(console::Echo::Off);
  std::string logged;
  auto log = console::listen([&](auto, std::string_view text) { logged += text; });
  int sunk = 0;
  auto sink = loop.failures().add([&](std::exception_ptr) { ++sunk; });
  struct Catcher : Worker {
    using Worker::Worker;
    Task<> run() {
      try {
        co_await fail();
      } catch (const std::exception& e) {
        *told += e.what();
      }
      try {
        co_await nextFrameWhen([]() -> bool { throw std::runtime_error(", bad condition"); });
      } catch (const std::exception& e) {
        *told += e.what();
      }
      // Starts now but is never awaited, so no catch in this coroutine can receive its exception.
      auto kept = fail();
      co_await seconds(1);
      co_await whenAll(*this, {});
    }  // fails unseen in `kept`
  };
  auto catcher = makeOwned<Catcher>(told);
  catcher->run().forget();
  catcher->fail().forget();
  loop.run(2);
  EXPECT_EQ(told, "dropped the tray, bad condition");
  // One is the forgotten fail(), the other is `kept`. The two exceptions that run() caught reach
  // neither the sink nor the log.
  EXPECT_EQ(sunk, 2);
  EXPECT_EQ(logged, "while running a task: dropped the traywhile running a task: dropped the tray");
  console::setEcho(console::Echo::All);
}

TEST_F(Tasks, AServicesFailureCountsOnlyWhereItWasLetThrough) {
  struct Service : Lifetime {
    Task<> answer() {
      co_await seconds(1);
      throw ServiceFailure(*this, "no line");
    }
  };
  struct Client : Lifetime {
    Task<> ask(Service* service, CancelToken patience) { co_await service->answer().endedBy(patience); }
  };
  int sunk = 0;
  auto sink = loop.failures().add([&](auto) { ++sunk; });
  auto service = makeOwned<Service>();
  auto client = makeOwned<Client>();
  CancelSource patience;
  client->ask(service.get(), patience.token()).forget();
  patience.cancel();
  // Taken after the cancelling, so the test does not depend on whether that itself counts. What
  // matters is that the service's failure, a second later, adds nothing.
  const int cancelled = sunk;
  loop.run(2);
  EXPECT_EQ(sunk, cancelled);
  // An empty token never ends the wait, so this time the ServiceFailure passes through ask() and
  // is counted once.
  client->ask(service.get(), {}).forget();
  loop.run(2);
  EXPECT_EQ(sunk, cancelled + 1);
}

TEST_F(Tasks, CancellingResumesAtOnceAndQuietAnswersOnce) {
  struct Canceller : Worker {
    using Worker::Worker;
    Task<> loud(CancelToken token) {
      // The order of the handlers matters: were OperationCancelled a std::exception, the first one
      // would take it and write "never".
      try {
        co_await seconds(100, token);
      } catch (const std::exception&) {
        *told += "never";
      } catch (const OperationCancelled&) {
        *told += "loud ";
        throw;
      }
    }
    Task<> quiet(CancelToken token) {
      while (true) {
        // The cancellation arrives once, as false. The loop then awaits the same cancelled token
        // again, and if that answered at once too, it would spin here without ever yielding.
        if (!co_await nextFrame(token).quietly()) *told += "quiet ";
      }
    }
    Task<> gaveUp(CancelToken token) {
      // The count is already running and needs five frames; the token ends the wait for it after
      // one.
      auto slow = count(5);
      if (!co_await std::move(slow).endedBy(token).quietly()) *told += "gave up ";
    }
  };
  auto worker = makeOwned<Canceller>(told);
  CancelSource source;
  // Nobody cancels this source directly. It follows `source`, or the end of the worker, whichever
  // comes first.
  CancelSource linked{source.token(), worker->token()};
  worker->loud(source.token()).forget();
  worker->quiet(linked.token()).forget();
  worker->gaveUp(source.token()).forget();
  loop.frame();
  source.cancel();
  // All three answer inside cancel(), without a frame. The task on the linked source comes last,
  // although it was started second.
  EXPECT_EQ(told, "loud gave up quiet ");
  frames(10);
  EXPECT_EQ(told, "loud gave up quiet ");
  told.clear();
  CancelSource timed;
  worker->loud(timed.token()).forget();
  timed.cancelAfter(0.5);
  // Half a second is 30 frames: 29 pass in silence and the next one cancels.
  frames(29);
  EXPECT_EQ(told, "");
  loop.frame();
  EXPECT_EQ(told, "loud ");
}

TEST_F(Tasks, ALinkedTokenIsCancelledWithItsParentThoughItsSourceHasGone) {
  struct Mouse : Worker {
    using Worker::Worker;
    Task<> scurry(CancelToken token) {
      if (!co_await seconds(100, token).quietly()) *told += "stopped";
    }
    Task<> chase(Mouse* runner, CancelToken phase) {
      // The runner's token hangs two sources below `phase`. Both sources are locals of this
      // coroutine and go when it ends, while scurry() waits on; the cancellation still has to get
      // through to it.
      CancelSource between{phase};
      CancelSource local{between.token()};
      runner->scurry(local.token()).forget();
      co_await seconds(1, phase);
    }
  };
  auto runner = makeOwned<Mouse>(told);
  // After 1 frame chase() is still in its wait of one second; after 90 frames, 1.5 seconds, it has
  // ended and taken both sources with it.
  for (int framesBefore : {1, 90}) {  // the cancellation ends the task with the sources, or that was over before
    CancelSource phase;
    runner->chase(runner.get(), phase.token()).forget();
    frames(framesBefore);
    EXPECT_EQ(told, "");
    phase.cancel();
    EXPECT_EQ(std::exchange(told, ""), "stopped") << framesBefore;
  }
  auto chaser = makeOwned<Mouse>(told);
  chaser->chase(runner.get(), chaser->token()).forget();
  chaser.reset();  // its tasks are destroyed before its token is cancelled
  EXPECT_EQ(told, "stopped");
}

TEST_F(Tasks, EndWithTheirObject) {
  struct Guest : Worker {
    using Worker::Worker;
    struct Guard {
      Guest* guest;
      // Reads a member of the guest, so the coroutine frames have to be destroyed before the
      // guest's members are.
      ~Guard() { *guest->told += guest->name.substr(0, 6) + ","; }
    };
    Task<> inner() {
      Guard guard{this};
      co_await seconds(100);
      *told += "never";
    }
    Task<> outer() {
      Guard guard{this};
      try {
        co_await inner();
      } catch (...) {
        *told += "never";
        throw;
      }
    }
    // `self` is the owner of the very object that this task belongs to. After the reset the task
    // runs on to its next co_await and no further.
    Task<> leave(Owned<Guest>* self) {
      co_await nextFrame();
      self->reset();
      EXPECT_TRUE(isEnding());
      *told += "said goodbye ";
      co_await nextFrame();
      *told += "never";
    }
    Task<> linger() {
      co_await nextFrame();
      *told += "never";
    }
  };
  struct Friend : Worker {
    using Worker::Worker;
    Task<> wait(Task<> other) {
      try {
        co_await std::move(other);
      } catch (const OperationCancelled&) {
        *told += "missed ";
      }
    }
    Task<> tied(CancelToken token) {
      if (!co_await seconds(100, token).quietly()) *told += "tied ";
    }
  };
  auto guest = makeOwned<Guest>(told);
  auto other = makeOwned<Friend>(told);
  Ref<Guest> weak = guest.get();
  other->wait(guest->outer()).forget();
  other->tied(guest->token()).forget();
  guest.reset();
  EXPECT_FALSE(weak);
  // Both guards and the task tied to the guest's token answer inside reset(). The friend who
  // awaited a task of the guest learns of its loss only in the next frame.
  EXPECT_EQ(told, "a name,a name,tied ");
  loop.frame();
  EXPECT_EQ(told, "a name,a name,tied missed ");

  told.clear();
  guest = makeOwned<Guest>(told);
  weak = guest.get();
  guest->leave(&guest).forget();
  frames(3);
  EXPECT_EQ(told, "said goodbye ");
  EXPECT_FALSE(weak);

  told.clear();
  auto ending = makeOwned<Guest>(told);
  ending->linger().forget();
  markEnding(*ending);
  // An object marked as ending starts no more tasks, and linger(), whose wait is over in the next
  // frame, is not resumed either.
  EXPECT_THROW(ending->count(1).forget(), OperationCancelled);
  loop.frame();
  EXPECT_EQ(told, "");  // though its wait was over before it went
}

TEST_F(Tasks, CompletionsWakeAllInOrder) {
  struct Sleeper : Worker {
    using Worker::Worker;
    Task<> sleep(Completion<int> bell, std::string id) { *told += id + std::to_string(co_await bell); }
    Task<> all() {
      co_await whenAll(*this, tasks());
      *told += "all";
    }
    std::vector<Task<>> tasks() {
      std::vector<Task<>> result;
      // Each task begins to count as it is made, so they run side by side. With the longest first
      // in the list, ending in the third frame shows that whenAll waits for the slowest and not
      // for the last.
      for (int frames : {3, 1, 2}) result.push_back(frameCount(frames));
      return result;
    }
    Task<> frameCount(int frames) { co_await count(frames); }
  };
  auto sleeper = makeOwned<Sleeper>(told);
  Completion<int> bell;
  sleeper->sleep(bell, "a").forget();
  sleeper->sleep(bell, "b").forget();
  EXPECT_TRUE(bell.set(7));
  EXPECT_FALSE(bell.set(8));
  // Comes after the bell has rung, so it gets the value at once: 7, since the second set() was
  // refused.
  sleeper->sleep(bell, "c").forget();
  EXPECT_EQ(told, "a7b7c7");
  told.clear();
  sleeper->all().forget();
  frames(2);
  EXPECT_EQ(told, "");
  loop.frame();
  EXPECT_EQ(told, "all");
}

TEST_F(Tasks, WorkOnOtherThreadsComesBackInAnUpdate) {
  struct Reader : Worker {
    using Worker::Worker;
    Task<> read() {
      auto main = std::this_thread::get_id();
      // The work may still run when its object has gone, as happens to `gone`, so it captures a
      // copy and not `this`.
      bool elsewhere = co_await inBackground([main] { return std::this_thread::get_id() != main; });
      EXPECT_TRUE(elsewhere && std::this_thread::get_id() == main);
      try {
        co_await inBackground([] { throw std::runtime_error("no such file"); });
      } catch (const std::exception& e) {
        *told += e.what();
      }
    }
  };
  auto reader = makeOwned<Reader>(told);
  auto gone = makeOwned<Reader>(told);
  reader->read().forget();
  gone->read().forget();
  gone.reset();
  // Real threads do the work here, so the number of frames that it takes is not known beforehand.
  while (told.empty()) {
    loop.frame();
    std::this_thread::yield();
  }
  EXPECT_EQ(told, "no such file");
}

TEST_F(Tasks, WorkInStepIsDoneAtOnceAndStillComesBackInAnUpdate) {
  struct Reader : Worker {
    using Worker::Worker;
    Task<> read() {
      co_await inBackground([told = told] { *told += "read "; });
      *told += "shown";
    }
  };
  loop.setBackground(Loop::Background::InStep);
  auto reader = makeOwned<Reader>(told);
  reader->read().forget();
  EXPECT_EQ(told, "read ");
  loop.frame();
  EXPECT_EQ(told, "read shown");
}

// Fifty objects whose tasks start each other's, fail, are cancelled and destroyed at random for thousands of frames;
// the sanitizers watch.
struct Chaos : Lifetime {
  struct World {
    // The fixed seed makes each run draw the same numbers.
    std::mt19937 random{1};
    std::vector<Owned<Chaos>> all{50};
    std::vector<CancelSource> sources{20};
    int started = 0, cancelled = 0;
  };
  explicit Chaos(World& world) : world(world) {}
  World& world;
  std::string text = "text text text text text text text text";

  unsigned draw(unsigned below) { return world.random() % below; }
  Owned<Chaos>& someone() { return world.all[draw(world.all.size())]; }

  struct Guard {
    Chaos* self;
    // Eight words of four letters and seven spaces make 39. Another size would mean that the
    // object went before the coroutine frame that holds this guard.
    ~Guard() { EXPECT_EQ(self->text.size(), 39u); }
  };
  Task<int> work(int depth) {
    Guard guard{this};
    switch (draw(5)) {
      case 0:
        co_await nextFrame();
        break;
      case 1: {
        int rounds = draw(5);
        // The condition refers to a local of this coroutine, so it must not be asked once the
        // frame has gone. With `rounds` at 3 it says no three times and yes the fourth.
        co_await nextFrameWhen([&rounds] { return rounds-- <= 0; }, world.sources[draw(20)].token());
        break;
      }
      case 2:
        co_await endOfFrame(world.sources[draw(20)].token()).quietly();
        break;
      case 3:
        // The limit on depth keeps tasks that await each other from nesting without end.
        if (depth < 6) co_await work(depth + 1);
        break;
      case 4:
        // The slot may be empty, may hold this very object, and may be given another object while
        // the task is under way.
        if (auto& other = someone(); depth < 6 && other) {
          auto task = other->work(depth + 1);
          if (draw(2))
            std::move(task).forget();
          else
            co_await std::move(task).endedBy(token());
        }
    }
    int luck = draw(40);
    if (luck == 0) throw std::runtime_error("bad luck");
    // The slot gets a fresh source before the old one is cancelled, because cancelling resumes
    // tasks at once and these may draw the same slot.
    if (luck == 1) std::exchange(world.sources[draw(20)], CancelSource()).cancel();
    // This may replace the object whose task is running. The guard still reads `text` on return,
    // so the object has to last until the task stops.
    if (luck == 2) someone() = makeOwned<Chaos>(world);
    co_return depth;
  }
  Task<> live() {
    for (;;) {
      try {
        co_await work(0);
      } catch (const std::exception&) {
      } catch (const OperationCancelled&) {
        ++world.cancelled;
      }
      co_await nextFrame();
    }
  }
};

TEST_F(Tasks, SurviveChaos) {
  console::setEcho(console::Echo::Off);
  Chaos::World world;
  for (int i = 0; i < 5000; ++i) {
    auto& someone = world.all[world.random() % 50];
    if (!someone) someone = makeOwned<Chaos>(world);
    someone->live().forget();
    ++world.started;
    loop.frame();
    if (i % 50 == 0) world.all[world.random() % 50].reset();
  }
  // Left to the destructor of World, the sources would go before the objects, as they are declared
  // later.
  world.all.clear();
  // Shows that the run was as wild as intended; without cancellations it would pass and prove
  // little.
  EXPECT_GT(world.cancelled, 1000);
  console::setEcho(console::Echo::All);
}

}  // namespace
