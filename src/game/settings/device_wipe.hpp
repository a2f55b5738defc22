#pragma once
#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "foundation/logging/zeph_logger.hpp"
#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle {
class AuthService;
class BundleSystem;
}  // namespace ladle

namespace ladle::inline data {

class LocalDataHandlers;

/// Takes all that the device has of a player: saves, sign-in, preferences, logs and fetched bundles. That happens
/// between two sessions, when nobody is left who could write it again; a game that dies before does it at its next
/// start.
class DeviceWipe final {
 public:
  INJECTED(DeviceWipe, (Preferences & preferences, LocalDataHandlers& saves, BundleSystem& bundles, AuthService& auth,
                        IUserDataAccess& document, zeph::IZephIDManager& playerId, StringTables& texts,
                        const Device& device, zeph::IZephLogger& logger, zeph::ZephLogger* archive))
      : preferences_(preferences),
        saves_(saves),
        bundles_(bundles),
        auth_(auth),
        document_(document),
        playerId_(playerId),
        texts_(texts),
        device_(device),
        logger_(logger),
        archive_(archive) {}

  /// With the user whose account is deleted, if it is for that.
  void Order(const std::string& deletedUser = "");
  /// Also for a user whom another device has deleted.
  void RunIfOrdered();

 private:
  Preferences& preferences_;
  LocalDataHandlers& saves_;
  BundleSystem& bundles_;
  AuthService& auth_;
  IUserDataAccess& document_;
  zeph::IZephIDManager& playerId_;
  StringTables& texts_;
  const Device& device_;
  zeph::IZephLogger& logger_;
  zeph::ZephLogger* archive_;
};

}  // namespace ladle::inline data
