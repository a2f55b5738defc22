#pragma once
#include <string>

#include "game/data/forward.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline controllers {

/// Changes what the leaderboard shows of the player. All of it goes with the world's next save.
class ILeaderboardController {
 public:
  virtual ~ILeaderboardController() = default;
  /// Counts so many more guests as served, in this world and in all together.
  virtual void SetScore(int incrementAmount) = 0;
  virtual void SetUserDisplayName(const std::string& name) = 0;
  virtual void SetUserPhotoURL(const std::string& url) = 0;
  virtual void SetFlag(int flag) = 0;
  virtual void SetWorldId(const std::string& worldId) = 0;
};

class LeaderboardController final : public ILeaderboardController, public universe::IWorldDataFixer {
 public:
  INJECTED(LeaderboardController, (PersistentUniverseStateData & universeState, zeph::IZephIDManager& ids,
                                   PersistentStateData& state, const universe::IWorldManager& world));

  void SetScore(int incrementAmount) override;
  void SetUserDisplayName(const std::string& name) override;
  void SetUserPhotoURL(const std::string& url) override;
  void SetFlag(int flag) override;
  void SetWorldId(const std::string& worldId) override;
  /// Gives a profile to an old save that has none.
  void FixData() override;

 private:
  PersistentUniverseStateData& universeState_;
  zeph::IZephIDManager& ids_;
  PersistentStateData& state_;
  const universe::IWorldManager& world_;
};

}  // namespace ladle::world::inline controllers
