/*
 * Moves values over time, frame by frame. Tweens::run puts a State on the running list and returns
 * a handle that shares it, so settings made on the handle reach the running tween. Tweens::advance
 * walks the list in two phases, one for ordinary tweens and one for late ones. State::advance
 * turns the frame's time into a seek(), which works out round and progress and calls the step. A
 * Sequence is a State with children, whose time it moves itself; the runner leaves those alone.
 * over() ends a tween just once, and the runner then drops it.
 */
#include "engine/motion/tween.hpp"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/scene/scene.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"

namespace ladle {

struct Tween::State {
  using Callbacks = std::vector<std::function<void()>>;
  struct Child {
    double at;
    std::shared_ptr<State> tween;
    // Its end was reached on the way forward and its onComplete called; cleared when the sequence
    // moves back to before that end.
    bool isThrough = false;
  };

  Ref<const Lifetime> target;
  const Lifetime* owner = nullptr;  // tells targets apart, also when the target is ending
  std::function<void()> begin;
  std::function<void(float)> step;
  std::vector<Child> children;  // of a sequence, in order of their beginning
  Easing easing;
  double duration = 0, delay = 0, scale = 1, time = 0;
  int rounds = 1;
  Repeat repeat = Repeat::Restart;
  long born = 0;
  bool isRealTime = false, isLate = false;
  bool hasBegun = false, isPaused = false, isOver = false, isPart = false;
  int round = 0;
  // Where the children were last moved to; moveChildren compares with it to tell forward from
  // back.
  double childTime = 0;
  Callbacks onStep, onComplete, onKill;
  Completion<> ended;

  // Measured from the start of the delay: a delay of 1 and three rounds of 2 seconds end at 7.
  double end() const {
    return rounds == forever && duration > 0 ? std::numeric_limits<double>::infinity() : delay + duration * rounds;
  }

  void start() {
    // The flag is set before the call, so `begin` runs once even if it leads back here.
    if (!std::exchange(hasBegun, true) && begin) begin();
  }

  void seek(double to) {
    time = to;
    // Only a tween that has not begun waits out its delay. One that has begun and is moved back
    // into it goes to its starting value.
    if (to < delay && !hasBegun) return;
    start();
    double within = std::max(0.0, time - delay);
    // After a delay of 1, with rounds of 2 seconds, time 6 is 5 seconds in: round 2, counted from
    // 0, at progress 0.5. Without duration all rounds are over at once.
    int now = duration > 0 ? int(std::min(within / duration, double(rounds))) : rounds;
    double progress = duration > 0 ? within / duration - now : 1;
    // The very end belongs to the last round at progress 1, not to the start of one more.
    if (now >= rounds) {
      now = rounds - 1;
      progress = 1;
    }
    apply(now, progress);
  }

  void apply(int now, double progress) {
    if (!children.empty()) return applyToChildren(now, progress);
    round = now;
    // Reversed before easing, so the way back mirrors the way there.
    if (repeat == Repeat::BackAndForth && now % 2) progress = 1 - progress;
    // OnAndOn adds the finished rounds after easing: halfway through round 2 a linear tween passes
    // 2.5 to its step.
    if (step) step(easing(float(progress)) + (repeat == Repeat::OnAndOn ? float(now) : 0));
    callAll(onStep);
  }

  void applyToChildren(int now, double progress) {
    // Finishes each round that was left since the last move, so that a long frame skips no child.
    // With Restart and a duration of 2, going from 1.5 to 2.5 moves the children to 2, back to 0,
    // then to 0.5.
    for (; round < now; ++round) {
      bool wasBack = repeat == Repeat::BackAndForth && round % 2;
      moveChildren(wasBack ? 0 : duration);
      if (repeat != Repeat::BackAndForth) moveChildren(0);
    }
    if (repeat == Repeat::BackAndForth && now % 2) progress = 1 - progress;
    moveChildren(double(easing(float(progress))) * duration);
    callAll(onStep);
  }

  void moveChildren(double to) {
    if (to >= childTime) {
      // Looks at isOver before each child, because a callback may have ended the sequence.
      for (std::size_t i = 0; i < children.size() && !isOver; ++i) {
        Child& child = children[i];
        if (child.at > to + 1e-9 || child.isThrough) continue;
        double end = child.tween->end();
        // The small tolerance makes up for rounding in added times. The child is then moved to its
        // exact end.
        child.isThrough = to - child.at >= end - 1e-9;
        child.tween->seek(child.isThrough ? end : to - child.at);
        // Called here rather than through over(): the child must stay usable for further rounds,
        // so its onKill and `ended` are left alone.
        if (child.isThrough) callAll(child.tween->onComplete);
      }
    } else {
      // Backwards, so that where several children set the same value, the earliest has the last
      // word.
      for (std::size_t i = children.size(); i-- > 0 && !isOver;) {
        Child& child = children[i];
        // Passes over children that have not begun and those whose end still lies at or before
        // `to`.
        if (!child.tween->hasBegun || to - child.at >= child.tween->end()) continue;
        child.isThrough = false;
        if (child.tween->step) child.tween->seek(std::max(0.0, to - child.at));
      }
    }
    childTime = to;
  }

  static void callAll(const Callbacks& callbacks) {
    for (std::size_t i = 0; i < callbacks.size(); ++i) callbacks[i]();
  }

  void over(bool isComplete) {
    // Set before the callbacks, so a kill() or complete() from inside one does nothing. onKill
    // follows on completion too, after onComplete.
    if (std::exchange(isOver, true)) return;
    if (isComplete) callAll(onComplete);
    callAll(onKill);
    ended.set();
  }

  void advance(double delta) {
    // Limited to the end so that the last step lands exactly there, however long the frame was.
    seek(std::min(time + delta * scale, end()));
    if (!isOver && time >= end() - 1e-9) over(true);
  }

  void complete() {
    if (isOver) return;
    start();
    // An endless tween has no end to go to, so it finishes the round it is in: in round 3 it gets
    // 4 rounds.
    if (rounds == forever) rounds = round + 1;
    seek(end());
    over(true);
  }
};

// Handle

Tween& Tween::ease(Easing easing) {
  // An empty handle ignores settings, here and in the others below.
  if (state_) state_->easing = std::move(easing);
  return *this;
}
Tween& Tween::delay(double seconds) {
  if (state_) state_->delay = seconds;
  return *this;
}
Tween& Tween::loops(int count, Repeat repeat) {
  if (!state_) return *this;
  // Negative counts mean forever, and 0 is taken as 1.
  state_->rounds = count < 0 ? forever : std::max(count, 1);
  state_->repeat = repeat;
  return *this;
}
Tween& Tween::timeScale(double scale) {
  if (state_) state_->scale = scale;
  return *this;
}
Tween& Tween::realTime() {
  if (state_) state_->isRealTime = true;
  return *this;
}
Tween& Tween::late() {
  if (state_) state_->isLate = true;
  return *this;
}
Tween& Tween::onStep(std::function<void()> callback) {
  if (state_) state_->onStep.push_back(std::move(callback));
  return *this;
}
Tween& Tween::onComplete(std::function<void()> callback) {
  if (state_) state_->onComplete.push_back(std::move(callback));
  return *this;
}
Tween& Tween::onKill(std::function<void()> callback) {
  if (state_) state_->onKill.push_back(std::move(callback));
  return *this;
}
bool Tween::isAlive() const {
  return state_ && !state_->isOver;
}
bool Tween::isPlaying() const {
  return isAlive() && !state_->isPaused;
}
void Tween::pause() {
  if (state_) state_->isPaused = true;
}
void Tween::play() {
  if (state_) state_->isPaused = false;
}
void Tween::kill() {
  // The copy keeps the state alive while its callbacks run, even if one of them lets go of this
  // handle.
  if (auto state = state_) state->over(false);
}
void Tween::complete() {
  if (auto state = state_) state->complete();
}
Completion<> Tween::ended() const {
  // An empty handle gives a completion that is already set, so nobody waits on it in vain.
  if (state_) return state_->ended;
  Completion<> done;
  done.set();
  return done;
}

// Sequence

Sequence::Sequence(const Lifetime& target) : tween_(std::make_shared<Tween::State>()) {
  tween_.state_->target = &target;
  tween_.state_->owner = &target;
  // The default OutQuad would bend the time of all children.
  tween_.state_->easing = Ease::Linear;
}

void Sequence::put(Tween tween, double at) {
  if (!tween.state_) return;
  // From now on the sequence moves its time. The tween's own pause, time scale, lateness and real
  // time no longer count, as only the runner's path reads them.
  tween.state_->isPart = true;
  auto& children = tween_.state_->children;
  // Goes in after those with the same time, so equal starts keep the order in which they were
  // added.
  auto later = std::find_if(children.begin(), children.end(), [at](auto& child) { return child.at > at; });
  children.insert(later, {at, tween.state_});
  last_ = at;
  // Read once, here: a delay or loops set on the tween later do not move what follows. The limit
  // keeps the duration finite with an endless child.
  end_ = std::max(end_, at + std::min(tween.state_->end(), 1e9));
  tween_.state_->duration = end_;
}

Sequence& Sequence::append(Tween tween) {
  put(std::move(tween), end_);
  return *this;
}
Sequence& Sequence::join(Tween tween) {
  put(std::move(tween), last_);
  return *this;
}
Sequence& Sequence::wait(double seconds) {
  // Both move on, so a join() after a wait starts where the wait ends.
  last_ = end_ += seconds;
  tween_.state_->duration = end_;
  return *this;
}
Sequence& Sequence::call(std::function<void()> callback) {
  // A tween without duration or step is through as soon as the sequence reaches it, and
  // moveChildren then calls its onComplete.
  Tween instant(std::make_shared<Tween::State>());
  instant.onComplete(std::move(callback));
  put(std::move(instant), end_);
  return *this;
}

Tween Sequence::play(Scene& scene) {
  tween_.state_->born = Loop::current().clock().frame();
  scene.part<Tweens>().running_.push_back(tween_.state_);
  return tween_;
}

// Tweens

Tweens::Tweens(Scene&) {
  Loop& loop = Loop::current();
  phases_ += loop.on(Phase::Tweens, [this, &loop] { advance(loop, false); });
  phases_ += loop.on(Phase::LateUpdate, [this, &loop] { advance(loop, true); }, 100);
}

Tweens::~Tweens() {
  // Handles can outlive the list; they now find their tweens no longer alive. No callbacks are
  // called.
  for (auto& tween : running_) tween->isOver = true;
}

Tween Tweens::run(const Lifetime& target, double seconds, std::function<void(float)> step,
                  std::function<void()> begin) {
  auto state = std::make_shared<Tween::State>();
  state->target = &target;
  state->owner = &target;
  state->duration = seconds;
  state->step = std::move(step);
  state->begin = std::move(begin);
  state->born = Loop::current().clock().frame();
  running_.push_back(state);
  return Tween(std::move(state));
}

void Tweens::advance(Loop& loop, bool late) {
  const Clock& clock = loop.clock();
  // By index and with a copy of the pointer, since a step may start new tweens and so make the
  // list grow.
  for (std::size_t i = 0; i < running_.size(); ++i) {
    auto tween = running_[i];
    if (tween->isOver || tween->isPart || tween->isPaused || tween->isLate != late) continue;
    if (tween->born == clock.frame()) continue;  // begins to move in the next frame
    if (!tween->target) {
      tween->isOver = true;
      // Cancelled without onKill, as the callbacks may refer to what is gone.
      tween->ended.cancel();
      continue;
    }
    try {
      tween->advance(tween->isRealTime ? clock.unscaledDelta() : clock.delta());
    } catch (...) {
      console::report(std::current_exception(), "moving a tween");
      // Ended, or it could throw again in the next frame. The other tweens go on.
      tween->over(false);
    }
  }
  // Only after the walk, so that the indices hold. Parts leave as well; their sequence keeps them.
  std::erase_if(running_, [](auto& tween) { return tween->isOver || tween->isPart; });
}

std::vector<std::shared_ptr<Tween::State>> Tweens::of(const Lifetime& target) const {
  // A list of its own, so that killAll can call callbacks that change the running one. It may hold
  // tweens that are already over, which over() ignores.
  std::vector<std::shared_ptr<Tween::State>> found;
  for (auto& tween : running_)
    if (tween->owner == &target && !tween->isPart) found.push_back(tween);
  return found;
}
void Tweens::killAll(const Lifetime& target) {
  for (auto& tween : of(target)) tween->over(false);
}

}  // namespace ladle
