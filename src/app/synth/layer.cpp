/*
 * Renders one layer of a sound by adding samples to a shared buffer. strike works out time, volume
 * and pitch of each repetition and hands them to strikeOnce, which runs an oscillator or noise
 * through the optional filters and scales it by the Envelope. Random numbers are drawn in the
 * order of rendering, so a change in the number of draws alters all the noise and scatter that
 * follow.
 */
#include "app/synth/layer.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/synth/signal.hpp"
#include "kernel/random.hpp"

namespace ladle::synth {

FIELDS(Layer, wave, pitch, slide, volume, at, attack, hold, decay, release, held, lowPass, highPass, resonance, times,
       every, pitchStep, volumeStep, scatter)

namespace {

/// Between -1 and 1.
double around(Random& random) {
  return 2 * random.unit() - 1;
}

/// The sine of a phase in turns from 0 to 1, exact to a hundred thousandth.
double sine(double turns) {
  // Folds the turn into -0.25 to 0.25, where the short series is exact enough: 0.6 becomes -0.1,
  // which has the same sine.
  double x = turns < 0.25 ? turns : turns < 0.75 ? 0.5 - turns : turns - 1;
  x *= 2 * std::numbers::pi;
  double s = x * x;
  return x * (1 + s * (-1 / 6.0 + s * (1 / 120.0 + s * (-1 / 5040.0 + s / 362880.0))));
}

double triangle(double turns) {
  return turns < 0.25 ? 4 * turns : turns < 0.75 ? 2 - 4 * turns : 4 * turns - 4;
}

/// A filter of two poles that may be tuned while it runs.
class Filter {
 public:
  void tune(double hertz, int rate, double resonance) {
    // The tangent grows without bound towards half the sample rate, hence the limit of 0.49.
    g_ = std::tan(std::numbers::pi * std::min(hertz / rate, 0.49));
    // Resonance 0 gives the square root of 2, an edge without a peak; 1 leaves a twentieth of
    // that, so some damping remains.
    k_ = std::numbers::sqrt2 * (1 - 0.95 * std::clamp(resonance, 0.0, 1.0));
    a_ = 1 / (1 + g_ * (g_ + k_));
  }
  // Each call moves the filter on by one sample, so call either low or high, once a sample, and
  // tune it first.
  double low(double x) {
    run(x);
    return low_;
  }
  double high(double x) {
    run(x);
    return x - k_ * band_ - low_;
  }

 private:
  void run(double x) {
    double v = x - second_;
    band_ = a_ * (first_ + g_ * v);
    low_ = second_ + g_ * band_;
    first_ = 2 * band_ - first_;
    second_ = 2 * low_ - second_;
  }
  double g_ = 0, k_ = 0, a_ = 0, first_ = 0, second_ = 0, band_ = 0, low_ = 0;
};

/// How strong a layer is at each of its moments.
class Envelope {
 public:
  Envelope(const Layer& layer, double length)
      : attack_(std::max(layer.attack, 0.0005f)), hold_(layer.hold), decay_(layer.decay) {
    release_ = std::max(layer.release, 0.001f);
    life_ = attack_ + hold_ + (decay_ > 0 ? decay_ : release_);
    // A held layer lasts as long as its note plus the release, unless its decay ends sooner. A
    // note of 0.1 s with a release of 0.01 s lives 0.11 s.
    if (layer.held) life_ = decay_ > 0 ? std::min(life_, length + release_) : length + release_;
  }
  double life() const { return life_; }
  double at(double time) const {
    constexpr double quarter = std::numbers::pi / 2;
    double level = time < attack_ ? std::sin(quarter * time / attack_) : 1;
    double falling = time - attack_ - hold_;
    // The exponent is the natural logarithm of a thousandth, which is 60 dB down after one decay.
    if (decay_ > 0 && falling > 0) level *= std::exp(-6.9078 * falling / decay_);
    double left = life_ - time;
    return left < release_ ? level * std::sin(quarter * std::max(left, 0.0) / release_) : level;
  }

 private:
  double attack_, hold_, decay_, release_, life_;
};

void strikeOnce(const Layer& layer, const Strike& how, double bend, Random& random, int rate,
                std::vector<float>& samples) {
  constexpr int stride = 16;  // envelopes, slides and filters are looked at once in so many samples
  auto hertz = [&](const Pitch& pitch, double part) { return pitch.at(part, how.pitch) * bend; };
  // Tones near half the sample rate would fold back as false ones. A slide stays between its two
  // ends, so checking these is enough.
  if (layer.wave != Wave::Noise && std::max(hertz(layer.pitch, 0), hertz(layer.pitch, 1)) > 0.45 * rate) return;

  Envelope envelope(layer, how.length);
  double slideTime = layer.slide > 0 ? layer.slide : envelope.life();
  double volume = how.volume * toFactor(layer.volume);
  auto first = std::size_t(std::max(how.at, 0.0) * rate), count = std::size_t(envelope.life() * rate) + 1;
  if (samples.size() < first + count) samples.resize(first + count);

  Filter lowPass, highPass;
  double turns = 0, step = 0, level = envelope.at(0), rise = 0;
  for (std::size_t i = 0; i < count; ++i) {
    if (i % stride == 0) {
      double time = double(i) / rate, part = time / slideTime;
      step = hertz(layer.pitch, part) / rate;
      // The level runs in a straight line to the envelope's value at the next look, which avoids
      // steps between blocks.
      rise = (envelope.at(time + double(stride) / rate) - level) / stride;
      if (layer.lowPass.isSet()) lowPass.tune(hertz(layer.lowPass, part), rate, layer.resonance);
      if (layer.highPass.isSet()) highPass.tune(hertz(layer.highPass, part), rate, layer.resonance);
    }
    double value = layer.wave == Wave::Sine       ? sine(turns)
                   : layer.wave == Wave::Triangle ? triangle(turns)
                                                  : around(random);
    if (layer.lowPass.isSet()) value = lowPass.low(value);
    if (layer.highPass.isSet()) value = highPass.high(value);
    samples[first + i] += float(value * level * volume);
    level += rise;
    turns += step;
    // One subtraction is enough, as the check above keeps a tone's step at 0.45 or less.
    if (turns >= 1) turns -= 1;
  }
}

}  // namespace

void strike(const Layer& layer, const Strike& how, Random& random, int rate, std::vector<float>& samples) {
  Strike now = how;
  for (int i = 0; i < layer.times; ++i) {
    double time = i, volume = i * layer.volumeStep, pitch = i * layer.pitchStep;
    if (layer.scatter > 0) {
      // Up to half an interval earlier or later; a start before 0 is later moved to 0.
      time += layer.scatter * around(random) / 2;
      volume += layer.scatter * around(random) * 6;
      pitch += layer.scatter * around(random) * 2;
    }
    now.at = how.at + layer.at + time * layer.every;
    now.volume = how.volume * toFactor(volume);
    strikeOnce(layer, now, std::exp2(pitch / 12), random, rate, samples);
  }
}

}  // namespace ladle::synth
