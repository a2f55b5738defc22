#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/settings/device_wipe.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle {
inline namespace data {
class SavesUnderWay;
}
}  // namespace ladle

namespace ladle::world::inline systems {

/// Forgets a player, and begins the game anew. Nothing is saved from the first step on. When the cloud
/// tells that he has deleted his account on another device, this one forgets him too.
class PlayerDataSystem final : public Lifetime, public IInitializable, public IDisposable {
 public:
  enum class Deletion { Done, Cancelled, Offline, Failed };

  INJECTED(PlayerDataSystem,
           (universe::IWorldManager & world, IUserDataAccess& document, const SavesUnderWay& saves, DeviceWipe& wipe,
            DocumentStore& documents, AuthService& accounts, zeph::IAuthenticationManager& authentication,
            zeph::IZephIDManager& playerId, zeph::SessionReloader& reloader, const Device& device, SignalBus& signals,
            zeph::IZephLogger& logger));
  void Initialize() override;
  void Dispose() override;

  /// In the cloud first, and on the device only when all of that has gone well. Else the player keeps his restaurant,
  /// and the cloud gets its copy back. The token counts until the first thing is deleted.
  Task<Deletion> DeleteAccount(CancelToken token);
  /// The cloud keeps what it has.
  Task<> ClearDevice();
  /// Past the point at which it could be called off.
  bool IsErasing() const { return state_ != State::Idle; }

 private:
  enum class State { Idle, Locked, Ordered };
  Task<> StopSaving();
  Task<> DeleteInCloud(std::string user);
  Task<> InTime(Task<> step);
  Task<bool> SeeThrough(Task<> step);
  Task<> RestoreCloud(std::string user, CancelToken token);
  void WipeAndReload(const std::string& deletedUser = "");

  universe::IWorldManager& world_;
  IUserDataAccess& document_;
  const SavesUnderWay& saves_;
  DeviceWipe& wipe_;
  DocumentStore& documents_;
  AuthService& accounts_;
  zeph::IAuthenticationManager& authentication_;
  zeph::IZephIDManager& playerId_;
  zeph::SessionReloader& reloader_;
  const Device& device_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
  State state_ = State::Idle;
  int stepsUnderWay_ = 0;  // also those that were given up
  CancelSource restoring_;
  Subscription refusals_;
};

}  // namespace ladle::world::inline systems
