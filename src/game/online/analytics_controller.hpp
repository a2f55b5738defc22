#pragma once

#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class AnalyticsController final {
 public:
  INJECTED(AnalyticsController, (PersistentUniverseStateData & universeState));
  bool AppOpenedBefore() const;
  void SetAppOpenedBefore(bool value);
  bool FollowUsRewardClaimed() const;
  void SetFollowUsRewardClaimed(bool value);

 private:
  PersistentUniverseStateData& state_;
};

}  // namespace ladle::world::inline controllers
