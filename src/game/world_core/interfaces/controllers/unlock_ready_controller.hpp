#pragma once
#include <string>

namespace ladle::world::inline controllers {

/// What has had its time and waits for the player's tap. The answers tell whether anything has changed.
class IUnlockReadyController {
 public:
  virtual ~IUnlockReadyController() = default;

  virtual bool RemoveProductlineFromReadyToUnlocks(const std::string& identifier) = 0;
  virtual bool RemoveTableFromReadyToUnlocks(const std::string& identifier) = 0;
  virtual bool RemoveVIPTableFromReadyToUnlocks() = 0;
  virtual bool RemoveCookFromReadyToUnlocks() = 0;
  virtual bool RemoveWaiterFromReadyToUnlocks() = 0;

  virtual bool AddProductlineToReadyToUnlocks(const std::string& identifier) = 0;
  virtual bool AddTableToReadyToUnlocks(const std::string& identifier) = 0;
  virtual bool AddVIPTableToReadyToUnlocks() = 0;
  virtual bool AddCookToReadyToUnlocks() = 0;
  virtual bool AddWaiterToReadyToUnlocks() = 0;

  /// Takes a key of UnlockableEventKeyGenerator.
  virtual bool HasIdentifier(const std::string& identifier) const = 0;
};

}  // namespace ladle::world::inline controllers
