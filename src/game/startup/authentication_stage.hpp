#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/saves/local_data_handlers.hpp"
#include "game/online/authentication/zeph_id_store.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::inline startup {

/// Signs the player in if he is not, and settles his id; without a network he gets one all the same.
class AuthenticationStage final : public Lifetime {
 public:
  INJECTED(AuthenticationStage,
           (zeph::IAuthenticationManager & authentication, zeph::IZephLogger& logger,
            zeph::IZephIDManager& zephidManager, zeph::IZephLogSender& logSender, zeph::IZephIDStore& idStore,
            LocalDataHandlers& saves, const Device& device, Preferences& preferences, zeph::IFacebookAccess& facebook));

  /// The game can do without it, so a failure is only logged.
  Task<> StartSocialLogin();
  /// What the services throw reaches the caller.
  Task<> AuthenticateAsync(CancelToken token);
  /// Whether the player has signed in to another account whose saves have not reached this device yet.
  bool AwaitsSaves() const;
  /// Those that a failed download of content has asked for. Nobody waits for them.
  void SendLogFiles(const CancelToken& token);

 private:
  Task<> TakeIdOfCloud(CancelToken token);
  Task<bool> AdoptSavesOfDevice();
  Task<> TakeAlongSaves();
  Task<bool> TakeAlongSavesOf(std::string player);
  Task<std::string> ReadSave(SavePaths paths);
  std::string ActiveUser() const;

  zeph::IAuthenticationManager& authentication_;
  zeph::IZephLogger& logger_;
  zeph::IZephIDManager& zephidManager_;
  zeph::IZephLogSender& logSender_;
  zeph::IZephIDStore& idStore_;
  LocalDataHandlers& saves_;
  const Device& device_;
  Preferences& preferences_;
  zeph::IFacebookAccess& facebook_;
};

}  // namespace ladle::inline startup
