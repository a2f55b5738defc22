#pragma once
#include <memory>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/missions/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline mission {
enum class OfflineUpdate : bool;
}

namespace ladle::world::inline controllers {

/// Keeps the live missions of the save and those that are played in step, and writes down which are completed. What
/// cannot be done throws a ControllerException.
class MissionController final {
 public:
  INJECTED(MissionController,
           (PersistentStateData & state, zeph::MissionManager& manager, Container& container, SignalBus& signals));

  /// It counts from now on, and is saved.
  void AddNewMission(const std::shared_ptr<zeph::MissionBase>& mission, const MissionIdentifier& identifier);
  /// One of the save counts again, and catches up with the time that the player was away.
  void RegisterMission(const std::shared_ptr<zeph::MissionBase>& mission, const MissionIdentifier& identifier);
  /// False while its goal is open. It stays among the live ones.
  bool AttemptCompleteMission(const MissionIdentifier& identifier);
  void RemoveMission(const MissionIdentifier& identifier);
  /// As if the player had never had any.
  void ClearMissionData();

  /// Only notes it; the caller pays.
  void ClaimWorldCompleteReward();
  bool IsWorldCompleteRewardClaimed() const;

  /// The first mission whose goal is open has reached it, until the game is closed.
  void DebugCompleteActiveMission();

 private:
  void Register(const std::shared_ptr<zeph::MissionBase>& mission, const MissionIdentifier& identifier,
                zeph::OfflineUpdate offlineUpdate);

  PersistentStateData& state_;
  PersistentMissionData& record_;
  zeph::MissionManager& manager_;
  Container& container_;
  SignalBus& signals_;
};

}  // namespace ladle::world::inline controllers
