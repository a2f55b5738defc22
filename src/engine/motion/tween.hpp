#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/motion/ease.hpp"
#include "kernel/cancel.hpp"
#include "kernel/completion.hpp"
#include "kernel/event.hpp"

namespace ladle {

class Scene;
class Loop;

enum class Repeat { Restart, BackAndForth, OnAndOn };

/// A change that runs by itself: a value, a place, a colour on its way to another. This is a handle; copies mean the
/// same tween, and it may outlive it. Set it up in the same frame as it was made:
///
///   moveTo(panel, {0, 0, 0}, 0.3).ease(Ease::OutBack).onComplete([this] { ... });
///
/// A tween belongs to its target and silently ends with it.
class Tween {
 public:
  static constexpr int forever = 2147483647;

  Tween() = default;

  Tween& ease(Easing easing);
  Tween& delay(double seconds);
  Tween& loops(int count, Repeat repeat = Repeat::Restart);
  Tween& timeScale(double scale);
  Tween& realTime();
  /// Moves after the components' late update instead of in the tweens' own phase.
  Tween& late();
  Tween& onStep(std::function<void()> callback);
  Tween& onComplete(std::function<void()> callback);
  /// Called last, however the tween ended; not when its target has gone.
  Tween& onKill(std::function<void()> callback);

  bool isAlive() const;
  bool isPlaying() const;
  void pause();
  void play();
  /// Stops where it is. Only onKill is called.
  void kill();
  /// Jumps to its end; an endless one to the end of its present round.
  void complete();
  /// Reached when it has completed or been killed; cancelled when its target has gone.
  Completion<> ended() const;

  struct State;

 private:
  friend class Tweens;
  friend class Sequence;
  explicit Tween(std::shared_ptr<State> state) : state_(std::move(state)) {}
  std::shared_ptr<State> state_;
};

/// Tweens one after the other and beside each other, as one tween. What was put into it must not be played alone.
class Sequence {
 public:
  explicit Sequence(const Lifetime& target);
  /// Begins when all before it have ended.
  Sequence& append(Tween tween);
  /// Begins together with the one before it.
  Sequence& join(Tween tween);
  Sequence& wait(double seconds);
  Sequence& call(std::function<void()> callback);
  Tween play(Scene& scene);

 private:
  void put(Tween tween, double at);
  Tween tween_;
  double end_ = 0, last_ = 0;
};

/// The running tweens of a scene: a part of it, `scene.part<Tweens>()`.
class Tweens {
 public:
  explicit Tweens(Scene& scene);
  ~Tweens();

  /// The basis of all others: `begin` is called once, when the start values are to be read; then `step` with the eased
  /// progress, 0 to 1 and beyond.
  Tween run(const Lifetime& target, double seconds, std::function<void(float)> step,
            std::function<void()> begin = nullptr);

  void killAll(const Lifetime& target);
  std::size_t count() const { return running_.size(); }

 private:
  friend class Sequence;
  void advance(Loop& loop, bool late);
  std::vector<std::shared_ptr<Tween::State>> of(const Lifetime& target) const;
  std::vector<std::shared_ptr<Tween::State>> running_;
  Subscriptions phases_;
};

}  // namespace ladle
