/*
 * Registers the leaderboard's parts with their containers. The manager of the top lists goes into
 * the universe's container, apart from the controller and the accessor, because the accessor holds
 * a reference to it and must not outlive it.
 */
#include "engine/scene/scene_installer.hpp"
#include "game/leaderboard/leaderboard_accessor.hpp"
#include "game/leaderboard/leaderboard_controller.hpp"
#include "game/leaderboard/quor_leaderboard_manager.hpp"
#include "game/world_core/access_rules.hpp"

namespace ladle::world::inline installers {

/// For the universe's container: the lists outlive a journey.
class TopListsInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<zeph::QuorLeaderboardManager>().given(SaveKeys()).andInterfaces().atStart();
  }

 private:
  DESCRIBED(TopListsInstaller);
};

FIELDS(TopListsInstaller)

class LeaderboardInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    // The accessor asks for ILeaderboardController, while IWorldDataFixer is the interface that
    // offers FixData.
    BindController<LeaderboardController>(container).as<ILeaderboardController, universe::IWorldDataFixer>();
    BindAccessor<LeaderboardAccessor>(container).andInterfaces().atStart();
  }

 private:
  DESCRIBED(LeaderboardInstaller);
};

FIELDS(LeaderboardInstaller)

}  // namespace ladle::world::inline installers
