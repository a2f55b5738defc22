#pragma once
#include <memory>
#include <string>

#include "game/data/data_loaders.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::inline data {

/// Whether a save is brought to this version of the game, for playing it, or taken just as it was written.
enum class WithOverrides : bool { No, Yes };

/// Loads one save of a player: a world's, or the universe's. Made for one load.
template <class T>
class IPersistentDataLoader {
 public:
  virtual ~IPersistentDataLoader() = default;

  /// The save had to be brought to this version, so that it may lack what the content now has.
  virtual bool PortRequired() const = 0;
  /// Of the universe, the save that got further, of those on this device and in the cloud. To play the cloud's brings
  /// all worlds that were saved with it to this device, and either takes over what only the other was paid for. So a
  /// world's is the one here. A player who has none gets the state in which everybody begins; without overrides, and
  /// where that state cannot be had, there is no answer. Throws when there is a save that cannot be brought to this
  /// version: nothing must take its place then.
  virtual Task<std::shared_ptr<T>> LoadPersistentDataAsync(CancelToken token, WithOverrides applyOverride) = 0;
  virtual Task<std::shared_ptr<T>> LoadRemoteData(CancelToken token, WithOverrides applyOverride,
                                                  std::string latestVersion) = 0;
  virtual Task<std::shared_ptr<T>> LoadLocalData(CancelToken token, WithOverrides applyOverride,
                                                 std::string latestVersion) = 0;
};

using IPersistentWorldDataLoader = IPersistentDataLoader<PersistentStateData>;
using IPersistentUniverseDataLoader = IPersistentDataLoader<PersistentUniverseStateData>;

/// Whether a world has ever been saved with the universe that is being played. Older universes don't know.
enum class SavedWithUniverse { Unknown, Yes, No };
SavedWithUniverse IsSavedWith(const PersistentUniverseStateData& universe, const std::string& world);

/// Which save of which player.
struct UserDataIdentifier {
  std::string UserIdentifier;
  std::string FieldKey = "Universe";                                   // or a world
  SavedWithUniverse IsSavedWithUniverse = SavedWithUniverse::Unknown;  // of a world
};

/// A loader for each load:
///
///   auto loader = worldLoaders_({playerId, "USWorld"});
using PersistentWorldDataLoaderFactory = Factory<IPersistentWorldDataLoader, UserDataIdentifier>;
using PersistentUniverseDataLoaderFactory = Factory<IPersistentUniverseDataLoader, UserDataIdentifier>;

}  // namespace ladle::inline data
