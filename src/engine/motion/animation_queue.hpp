#pragma once
#include <deque>
#include <memory>
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle {

/// Plays the states of the Animator beside it by name, one after the other. Their controller needs no transitions; its
/// first state is the pose at rest. While this is disabled or has nothing to play, the parts stay as they stand.
class AnimationQueue final : public Component {
 public:
  struct Entry {
    std::string name;
    bool loops = false;  // until this is cleared, or another entry waits
  };

  /// Whether there is anything that it could play.
  bool hasData() const;
  /// Begins at once, or when those before it have ended.
  std::shared_ptr<Entry> add(std::string name, bool loops);
  void clear();
  /// Clears, and goes back to the pose at rest.
  void rest();
  /// None when nothing plays.
  const Entry* current() const { return entries_.empty() ? nullptr : entries_.front().get(); }
  /// After each pass of an entry, before it is decided what comes next.
  Event<>& completed() { return completed_; }

 private:
  DESCRIBED(AnimationQueue);
  void enabled() override { begin(); }
  void disabled() override { run(false); }
  void lateUpdate() override;
  Animator* animator() const;
  void begin();
  void run(bool isRunning);

  std::deque<std::shared_ptr<Entry>> entries_;
  Event<> completed_;
};

}  // namespace ladle
