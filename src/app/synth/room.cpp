#include "app/synth/room.hpp"

#include <algorithm>
#include <array>
#include <cmath>

namespace ladle::synth {
namespace {

constexpr int walls = 8;

/// A wall hears all the others, and gives back a duller sound after a while.
struct Wall {
  std::vector<float> way;
  std::size_t place = 0;
  float keeps = 0, dull = 0;

  float heard() {
    dull += 0.6f * (way[place] - dull);
    return dull * keeps;
  }
  void hear(float sample) {
    way[place] = sample;
    place = (place + 1) % way.size();
  }
};

/// Shares what comes in among all, keeping its energy.
void mix(std::array<float, walls>& values) {
  for (int half = 1; half < walls; half *= 2) {
    for (int i = 0; i < walls; ++i) {
      if (i & half) continue;
      float a = values[i], b = values[i + half];
      values[i] = a + b, values[i + half] = a - b;
    }
  }
  for (float& value : values) value *= 0.35355339f;
}

}  // namespace

void addRoom(Signal& signal, double volume, double seconds) {
  // Milliseconds without a common divisor, so that echoes never pile up into a tone.
  constexpr std::array<double, walls> ways = {11.3, 14.9, 18.1, 22.7, 26.9, 31.3, 37.1, 41.9};
  std::array<Wall, walls> room;
  for (int i = 0; i < walls; ++i) {
    room[i].way.resize(std::size_t(ways[i] / 1000 * signal.rate));
    room[i].keeps = float(std::pow(10, -3 * ways[i] / 1000 / seconds));
  }
  bool isStereo = !signal.right.empty();
  std::size_t count = signal.left.size() + std::size_t(seconds * signal.rate);
  signal.left.resize(count);
  if (isStereo) signal.right.resize(count);

  auto gain = float(volume);
  for (std::size_t i = 0; i < count; ++i) {
    std::array<float, walls> heard;
    for (int w = 0; w < walls; ++w) heard[w] = room[w].heard();
    float left = heard[0] + heard[2] + heard[4] + heard[6], right = heard[1] + heard[3] + heard[5] + heard[7];
    mix(heard);
    float inLeft = signal.left[i], inRight = isStereo ? signal.right[i] : inLeft;
    for (int w = 0; w < walls; ++w) room[w].hear(heard[w] + (w % 2 ? inRight : inLeft));
    signal.left[i] += gain * (isStereo ? left : (left + right) / 2);
    if (isStereo) signal.right[i] += gain * right;
  }
}

}  // namespace ladle::synth
