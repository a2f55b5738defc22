/*
 * Fills the state from one seed and steps it once for each draw, so equal seeds and equal calls
 * give equal numbers.
 */
#include "kernel/random.hpp"

#include <bit>

namespace ladle {

// Spreads the seed over the state, then draws with a xoshiro256+ generator.
void Random::setSeed(std::uint64_t seed) {
  for (auto& part : state_) {
    seed += 0x9e3779b97f4a7c15u;
    std::uint64_t mixed = (seed ^ (seed >> 30)) * 0xbf58476d1ce4e5b9u;
    mixed = (mixed ^ (mixed >> 27)) * 0x94d049bb133111ebu;
    part = mixed ^ (mixed >> 31);
  }
}

std::uint64_t Random::next() {
  std::uint64_t result = state_[0] + state_[3], t = state_[1] << 17;
  state_[2] ^= state_[0];
  state_[3] ^= state_[1];
  state_[1] ^= state_[2];
  state_[0] ^= state_[3];
  state_[2] ^= t;
  state_[3] = std::rotl(state_[3], 45);
  return result;
}

double Random::unit() {
  // The upper 53 bits fill a double's precision exactly, so the result never rounds up to 1.
  return double(next() >> 11) * 0x1.0p-53;
}

int Random::between(int low, int high) {
  if (high <= low) return low;
  // From 1 to 6, a unit of 0.5 gives 1 + 3 = 4. The span is a double because high - low may
  // overflow an int.
  return int(low + std::int64_t(unit() * (double(high) - low + 1)));
}

}  // namespace ladle
