#pragma once
#include <string>

namespace ladle::world::inline controllers {

/// Opens the worlds of the universe in their order: enough missions in one of them open the next. What cannot be throws
/// ControllerException and changes nothing.
class IWorldUnlockController {
 public:
  virtual ~IWorldUnlockController() = default;
  /// Whoever asks makes sure that it is still locked.
  virtual void UnlockNextWorld() = 0;
  virtual void WorldOpenedForFirstTime() = 0;
  /// Whether that has been told, now or in an earlier session.
  virtual bool IsWorldOpenedForFirstTime() const = 0;
  virtual bool ConditionForNextWorldFulfilled() const = 0;
  virtual int GetIndexOfWorld(const std::string& identifier) const = 0;
  virtual void UnlockSpesificWorldForDebug(const std::string& id) = 0;
};

}  // namespace ladle::world::inline controllers
