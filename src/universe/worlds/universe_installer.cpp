#include "universe/worlds/universe_installer.hpp"

#include "data/saves/data_saver.hpp"
#include "foundation/scenes/application_event_listener.hpp"
#include "kernel/signals.hpp"
#include "universe/universe_events.hpp"
#include "universe/worlds/content_loaders.hpp"
#include "universe/worlds/universe_manager.hpp"

namespace ladle::universe {
namespace {

/// Until worlds are kept.
class NoSaver final : public IWorldBoundDataSaver, public Lifetime {
 public:
  INJECTED(NoSaver, (WorldSessionIdentifier, std::shared_ptr<PersistentStateData>,
                     std::shared_ptr<PersistentUniverseStateData>)) {}
  void Lock() override {}
  void LockLocal() override {}
  void Unlock() override {}
  void UnlockLocal() override {}
  Task<> AsyncSaveData(SaveOptions) override { co_return; }
  Task<bool> SaveDataToLocal(LocalSaveOptions) override { co_return false; }
  Task<bool> QueueSaveDataToServer(ServerSaveOptions) override { co_return false; }
  void SetLockSaveTimeStamp(bool) override {}
  void SaveTimeStamp() override {}
  Task<bool> SaveDataToLocalAfterFacebookConnection(const PersistentStateData&, const PersistentUniverseStateData&,
                                                    std::string) override {
    co_return false;
  }
  Task<bool> SaveDataToRemoteAfterFacebookConnection(const PersistentStateData&, std::string) override {
    co_return false;
  }
  void RemoveUserDataAndLock() override {}
  void RemoveUserData() override {}
  void RemoveServerData() override {}
  void RemoveLocalData() override {}
};

}  // namespace

void UniverseInstaller::Install(Container& container) {
  container.signals().declare<RewardAppliedEvent, RewardConsumedEvent>(Audience::Optional);
  container.install<zeph::WorldApplicationEventListenerInstaller>();
  container.bind<ContentLoaders>().as<IDataLoaderManager>();
  container.bindFactory<NoSaver, IWorldBoundDataSaver>();
  container.bindFactory<WorldManager>();
  container.bind<UniverseManager>().andInterfaces().atStart();
}

}  // namespace ladle::universe
