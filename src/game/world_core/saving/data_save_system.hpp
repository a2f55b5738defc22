#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "game/world_core/saving/save_settings.hpp"
#include "kernel/clock.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// Saves a while after something has changed that counts, and less often when only balances have. These saves stay on
/// the device.
class DataSaveSystem final : public IDataSaveSystem, public IInitializable, public IDisposable, public Lifetime {
 public:
  INJECTED(DataSaveSystem, (SaveSettings settings, const Clock& clock, Preferences& preferences, SignalBus& signals,
                            universe::IWorldManager& world, IDataProgressionController& progression,
                            zeph::IZephLogger& logger, zeph::IZephDevelopLogger& developLogger));

  Task<> ForceSaveData(bool forceToServer, bool ignoreServer) override;
  Task<> SaveAtOnce(bool forceToServer, bool ignoreServer) override;
  void Initialize() override;
  void Dispose() override;

 private:
  void BigChange();
  Task<> SaveLoop(CancelToken token);
  void SaveChanges(Utc now);
  bool IsFirstOfTheDay();

  const SaveSettings settings_;
  const Clock& clock_;
  Preferences& preferences_;
  universe::IWorldManager& world_;
  IDataProgressionController& progression_;
  zeph::IZephLogger& logger_;
  zeph::IZephDevelopLogger& developLogger_;

  bool readyToSave_ = false;  // a big change waits
  int counterOfSmallerChange_ = 0;
  Utc bigDataChangeTime_, saveToServerTime_, lastSave_;
  Subscriptions listening_;
  CancelSource cancellation_;
};

}  // namespace ladle::world::inline systems
