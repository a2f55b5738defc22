/*
 * Reuses the smallest id in the ordered set of free ones, and raises the maximum only when that
 * set is empty.
 */
#include "foundation/collections/id_handler.hpp"

#include <algorithm>

namespace ladle::zeph::inline util {

int IdHandler::GetNext() {
  if (returned_.empty()) return ++reachedMaximum_;
  return returned_.extract(returned_.begin()).value();
}

void IdHandler::SetClaimed(std::span<const int> claimedIds) {
  if (claimedIds.empty()) return;
  reachedMaximum_ = *std::ranges::max_element(claimedIds);
  // On a new handler, claiming 0 and 3 makes GetNext give 1, 2, then 4.
  for (int id = 0; id < reachedMaximum_; ++id)
    if (std::ranges::find(claimedIds, id) == claimedIds.end()) returned_.insert(id);
}

}  // namespace ladle::zeph::inline util
