/*
 * Checks a queue that runs asynchronous jobs one after another, with preparations before a
 * sequence and a clean-up after it. The jobs and actions of Screen write brackets into one string,
 * and run() adds a bar after each frame, so an expected string shows both order and timing. Jobs
 * use round brackets and actions square ones. A name followed by a dot means that whoever waited
 * for the job was told of its end, and an exclamation mark that the job was given up.
 */
#include <stdexcept>

#include <gtest/gtest.h>

#include "foundation/tasks/async_task_queue.hpp"
#include "foundation/tasks/task_installer.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"
#include "support/recording_logger.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

/// Uses a queue as a screen would, and writes down what happens.
struct Screen : Lifetime {
  Task<> job(CancelToken token, std::string name, int frames) {
    told += name + "(";
    // A cancelled wait ends the job here, so its closing bracket is never written.
    for (; frames > 0; --frames) co_await nextFrame(token);
    told += ")";
  }
  // Ignores its token and therefore runs on after the queue has been killed.
  Task<> deafJob(CancelToken) {
    told += "deaf(";
    co_await nextFrame();
    co_await nextFrame();
    told += ")";
  }
  Task<> failingJob(CancelToken) {
    told += "fail(";
    co_await nextFrame();
    throw std::runtime_error("burnt");
  }
  Task<> action(std::string name, int frames) {
    told += "[" + name;
    for (; frames > 0; --frames) co_await nextFrame();
    told += "]";
  }
  Task<> tellEnd(std::string name, Completion<> end) {
    // Gives false instead of throwing when the completion is dropped without being set.
    bool isDone = co_await end.quietly();
    told += " " + name + (isDone ? "." : "!") + " ";
  }
  std::string told;
};

struct TaskQueue : testing::Test {
  TaskQueue() { console::setEcho(console::Echo::Off); }
  ~TaskQueue() override { console::setEcho(console::Echo::All); }

  auto job() {
    return [this](CancelToken token, std::string name, int frames) { return screen->job(token, name, frames); };
  }
  void enqueue(const std::string& name, int frames) {
    screen->tellEnd(name, queue->Enqueue(job(), name, frames)).forget();
  }
  void setActions(int frames) {
    queue->AddBeforeEachSequencePrepAction([this, frames] { return screen->action("prep", frames); });
    queue->AddAfterSequenceOverAction([this, frames] { return screen->action("clean", frames); });
  }
  /// What happens in so many frames; each ends with a bar.
  std::string run(int frames = 1) {
    for (; frames > 0; --frames) {
      loop.frame();
      screen->told += "|";
    }
    return std::exchange(screen->told, "");
  }

  Loop loop{std::make_unique<VirtualClock>()};
  RecordingLogger log;
  // Members go in reverse order: the queue first, then the screen and the log that its jobs and
  // errors use.
  Owned<Screen> screen = makeOwned<Screen>();
  Owned<AsyncTaskQueue> queue = makeOwned<AsyncTaskQueue>(log);
};

TEST_F(TaskQueue, RunsOneJobAfterAnother) {
  enqueue("a", 1);
  enqueue("b", 0);
  enqueue("c", 1);
  EXPECT_EQ(run(), "|");  // not started yet
  queue->Start();
  EXPECT_EQ(queue->Count(), 2u);
  EXPECT_EQ(queue->CountWithActiveTask(), 3u);
  // Job a ends in the first frame, where b runs whole and c begins. Those who wait for a and b
  // hear of it one frame later.
  EXPECT_EQ(run(3), "a()b()c(| a.  b. )| c. |");
  EXPECT_FALSE(queue->IsRunning());
  // The queue is idle but still started, so a new job begins without another Start().
  enqueue("d", 0);
  EXPECT_EQ(run(), "d() d. |");
}

TEST_F(TaskQueue, AFailureEndsTheSequenceAndARestartRunsTheRest) {
  setActions(1);
  queue->Start();
  enqueue("a", 0);
  screen->tellEnd("fail", queue->Enqueue([this](CancelToken token) { return screen->failingJob(token); })).forget();
  enqueue("b", 0);
  EXPECT_TRUE(queue->IsRunningPrepAction());
  // The failure skips b and goes straight to the clean-up. The failed job's waiter is still told
  // that it is over.
  EXPECT_EQ(run(5), "[prep]a()fail(| a. [clean| fail. ]|||");
  EXPECT_EQ(log.lines,
            "E: An error has occured while executing a task in AsyncTaskQueue: \nstd.runtime_error: burnt\n");
  EXPECT_EQ(queue->Count(), 1u);
  EXPECT_FALSE(queue->IsRunning());
  queue->Start();
  EXPECT_EQ(run(3), "[prep]b()[clean| b. ]||");
}

TEST_F(TaskQueue, WhatFailsBesideTheJobsLeavesItWorking) {
  bool isBroken = true;
  queue->AddBeforeEachSequencePrepAction([&]() -> Task<> {
    // This lambda is no coroutine, so it throws from the call itself, before there is a task to
    // wait for.
    if (isBroken) throw std::runtime_error("no canvas");
    return screen->action("prep", 0);
  });
  queue->AddAfterSequenceOverAction([&]() -> Task<> {
    if (isBroken) throw std::runtime_error("no broom");
    return screen->action("clean", 0);
  });
  queue->Start();
  enqueue("a", 0);
  // The job wasn't run without its preparation, but it stays queued for the next Start().
  EXPECT_FALSE(queue->IsRunning());
  EXPECT_EQ(std::count(log.lines.begin(), log.lines.end(), 'E'), 2);
  isBroken = false;
  queue->Start();
  EXPECT_EQ(run(), "[prep]a()[clean] a. |");
}

TEST_F(TaskQueue, WaitsForTheLastPreparationOnly) {
  queue->AddBeforeEachSequencePrepAction([this] { return screen->action("slow", 3); });
  queue->AddBeforeEachSequencePrepAction([this] { return screen->action("quick", 1); });
  queue->AddAfterSequenceOverAction([this] { return screen->action("never", 0); });
  queue->AddAfterSequenceOverAction([this] { return screen->action("clean", 0); });
  queue->Start();
  enqueue("a", 0);
  // Both preparations begin together, but the job waits only for the one added last; the slow one
  // closes two frames later. Of the two clean-ups only the last added runs.
  EXPECT_EQ(run(3), "[slow[quick]a()[clean]| a. |]|");
}

TEST_F(TaskQueue, PausesBetweenJobs) {
  setActions(1);
  queue->Start();
  enqueue("a", 2);
  enqueue("b", 0);
  run();
  queue->Pause();
  // A pause lets the running job end and cleans up after it. Job b stays queued, and Continue()
  // opens a new sequence with its own preparation.
  EXPECT_EQ(run(4), "|)[clean| a. ]||");
  EXPECT_FALSE(queue->IsRunning());
  queue->Continue();
  EXPECT_EQ(run(3), "[prep]b()[clean| b. ]||");
}

TEST_F(TaskQueue, JobsThatComeDuringTheCleanUpAreNotForgotten) {
  setActions(1);
  queue->Start();
  enqueue("a", 0);
  run();
  EXPECT_TRUE(queue->IsRunningCleanAction());
  enqueue("b", 0);
  // Job b can't join the sequence that is being cleaned up, so it gets a new one as soon as the
  // clean-up ends.
  EXPECT_EQ(run(4), " a. ][prep|]b()[clean| b. ]||");
}

TEST_F(TaskQueue, KillingEndsAtOnceAndStartsAfresh) {
  queue->Start();
  screen->tellEnd("deaf", queue->Enqueue([this](CancelToken token) { return screen->deafJob(token); })).forget();
  enqueue("dropped", 0);
  queue->Pause();
  queue->Kill();
  EXPECT_FALSE(queue->IsRunning() || queue->IsEnabled() || queue->Count());
  enqueue("new", 3);
  queue->Start();
  // The waiter of the running job gets a dot and that of the queued one an exclamation mark,
  // though the deaf job is still going.
  EXPECT_EQ(run(), "deaf(new( dropped!  deaf. |");
  // The bracket that follows belongs to the deaf job, which only now ends; "new" was stopped by
  // its token.
  queue->Kill();
  EXPECT_EQ(run(), ") new. |");

  setActions(1);
  queue->Start();
  enqueue("a", 5);
  run();
  queue->Kill();
  enqueue("b", 0);
  // The clean-up after Kill() is still running, and Start() does nothing until it is over.
  // StartWhenAble() waits for that and then runs b.
  queue->Start();  // too early
  EXPECT_FALSE(queue->IsEnabled());
  queue->StartWhenAble().forget();
  EXPECT_EQ(run(5), "[clean a. ][prep|]b()[clean| b. ]|||");
}

TEST_F(TaskQueue, WhoeverWaitsLearnsThatTheQueueHasGone) {
  queue->Start();
  enqueue("a", 5);
  enqueue("b", 0);
  queue.reset();
  // Unlike after Kill(), even the waiter of the running job sees it as given up.
  EXPECT_EQ(run(), "a( a!  b! |");
}

TEST_F(TaskQueue, EveryOwnerGetsOne) {
  Container container;
  container.bindInstance<IZephLogger>(log);
  container.install<ZephTaskInstaller>();
  container.start();
  struct Owner {
    INJECTED(Owner, (Owned<AsyncTaskQueue> queue)) : queue(std::move(queue)) {}
    Owned<AsyncTaskQueue> queue;
  };
  // Both owners live until the comparison is done, so the addresses can't match by reuse.
  EXPECT_NE(container.make<Owner>()->queue, container.make<Owner>()->queue);
}

}  // namespace
