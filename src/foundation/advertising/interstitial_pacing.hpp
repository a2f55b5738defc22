#pragma once
#include <chrono>
#include <optional>

#include "kernel/clock.hpp"
#include "services/advertising/ad_service.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline advertisements {

/// Keeps interstitials away from the start of a session and from other advertisements. The gap after one is counted in
/// play: time while the game was put away does not shorten it.
class InterstitialPacing final {
 public:
  InterstitialPacing(const Clock& clock, const IAdDataGetter& data, Utc sessionStart)
      : clock_(clock), data_(data), sessionStart_(sessionStart) {}

  bool Allows() const;
  void OnClosed(AdKind kind);
  void OnPause(bool isPaused);

 private:
  const Clock& clock_;
  const IAdDataGetter& data_;
  Utc sessionStart_;
  std::optional<Utc> lastRewarded_, lastInterstitial_;  // each pause moves them on by its length
  std::optional<Utc> pausedSince_;
};

}  // namespace ladle::zeph::inline advertisements
