#pragma once
#include <string>

namespace ladle::world::inline controllers {

/// Unlocks what was bought, once its time has come. It alone changes what is unlocked, and the decorations.
class IUnlockController {
 public:
  virtual ~IUnlockController() = default;

  // These throw when it may not be unlocked yet.
  virtual void UnlockProductLine(const std::string& identifier) = 0;
  virtual void UnlockProduct(const std::string& identifier) = 0;
  virtual void UnlockRecipe(const std::string& identifier) = 0;
  virtual void UnlockTable(int tableId) = 0;
  virtual void UnlockVIPTable() = 0;
  virtual void UnlockCook() = 0;
  virtual void UnlockWaiter() = 0;

  virtual void UnlockDecoration(const std::string& skinID) = 0;
  virtual void UnlockDecorationSpot(const std::string& clusterID) = 0;
  virtual void SetDecorationPref(const std::string& clusterID, int skinIndex) = 0;
  virtual void SetDecorationSheening(const std::string& clusterID, bool sheening) = 0;
  virtual bool IsAnyDecorationSheening() const = 0;
  virtual bool IsDecorationUnlocked(const std::string& skinID) const = 0;
};

}  // namespace ladle::world::inline controllers
