#pragma once
#include <string>
#include <vector>

#include "engine/sound/speakers.hpp"
#include "kernel/forward.hpp"

namespace ladle {

/// A sound that a player would have heard begin: its name, and the game's seconds.
struct HeardSound {
  std::string name;
  double second;
};

/// Stands in for the device's speakers, and writes down what begins.
class Ear final : public Speakers {
 public:
  /// Both must outlive it.
  Ear(const Clock& clock, std::vector<HeardSound>& heard) : clock_(clock), heard_(heard) {}

  State state() override { return State::Ready; }
  void start(int voice, std::shared_ptr<const SoundClip> clip, double position, const Voicing& how) override;
  void change(int, const Voicing&) override {}
  void end(int, Ending) override {}
  void setResting(bool) override {}
  void update() override {}
  std::vector<float> render(double) override { return {}; }

 private:
  const Clock& clock_;
  std::vector<HeardSound>& heard_;
};

}  // namespace ladle
