#pragma once
#include <memory>
#include <vector>

#include "game/data/forward.hpp"
#include "game/missions/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// The missions at their goals that the player has yet to claim, with all that follows from them.
class UnclaimedMissionsAccessor final {
 public:
  INJECTED(UnclaimedMissionsAccessor,
           (const MissionSystemAccessor& system, MissionContextAccessor& slots, MissionGroupContextAccessor& groups,
            const StarAccessor& stars, const RewardAccessor& rewards))
      : system_(system), slots_(slots), groups_(groups), stars_(stars), rewards_(rewards) {}

  void ClaimAll();
  /// What that would pay now besides stars: the group's reward, the chests of new stars and that for the whole world.
  std::vector<CurrencyValue> Prizes() const;
  /// All that will be complete after it.
  int ReachedMissionCount() const;

 private:
  MissionGroupAccessor* ActiveGroup() const;
  std::vector<std::shared_ptr<MissionAccessor>> AtTheirGoals() const;

  const MissionSystemAccessor& system_;
  MissionContextAccessor& slots_;
  MissionGroupContextAccessor& groups_;
  const StarAccessor& stars_;
  const RewardAccessor& rewards_;
};

}  // namespace ladle::world::inline accessors
