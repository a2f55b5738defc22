#pragma once
#include <vector>

#include "app/synth/pitch.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::synth {

enum class Wave { Sine, Triangle, Noise };
ENUM(Wave, Sine, Triangle, Noise)

/// One part of what is heard when something is struck, plucked or rubbed. Times are seconds, volumes decibels.
struct Layer {
  Wave wave = Wave::Sine;
  Pitch pitch = Pitch::parse("x1");
  /// How long a slide takes; 0: as long as the layer lives.
  float slide = 0;
  float volume = 0;

  /// The layer swells, stands, and dies away by 60 dB. Without a decay it is faded out over its release.
  float at = 0;
  float attack = 0.002f;
  float hold = 0;
  float decay = 0;
  float release = 0.01f;
  /// Stops when its note does, with a release.
  bool held = false;

  /// Only what lies below, and above, is let through. Resonance from 0 to 1 makes these edges sing.
  Pitch lowPass, highPass;
  float resonance = 0;

  /// Heard so many times; each in semitones and decibels above the one before. A scatter of 1 spreads them evenly
  /// over time, in volume by 6 dB and in pitch by 2 semitones.
  int times = 1;
  float every = 0.1f;
  float pitchStep = 0;
  float volumeStep = 0;
  float scatter = 0;

  DESCRIBED(Layer);
};

/// How a thing is struck.
struct Strike {
  double at = 0;        // seconds
  double pitch = 440;   // hertz
  double volume = 1;    // a factor
  double length = 0.1;  // seconds
};

/// Adds the layer to the samples, which grow as needed.
void strike(const Layer& layer, const Strike& how, Random& random, int rate, std::vector<float>& samples);

}  // namespace ladle::synth
