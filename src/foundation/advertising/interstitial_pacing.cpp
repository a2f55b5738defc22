/*
 * Decides whether enough time has passed for an interstitial. OnClosed notes when each kind last
 * closed, OnPause moves those times on, and Allows compares them with the gaps in the ad data.
 */
#include "foundation/advertising/interstitial_pacing.hpp"

#include <algorithm>

#include "services/online/advertisements.hpp"

namespace ladle::zeph::inline advertisements {

bool InterstitialPacing::Allows() const {
  using Seconds = std::chrono::duration<double>;
  auto isOver = [this](std::optional<Utc> closed, float gap) {
    // A kind that has not closed yet imposes no gap. The gap must be exceeded, not just reached.
    return !closed || clock_.steadyUtc() - *closed > Seconds(gap);
  };
  return isOver(lastInterstitial_, data_.MinTimeAfterInterstitialVideo()) &&
         isOver(lastRewarded_, data_.MinTimeAfterRewardedVideo()) &&
         clock_.utc() - sessionStart_ > Seconds(data_.FirstInterstitialVideoWaitTime());
}

void InterstitialPacing::OnClosed(AdKind kind) {
  (kind == AdKind::Rewarded ? lastRewarded_ : lastInterstitial_) = clock_.steadyUtc();
}

void InterstitialPacing::OnPause(bool isPaused) {
  const Utc now = clock_.steadyUtc();
  // A repeated pause keeps the first start, and a resume without a pause changes nothing.
  auto since = std::exchange(pausedSince_, isPaused ? std::optional(pausedSince_.value_or(now)) : std::nullopt);
  if (isPaused || !since) return;
  // Closed at 100, paused from 130 to 190: moved to 160, so 30 seconds of play still count. One
  // that closed at 150, within that pause, moves by 40 to 190, and its gap begins at the resume.
  // Without the max it would land in the future, at 210.
  for (auto* closed : {&lastRewarded_, &lastInterstitial_})
    if (*closed) **closed += now - std::max(*since, **closed);
}

}  // namespace ladle::zeph::inline advertisements
