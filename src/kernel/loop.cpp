/*
 * Runs the game's frames: each ticks the clock, fires the phases in order, and between them runs
 * posted callbacks, due waits and the work put off to the frame's end. Other threads reach it only
 * through the posted box, which has its own mutex and outlives the loop. Waits stand in one ring
 * per phase, oldest first, and a look at a ring stops at the first wait too young for it.
 */
#include "kernel/loop.hpp"

#include <atomic>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle {
namespace {

Loop* only = nullptr;
std::atomic<std::thread::id> home;  // nobody's id without a loop

struct Posted {
  std::mutex mutex;
  std::vector<std::function<void()>> callbacks;
  bool isOpen = false;  // while there is a loop
};

Posted& posted() {
  static Posted* box = new Posted;  // never destroyed: other threads may post until the very end
  return *box;
}

// A failing callback is reported here, so those after it still run.
void callSafely(const std::function<void()>& callback, const char* doing) {
  try {
    callback();
  } catch (...) {
    console::report(std::current_exception(), doing);
  }
}

// Owns itself through `self`. Each way out moves that pointer into a local first, so the object
// lives until the method has returned.
struct Later final : Listening, detail::Poll {
  std::shared_ptr<Later> self;  // kept by itself until it has been called or ended
  std::function<void()> callback;
  detail::TimeCome hasTimeCome;

  bool isDue() override { return hasTimeCome(); }
  void go() override {
    auto keep = std::exchange(self, nullptr);
    callSafely(callback, "calling back later");
  }
  void abandoned() override { auto keep = std::exchange(self, nullptr); }
  void end() override {
    unlink();
    auto keep = std::exchange(self, nullptr);
  }
};

}  // namespace

Loop::Loop(std::unique_ptr<Clock> clock) : clock_(std::move(clock)) {
  if (only) throw std::logic_error("there is a loop already");
  only = this;
  home = std::this_thread::get_id();
  std::lock_guard lock(posted().mutex);
  posted().isOpen = true;
}

// Posting is closed first, and what was posted is dropped uncalled, outside the lock. `only` is
// cleared last, so ends and abandoned waits can still reach the loop.
Loop::~Loop() {
  std::vector<std::function<void()>> dropped;
  {
    std::lock_guard lock(posted().mutex);
    posted().isOpen = false;
    dropped.swap(posted().callbacks);
  }
  runFrameEnd();
  for (Link& waits : waits_) {
    while (!waits.isAlone()) {
      auto& poll = static_cast<detail::Poll&>(*waits.next());
      poll.unlink();
      poll.abandoned();
    }
  }
  only = nullptr;
  home = std::thread::id();
}

Loop& Loop::current() {
  if (!only) throw std::logic_error("there is no loop");
  return *only;
}
bool Loop::exists() {
  return only;
}
bool Loop::isHere() {
  return home == std::this_thread::get_id();
}

void Loop::frame() {
  clock_->tick();
  phase(Phase::Input);
  fixedSteps();
  phase(Phase::Update);
  runPosted();
  lookAtWaits(Phase::Update);
  phase(Phase::Animation);
  phase(Phase::Tweens);
  phase(Phase::Paths);
  phase(Phase::LateUpdate);
  phase(Phase::EndOfFrame);
  lookAtWaits(Phase::EndOfFrame);
  runFrameEnd();
  phase(Phase::Draw);
}

void Loop::run(double seconds) {
  // The small allowance absorbs rounding: ten frames of 0.1 s add up to 0.9999999999999999, which
  // must still count as one second.
  double end = clock_->unscaledTime() + seconds - 1e-9;
  while (clock_->unscaledTime() < end) frame();
}

void Loop::phase(Phase phase) {
  phases_[int(phase)]();
}

void Loop::fixedSteps() {
  // What does not fill a step is carried over: at 0.02 s a step, a frame of 0.05 s runs two and
  // leaves 0.01.
  fixedRest_ += clock_->delta();
  while (fixedRest_ >= Clock::fixedDelta) {
    fixedRest_ -= Clock::fixedDelta;
    phase(Phase::FixedStep);
    lookAtWaits(Phase::FixedStep);
  }
}

void Loop::runPosted() {
  // Swapping lets callbacks run without the lock, so they may post themselves; what they post
  // waits for the next frame.
  std::vector<std::function<void()>> now;
  {
    std::lock_guard lock(posted().mutex);
    now.swap(posted().callbacks);
  }
  for (auto& callback : now) callSafely(callback, "running what another thread posted");
}

void Loop::watch(detail::Poll& poll, Phase phase) {
  // An update looks at what began before its frame; the other two at what began before them.
  poll.since_ = phase == Phase::Update ? clock_->frame() : look_;
  poll.standBefore(waits_[int(phase)]);
}

void Loop::lookAtWaits(Phase phase) {
  Link& waits = waits_[int(phase)];
  if (waits.isAlone()) return;
  long now = phase == Phase::Update ? clock_->frame() : ++look_;
  Link cursor;  // keeps the place while waits come and go around it
  cursor.standBefore(*waits.next());
  while (cursor.next() != &waits) {
    auto& poll = static_cast<detail::Poll&>(*cursor.next());
    // A wait begun during this same frame or look carries the same number and is left for the next
    // one. watch() appends, so the numbers never fall along the ring.
    if (poll.since_ >= now) break;  // the rest is younger still
    // The cursor moves past the wait before the wait is asked or run, since go() may destroy it or
    // put it back into the ring.
    cursor.standBefore(*poll.next());
    if (!poll.isDue()) continue;
    poll.unlink();
    poll.go();
  }
}

void Loop::atFrameEnd(std::function<void()> callback) {
  frameEnd_.push_back(std::move(callback));
}

void Loop::runFrameEnd() {
  // Callbacks may put off more ends while they run, so batches are taken until none is left.
  while (!frameEnd_.empty()) {
    auto now = std::exchange(frameEnd_, {});
    for (auto& callback : now) callSafely(callback, "ending the frame");
  }
}

Subscription Loop::on(Phase phase, std::function<void()> callback, int order) {
  return phases_[int(phase)].add(std::move(callback), order);
}

Subscription Loop::after(double seconds, std::function<void()> callback, TimeKind kind) {
  auto later = std::make_shared<Later>();
  later->callback = std::move(callback);
  later->hasTimeCome = detail::inSeconds(seconds, kind);
  // This cycle keeps the wait alive without the caller's help until go(), abandoned() or end()
  // breaks it.
  later->self = later;
  watch(*later);
  return Subscription(later);
}

// The listener does nothing; its capture is what holds the thing.
Subscription Loop::keep(std::shared_ptr<void> thing) {
  return kept_.add([thing = std::move(thing)] {});
}

void Loop::post(std::function<void()> callback) {
  std::lock_guard lock(posted().mutex);
  if (posted().isOpen) posted().callbacks.push_back(std::move(callback));
}

}  // namespace ladle
