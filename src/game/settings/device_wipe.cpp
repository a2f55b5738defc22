#include "game/settings/device_wipe.hpp"

#include <filesystem>

#include "engine/bundles/bundle_system.hpp"
#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "engine/device/string_tables.hpp"
#include "game/data/saves/local_data_handlers.hpp"
#include "game/data/saves/store_purchases.hpp"
#include "game/data/saves/user_document.hpp"
#include "services/accounts/auth_service.hpp"
#include "services/online/player_id.hpp"

namespace ladle::inline data {
namespace {
constexpr const char* orderKey = "WipeOrdered";
}

void DeviceWipe::Order(const std::string& deletedUser) {
  if (!deletedUser.empty()) preferences_.set(DeletedUserKey, deletedUser);
  preferences_.set(orderKey, 1);
}

void DeviceWipe::RunIfOrdered() {
  if (auth_.isUserDeleted()) Order(auth_.currentUser()->userId);
  if (!preferences_.has(orderKey)) return;
  bundles_.clearCache();
  saves_.Forget();
  std::error_code failure;
  std::filesystem::remove_all(saves_.Names().GenerateJsonDataDirectory(), failure);
  if (failure) logger_.E("The saves cannot be deleted: {0}", {failure.message()});
  logger_.I("Cleared Cloud cache");
  if (const AuthService::User* user = auth_.currentUser()) {
    logger_.I("Signing out userID {0}", {user->userId});
    auth_.signOut();
    logger_.I("Signed out from CloudAuth");
  }
  if (archive_) archive_->EraseLogs();  // they name him, and would be sent with the next player's
  document_.Unlock();
  playerId_.Forget();  // or the next player's document would get it
  texts_.selectClosest(device_.locale());
  const std::string deletedUser = preferences_.text(DeletedUserKey);
  preferences_.clear();  // and with them the order
  if (!deletedUser.empty()) preferences_.set(DeletedUserKey, deletedUser);
}

}  // namespace ladle::inline data
