#pragma once
#include <algorithm>
#include <cstddef>
#include <type_traits>
#include <vector>

#include "foundation/collections/dictionary.hpp"

namespace ladle::zeph::inline util {

/// Tells which band a value falls in: that of the smallest threshold that is not below it. Values of one band are
/// equal.
template <class T>
class ThresholdComparer {
 public:
  ThresholdComparer() = default;
  template <Sequence Thresholds>
  explicit ThresholdComparer(const Thresholds& thresholds) {
    Update(thresholds);
  }
  /// In any order.
  template <Sequence Thresholds>
  void Update(const Thresholds& thresholds) {
    sortedThresholds_.assign(thresholds.begin(), thresholds.end());
    std::sort(sortedThresholds_.begin(), sortedThresholds_.end());
  }

  /// The number of thresholds for a value above them all.
  std::size_t FindThresholdIndex(const T& value) const {
    auto first = sortedThresholds_.begin();
    return std::size_t(std::lower_bound(first, sortedThresholds_.end(), value) - first);
  }
  bool Equals(const T& x, const T& y) const { return FindThresholdIndex(x) == FindThresholdIndex(y); }
  std::size_t GetHashCode(const T& x) const {
    std::size_t index = FindThresholdIndex(x);
    return index < sortedThresholds_.size() ? std::hash<T>()(sortedThresholds_[index]) : 0;
  }
  /// -1, 0 or 1.
  int Compare(const T& x, const T& y) const {
    std::size_t a = FindThresholdIndex(x), b = FindThresholdIndex(y);
    return a < b ? -1 : a > b;
  }

 private:
  std::vector<T> sortedThresholds_;
};

/// Read with any value, it gives what belongs to the value's band. Above the largest threshold there is no key.
template <class Threshold, class Value>
using ThresholdDictionary = Dictionary<Threshold, Value, ThresholdComparer<Threshold>>;

template <class Threshold, class Value>
ThresholdDictionary<Threshold, Value> ToThresholdDictionary(const Dictionary<Threshold, Value>& source) {
  std::vector<Threshold> thresholds;
  for (auto& [threshold, value] : source) thresholds.push_back(threshold);
  return ThresholdDictionary<Threshold, Value>(source, ThresholdComparer<Threshold>(thresholds));
}

/// `keySelector` gives the threshold of an item and its position. Two items of one threshold throw.
template <Sequence Items, class KeySelector>
auto ToThresholdDictionary(const Items& source, const KeySelector& keySelector) {
  using Item = std::decay_t<decltype(*source.begin())>;
  using Threshold = std::decay_t<std::invoke_result_t<KeySelector, const Item&, int>>;
  std::vector<Threshold> thresholds;
  for (auto& item : source) thresholds.push_back(keySelector(item, int(thresholds.size())));

  ThresholdDictionary<Threshold, Item> dictionary{ThresholdComparer<Threshold>(thresholds)};
  auto threshold = thresholds.begin();
  for (auto& item : source) dictionary.Add(*threshold++, item);
  return dictionary;
}

}  // namespace ladle::zeph::inline util
