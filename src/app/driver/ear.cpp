/*
 * Takes the place of the speakers: it notes each sound that begins and, given a Recording, has the
 * voices mixed in memory and appended to a WAV file. Each update renders what the clock is ahead
 * of the recording, which keeps the two in step.
 */
#include "app/driver/ear.hpp"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/sound/clip.hpp"
#include "kernel/clock.hpp"

namespace ladle {
namespace {
constexpr std::uint32_t channels = 2, bytesASample = 2;
}

// The file

Recording::Recording(const std::filesystem::path& file) : file_(file, std::ios::binary) {
  // Holds the place of the 44 bytes with a size of zero; the destructor writes them again once the
  // size is known.
  writeHead();
  if (!file_) throw std::runtime_error(file.string() + " cannot be written");
}

Recording::~Recording() {
  file_.seekp(0);
  writeHead();
}

void Recording::writeHead() {
  auto put = [this](std::uint32_t value, int bytes) {
    // Lowest byte first, as WAV wants it: 258 in two bytes becomes 2, 1.
    for (int i = 0; i < bytes; ++i) file_.put(char(value >> (8 * i)));
  };
  const std::uint32_t size = samples_ * bytesASample, rate = Speakers::memoryRate;
  file_ << "RIFF";
  // The size of all that follows this field: the head's 44 bytes less the first 8, and the
  // samples.
  put(size + 36, 4);
  file_ << "WAVEfmt ";
  put(16, 4);
  put(1, 2);  // plain samples
  put(channels, 2);
  put(rate, 4);
  put(rate * channels * bytesASample, 4);
  put(channels * bytesASample, 2);
  put(8 * bytesASample, 2);
  file_ << "data";
  put(size, 4);
}

void Recording::add(const std::vector<float>& samples) {
  for (float sample : samples) {
    // Clamped first, since a louder sample would wrap around; -0.5 becomes -16384.
    const auto value = std::uint16_t(std::lround(std::clamp(sample, -1.f, 1.f) * 32767));
    file_.put(char(value)).put(char(value >> 8));
  }
  samples_ += std::uint32_t(samples.size());
}

double Recording::seconds() const {
  return double(samples_ / channels) / Speakers::memoryRate;
}

// The speakers

Ear::Ear(const Clock& clock, Latest<HeardSound>& heard, Recording* recording)
    : clock_(clock), heard_(heard), recording_(recording) {
  if (!recording_) return;
  memory_ = toMemory();
  // A recording may already hold an earlier game. With 10 seconds in it and the clock at 2, start_
  // is -8, so nothing is due yet.
  start_ = clock_.unscaledTime() - recording_->seconds();
}

void Ear::start(int voice, std::shared_ptr<const SoundClip> clip, double position, const Voicing& how) {
  // Must come before the clip is moved away below.
  heard_.add({std::filesystem::path(clip->file()).stem(), clock_.time()});
  if (memory_) memory_->start(voice, std::move(clip), position, how);
}

void Ear::change(int voice, const Voicing& how) {
  if (memory_) memory_->change(voice, how);
}

void Ear::end(int voice, Ending ending) {
  if (memory_) memory_->end(voice, ending);
}

void Ear::update() {
  if (!memory_) return;
  memory_->update();
  constexpr double longest = 1;  // a leap of the clock is no silence
  const double passed = clock_.unscaledTime() - start_ - recording_->seconds();
  // After a leap of 5 seconds, start_ moves on by 4 and 1 second is rendered, so the rest is never
  // made up for.
  start_ += std::max(passed - longest, 0.0);
  recording_->add(memory_->render(std::min(passed, longest)));
}

}  // namespace ladle
