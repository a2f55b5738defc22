/*
 * Fetches the data of the player's other unlocked worlds when the release differs from the one
 * noted in the preferences. It goes through the worlds one at a time, after a pause and once there
 * is a network.
 */
#include "game/content/world/other_worlds_loader_system.hpp"

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "game/content/world/world_download_steps.hpp"
#include "game/data/data_loaders.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/session_info.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/contains.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

OtherWorldsLoaderSystem::OtherWorldsLoaderSystem(Lazy<WorldDownloadSteps> steps, const universe::IWorldManager& world,
                                                 IDataLoaderManager& loaders, const SessionInfo& session,
                                                 Preferences& preferences, const Device& device)
    : steps_(steps), world_(world), loaders_(loaders), session_(session), preferences_(preferences), device_(device) {}

void OtherWorldsLoaderSystem::Initialize() {
  if (preferences_.text(ReleaseKey) != session_.DeterminedVersion()) FetchData().forget();
}

Task<> OtherWorldsLoaderSystem::FetchData() {
  co_await seconds(10, TimeKind::Real);  // in which the player has better uses for the line
  co_await when([this] { return device_.isOnline(); });
  // Copied, since the player can unlock a world while the loop is waiting for a download.
  const std::vector<std::string> own = world_.Data().UniverseStateData->unlockedWorlds;
  bool isWhole = true;
  for (const std::string& world : own) {
    // The current world is left out, and so is one that this release no longer lists, for which
    // there is no data to ask.
    if (world == world_.WorldIdentifier() || !contains(loaders_.GetAllWorldIdentifiers(), world)) continue;
    isWhole &= co_await steps_->FetchData(world, token());
    // The hold taken by the steps has ended with their FetchData, so the data can be let go before
    // the next world's is fetched.
    loaders_.GetWorldDataLoader(world).OffloadData();
  }
  if (isWhole) preferences_.set(ReleaseKey, session_.DeterminedVersion());
}

}  // namespace ladle::world
