#pragma once
#include <string>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::world::inline controllers {

/// Tells the player's document in the cloud how many guests he has served, and where he lives, for the leaderboards.
class CustomerController final : public IInitializable, public Lifetime {
 public:
  INJECTED(CustomerController, (const PersistentStateData& state, const PersistentUniverseStateData& universeState,
                                IUserDataAccess& document, zeph::ZephRegionProvider* region));
  void Initialize() override;

  /// Call it when guests have been counted; the counts themselves are the leaderboard's.
  void IncreaseServedCustomerCount(int count);
  std::string GetUniverseTotalServedCustomerCount() const;
  std::string GetWorldTotalServedCustomerCount() const;

 private:
  const PersistentStateData& state_;
  const PersistentUniverseStateData& universeState_;
  IUserDataAccess& document_;
  zeph::ZephRegionProvider* region_;
};

}  // namespace ladle::world::inline controllers
