#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline mission {

enum class OfflineUpdate : bool { No, Yes };

/// The missions that are being played, each under an identifier of its own. What cannot be done throws a
/// ZephMissionException.
class MissionManager final : public IDisposable {
 public:
  INJECTED(MissionManager, (IZephLogger & logger)) : logger_(logger) {}

  /// Sets it up and has it track. False when one of its own hooks has failed: that is logged, and it stays outside.
  [[nodiscard]] bool RegisterMission(const std::shared_ptr<MissionBase>& mission, const std::string& identifier,
                                     OfflineUpdate offlineUpdate);
  /// It tracks no more, and cannot be registered again.
  void RemoveMission(const std::string& identifier);

  bool IsRegistered(const std::string& identifier) const { return registeredMissions_.contains(identifier); }
  MissionBase& GetMission(const std::string& identifier) const;

  void Dispose() override;

 private:
  IZephLogger& logger_;
  std::map<std::string, std::shared_ptr<MissionBase>> registeredMissions_;
};

}  // namespace ladle::zeph::inline mission
