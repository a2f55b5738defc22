#pragma once
#include "engine/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline systems {

class WorldDownloadSteps;

/// A start only brings the new data of the restaurant to which it leads. This fetches that of the player's others, once
/// for each release, so that he can travel to them without a network, or begin there when something is wrong with this
/// one. It is small, and so comes over any network.
class OtherWorldsLoaderSystem final : public Lifetime, public IInitializable {
 public:
  static constexpr const char* ReleaseKey = "OtherWorldsRelease";  // a preference: the last one that is there for all

  INJECTED(OtherWorldsLoaderSystem,
           (Lazy<WorldDownloadSteps> steps, const universe::IWorldManager& world, IDataLoaderManager& loaders,
            const SessionInfo& session, Preferences& preferences, const Device& device));

  void Initialize() override;

 private:
  Task<> FetchData();

  Lazy<WorldDownloadSteps> steps_;
  const universe::IWorldManager& world_;
  IDataLoaderManager& loaders_;
  const SessionInfo& session_;
  Preferences& preferences_;
  const Device& device_;
};

}  // namespace ladle::world::inline systems
