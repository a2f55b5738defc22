#pragma once
#include <cstddef>
#include <cstdint>

namespace ladle {

/// Seeded draws that are the same on every machine and with every library.
class Random {
 public:
  explicit Random(std::uint64_t seed) { setSeed(seed); }
  void setSeed(std::uint64_t seed);

  std::uint64_t next();
  /// From 0 up to, not including, 1.
  double unit();
  /// From `low` to `high`; whole numbers include both ends.
  float between(float low, float high) { return low + float(unit()) * (high - low); }
  int between(int low, int high);
  bool chance(double probability) { return unit() < probability; }
  /// A place in a list of `count`, which must not be 0.
  std::size_t index(std::size_t count) { return std::size_t(unit() * double(count)); }

 private:
  std::uint64_t state_[4];
};

}  // namespace ladle
