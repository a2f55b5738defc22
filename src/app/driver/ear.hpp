#pragma once
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>
#include <vector>

#include "app/driver/latest.hpp"
#include "engine/sound/speakers.hpp"
#include "kernel/forward.hpp"

namespace ladle {

/// A sound that a player would have heard begin: its name, and the game's seconds.
struct HeardSound {
  std::string name;
  double second;
};

/// A WAV file of 16 bits a sample, left and right in turn. It is whole once this has gone.
class Recording {
 public:
  explicit Recording(const std::filesystem::path& file);
  ~Recording();
  void add(const std::vector<float>& samples);
  /// So far.
  double seconds() const;

 private:
  void writeHead();

  std::ofstream file_;
  std::uint32_t samples_ = 0;
};

/// Stands in for the device's speakers, and writes down what begins.
class Ear final : public Speakers {
 public:
  /// All must outlive it; there may be no recording.
  Ear(const Clock& clock, Latest<HeardSound>& heard, Recording* recording);

  State state() override { return State::Ready; }
  void start(int voice, std::shared_ptr<const SoundClip> clip, double position, const Voicing& how) override;
  void change(int voice, const Voicing& how) override;
  void end(int voice, Ending ending) override;
  void setResting(bool) override {}
  void update() override;
  std::vector<float> render(double) override { return {}; }

 private:
  const Clock& clock_;
  Latest<HeardSound>& heard_;
  Recording* recording_;
  std::unique_ptr<Speakers> memory_;  // what is recorded
  double start_ = 0;                  // of the clock, where the recording would have begun
};

}  // namespace ladle
