#pragma once
#include <algorithm>
#include <vector>

namespace ladle::world {

/// The way from one threshold of a pass to the next, in missions.
struct PassSegment {
  int done = 0, size = 0;

  /// The one that follows so many thresholds. After the last there is none, which counts as full.
  static PassSegment After(int surpassed, const std::vector<int>& thresholds, int missions) {
    if (surpassed >= int(thresholds.size())) return {};
    const int from = surpassed > 0 ? thresholds[std::size_t(surpassed - 1)] : 0;
    const int size = std::max(thresholds[std::size_t(surpassed)] - from, 0);
    return {std::clamp(missions - from, 0, size), size};
  }
  int Percent() const { return size > 0 ? int(float(done) / float(size) * 100) : 100; }
};

}  // namespace ladle::world
