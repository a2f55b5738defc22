#pragma once
#include <set>
#include <span>

namespace ladle::zeph::inline util {

/// Hands out small numbers from 0 on, and always the smallest that is free, so that those in use stay close together.
class IdHandler {
 public:
  int GetNext();
  /// Only ids that this handler gave out.
  void Return(int id) { returned_.insert(id); }
  /// Takes over ids that are in use already.
  void SetClaimed(std::span<const int> claimedIds);

 private:
  std::set<int> returned_;
  int reachedMaximum_ = -1;
};

}  // namespace ladle::zeph::inline util
