#pragma once
#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "kernel/cancel.hpp"
#include "kernel/event.hpp"
#include "kernel/link.hpp"

namespace ladle {

class Clock;
class Loop;

/// One frame, in this order. Rules of the game count frames, so the order is a promise:
///   Input       touches are read and told
///   FixedStep   as many steps of 1/50 s as fit, then the waits for a fixed step after each
///   Update      components, then what other threads posted, then due waits in the order they were made
///   Animation   animators advance and fire their clip events
///   Tweens, Paths
///   LateUpdate  what looks at the finished positions
///   EndOfFrame  waits for it, then everything marked for destruction goes
///   Draw
enum class Phase { Input, FixedStep, Update, Animation, Tweens, Paths, LateUpdate, EndOfFrame, Draw };

namespace detail {

/// Something that the loop looks at once in a phase until it is due. It stands in the loop's list by itself.
class Poll : public Link {
 public:
  virtual bool isDue() = 0;
  /// Called when due, after it has left the list.
  virtual void go() = 0;
  /// The loop has ended before.
  virtual void abandoned() {}

 protected:
  ~Poll() = default;

 private:
  friend class ladle::Loop;
  long since_ = 0;
};

}  // namespace detail

/// The game's one loop. It lives on the main thread; there is one at a time.
class Loop {
 public:
  explicit Loop(std::unique_ptr<Clock> clock);
  ~Loop();
  Loop(const Loop&) = delete;
  Loop& operator=(const Loop&) = delete;

  static Loop& current();
  static bool exists();
  /// Whether there is a loop and the caller is on its thread. Any thread may ask.
  static bool isHere();

  Clock& clock() { return *clock_; }
  void frame();
  /// Whole frames until so much unscaled time has passed.
  void run(double seconds);

  /// Calls back in every frame's phase; lower order numbers first.
  Subscription on(Phase phase, std::function<void()> callback, int order = 0);
  /// Calls back once, in the first update after so many seconds.
  Subscription after(double seconds, std::function<void()> callback, TimeKind kind = TimeKind::Game);
  /// Calls back in the next update. Any thread may call this; without a loop the callback is dropped.
  static void post(std::function<void()> callback);

  /// Holds on to something that nobody else may hold, until the answer ends or the loop does.
  Subscription keep(std::shared_ptr<void> thing);

  /// Where work for the background is done. In step, that is here and at once, so that a run depends on nothing but its
  /// seed. Results come in the next update either way.
  enum class Background { Threads, InStep };
  Background background() const { return background_; }
  void setBackground(Background background) { background_ = background; }

  /// Failures of tasks that nobody awaits end here. They are logged in any case.
  Event<std::exception_ptr>& failures() { return failures_; }

  /// For the ground itself: waits of a phase (Update, FixedStep or EndOfFrame), and ends put off until the frame's end.
  void watch(detail::Poll& poll, Phase phase = Phase::Update);
  void atFrameEnd(std::function<void()> callback);

 private:
  void phase(Phase phase);
  void fixedSteps();
  void runPosted();
  void lookAtWaits(Phase phase);
  void runFrameEnd();

  std::unique_ptr<Clock> clock_;
  Event<> phases_[int(Phase::Draw) + 1];
  Link waits_[int(Phase::Draw) + 1];
  Event<std::exception_ptr> failures_;
  std::vector<std::function<void()>> frameEnd_;
  Background background_ = Background::Threads;
  double fixedRest_ = 0;
  long look_ = 0;  // counts looks at waits, so that a wait begun in one is left to the next
  Event<> kept_;   // never called: its listeners hold things
};

}  // namespace ladle
