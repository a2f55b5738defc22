#pragma once
#include <algorithm>
#include <vector>

#include "kernel/clock.hpp"
#include "kernel/event.hpp"
#include "kernel/loop.hpp"

namespace ladle {

class Scene;

/// The active components of a class that have their own phase in the frame, in the order they became active: a part of
/// the scene. Each one's advance(seconds) is called, in game time.
template <class T, Phase phase>
class PhaseList {
 public:
  explicit PhaseList(Scene&) {
    turn_ = Loop::current().on(phase, [this] { run(); });
  }
  void add(T& component) {
    if (std::find(all_.begin(), all_.end(), &component) == all_.end()) all_.push_back(&component);
  }
  /// Also while the list is run.
  void remove(T& component) { std::replace(all_.begin(), all_.end(), &component, static_cast<T*>(nullptr)); }

 private:
  void run() {
    double delta = Loop::current().clock().delta();
    std::size_t count = all_.size();  // who comes meanwhile waits for the next frame
    for (std::size_t i = 0; i < count; ++i)
      if (all_[i] && !all_[i]->isEnding()) all_[i]->advance(delta);  // the destroyed stay until the frame ends
    std::erase(all_, nullptr);
  }
  std::vector<T*> all_;
  Subscription turn_;
};

}  // namespace ladle
