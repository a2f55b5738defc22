#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/leaderboard/ui/leaderboard_ui_data.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle {
class KnownHosts;
}
namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

namespace ladle::world::inline ui {

/// Finds the pictures for the numbers, ids and addresses of a top list, whatever they are.
class LeaderboardPictures final : public Lifetime {
 public:
  INJECTED(LeaderboardPictures, (std::vector<ChefPicture> profilePictures, std::vector<ChefPicture> flagPictures,
                                 Owned<zeph::ITrackableAssetProvider> assets, WorldUnlockAccessor& worlds,
                                 CloudStorage& cloud, const KnownHosts& hosts, zeph::IZephLogger& logger));

  // What names none of ours gives the first.
  const ChefPicture& GetProfilePicture(const std::string& number) const;
  const std::string& GetFlagPicture(int index) const;
  /// None, and a warning in the log, when it cannot be had.
  Task<std::shared_ptr<Sheet>> LoadImage(std::string url);

  /// Of the first few, those that we have.
  std::vector<std::string> LoadBadges(std::span<const int> badges) const;
  WorldPicture LoadWorldImage(const std::string& worldId) const;

 private:
  std::vector<ChefPicture> profilePictures_, flagPictures_;
  Owned<zeph::ITrackableAssetProvider> assets_;
  WorldUnlockAccessor& worlds_;
  CloudStorage& cloud_;
  const KnownHosts& hosts_;
  zeph::IZephLogger& logger_;
  std::shared_ptr<const SpriteAtlas> badges_;
};

/// -1 for an address; 0 for anything else that is no number.
int PictureNumber(const std::string& picture);
/// The first world stands for none, and for one that is no more.
const std::string& ShownWorld(const WorldUnlockAccessor& worlds, const std::string& worldId);

}  // namespace ladle::world::inline ui
