/*
 * Walks up the list from the previous rank, or from just below its end, while the score equals or
 * beats the entry above.
 */
#include "game/leaderboard/rank_estimate.hpp"

namespace ladle::zeph::inline leaderboard {

int EstimateRank(std::span<const PlayerScoreInformation> list, int score, int previous) {
  const int count = int(list.size());
  int rank = previous > 0 && previous < count ? previous : count + 1;
  while (rank > 1 && score >= list[std::size_t(rank - 2)].score) --rank;
  if (rank <= PlayersList::Full) return rank;

  // Getting here takes at least Full entries, so back() exists.
  const float share = score > 0 ? float(score) / float(list.back().score) : 0;
  return LowestRank - int(share * float(LowestRank - PlayersList::Full));
}

}  // namespace ladle::zeph::inline leaderboard
