/*
 * Measures sounds, changes their volume and packs them into bytes. For loudness, both channels
 * pass through two filters in a row, their squared results add up sample by sample, and a sliding
 * window finds the strongest stretch; the peak is taken from the unfiltered samples. Where the
 * right channel is not empty it must be as long as the left, since one is indexed by the size of
 * the other.
 */
#include "app/synth/signal.hpp"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace ladle::synth {
namespace {

struct Biquad {
  double b0, b1, b2, a1, a2;
  double x1 = 0, x2 = 0, y1 = 0, y2 = 0;

  // Each call depends on the two inputs and outputs before it, so a filter serves one channel
  // only, from its first sample on and in order.
  double operator()(double x) {
    double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    // The older value moves on before the newer one is overwritten.
    x2 = x1, x1 = x, y2 = y1, y1 = y;
    return y;
  }
};

// A head's shadow lifts what lies above 1.5 kHz by 4 dB.
Biquad headFilter(int rate) {
  double k = std::tan(std::numbers::pi * 1681.974450955533 / rate), q = 0.7071752369554196;
  double high = std::pow(10, 3.999843853973347 / 20), band = std::pow(high, 0.4996667741545416);
  double a0 = 1 + k / q + k * k;
  return {(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0,
          2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

// Ears hardly hear what lies below 40 Hz.
Biquad bassFilter(int rate) {
  double k = std::tan(std::numbers::pi * 38.13547087602444 / rate), q = 0.5003270373238773;
  double a0 = 1 + k / q + k * k;
  return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

// Adds to what is there, so that a second channel joins the first. The energy needs at least as
// many places as there are samples.
void addEnergy(const std::vector<float>& samples, int rate, std::vector<double>& energy) {
  Biquad head = headFilter(rate), bass = bassFilter(rate);
  for (std::size_t i = 0; i < samples.size(); ++i) {
    double heard = bass(head(samples[i]));
    energy[i] += heard * heard;
  }
}

// Lowest byte first, as WAV wants it, whatever the machine's own order.
void put(std::string& bytes, std::uint32_t value, int count) {
  for (int i = 0; i < count; ++i) bytes += char(value >> (8 * i));
}

void putSample(std::string& bytes, float sample) {
  // Without the clamp a sample of 1.5 would wrap round to a negative number. So it becomes 32767,
  // and -1 becomes -32767.
  put(bytes, std::uint32_t(std::lround(std::clamp(sample, -1.f, 1.f) * 32767)), 2);
}

}  // namespace

void Signal::scale(float factor) {
  for (float& sample : left) sample *= factor;
  for (float& sample : right) sample *= factor;
}

double toFactor(double decibels) {
  return std::pow(10, decibels / 20);
}

double peak(const Signal& signal) {
  float highest = 0;
  for (auto* channel : {&signal.left, &signal.right})
    for (float sample : *channel) highest = std::max(highest, std::abs(sample));
  return highest;
}

double loudness(const Signal& signal) {
  std::vector<double> energy(signal.left.size());
  addEnergy(signal.left, signal.rate, energy);
  // Both speakers play a mono sound.
  addEnergy(signal.right.empty() ? signal.left : signal.right, signal.rate, energy);
  std::size_t window = signal.rate / 5;
  double sum = 0, most = 0;
  for (std::size_t i = 0; i < energy.size(); ++i) {
    sum += energy[i];
    // Keeps the sum to one window, 9600 samples at a rate of 48000, without adding them all up
    // again.
    if (i >= window) sum -= energy[i - window];
    most = std::max(most, sum);
  }
  // The lower bound keeps silence from the logarithm of zero: it measures about -200.7. A sound
  // shorter than the window is still divided by the whole window, and so counts as quieter.
  return -0.691 + 10 * std::log10(std::max(most / double(window), 1e-20));
}

std::string wave(const Signal& signal) {
  bool isStereo = !signal.right.empty();
  std::uint32_t frame = isStereo ? 4 : 2, size = std::uint32_t(signal.left.size()) * frame;
  std::string bytes;
  bytes.reserve(size + 44);
  bytes += "RIFF";
  // The header has 44 bytes, and this number counts what follows the first 8.
  put(bytes, size + 36, 4);
  bytes += "WAVEfmt ";
  put(bytes, 16, 4);
  put(bytes, 1, 2);  // plain samples
  put(bytes, isStereo ? 2 : 1, 2);
  put(bytes, signal.rate, 4);
  put(bytes, signal.rate * frame, 4);
  put(bytes, frame, 2);
  put(bytes, 16, 2);
  bytes += "data";
  put(bytes, size, 4);
  for (std::size_t i = 0; i < signal.left.size(); ++i) {
    putSample(bytes, signal.left[i]);
    if (isStereo) putSample(bytes, signal.right[i]);
  }
  return bytes;
}

}  // namespace ladle::synth
