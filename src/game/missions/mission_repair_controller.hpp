#pragma once
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/mission_data.hpp"
#include "game/missions/forward.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

/// Makes the saved missions playable before they are played: after damage, after a change of the content, and from an
/// older form. A sound record stays as it is; in any other, sound missions keep their progress, and what was claimed
/// stays claimed. Without missions in the content it leaves the record alone, since they may come back.
class MissionRepairController final : public universe::IWorldDataFixer,
                                      public universe::ISystemVersion,
                                      public IInitializable {
 public:
  static constexpr std::string_view SYSTEM_VERSION = "v0.02";

  INJECTED(MissionRepairController,
           (const MissionData& missionData, const UniverseData& universeData, PersistentStateData& state,
            const PersistentUniverseStateData& universeState, const universe::IWorldManager& world,
            Lazy<MissionController> missions, zeph::IErrorHandler* errors, zeph::IZephLogger& logger));

  // For saves of other content
  /// Missions that the content no longer has give way to some that it has.
  void FixData() override;
  /// A record of an older form begins anew, or counts as finished when it has opened the next world.
  void CheckVersion() override;

  // For all saves
  void Initialize() override;
  /// Leaves one group at most, the active one, with a live mission for each slot and no others.
  void FixMissionIfBroken();

 private:
  bool HasOpenedNextWorldEarly() const;
  MissionGroup* KeepActiveGroup();
  void DropStrayMissions(const MissionGroup* group);
  void FixSlot(MissionGroup& group, int index);
  void TopUp(MissionGroup& group);
  bool AddCopy(const PremadeMission& premade, const std::string& identifier);
  /// Its identifier; empty when the world has no mission to copy.
  std::string AddReplacement(int index);

  const MissionSystemSettings& settings_;
  const UniverseData& universeData_;
  PersistentStateData& state_;
  PersistentMissionData& record_;
  const PersistentUniverseStateData& universeState_;
  const universe::IWorldManager& world_;
  Lazy<MissionController> missions_;
  zeph::IErrorHandler* errors_;
  zeph::IZephLogger& logger_;
  const std::vector<const PremadeMission*> premade_;
};

}  // namespace ladle::world::inline controllers
