#pragma once
#include <string>
#include <vector>

namespace ladle::synth {

/// Sound as numbers between -1 and 1. A mono sound leaves `right` empty.
struct Signal {
  int rate = 48000;
  std::vector<float> left, right;

  double seconds() const { return double(left.size()) / rate; }
  void scale(float factor);
};

double toFactor(double decibels);

/// The largest sample, as a factor.
double peak(const Signal& signal);
/// How loud the loudest fifth of a second seems to an ear, in decibels: energy, weighted as in ITU-R BS.1770.
double loudness(const Signal& signal);

/// The bytes of a WAV file with 16 bits a sample.
std::string wave(const Signal& signal);

}  // namespace ladle::synth
