/*
 * Registers the mission code of a world scene with the injection container, so that its classes
 * receive each other through their constructors. Controllers, which change the state, are bound
 * first, then the accessors that read it, and last the systems above them. A new class of this
 * kind needs its binding here before others can ask for it.
 */
#include "engine/scene/scene_installer.hpp"
#include "foundation/missions/mission_manager.hpp"
#include "game/missions/kinds/mission_offline_accessor.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_controller.hpp"
#include "game/missions/mission_generator_parameters_accessor.hpp"
#include "game/missions/mission_go_to_system.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/missions/mission_group_controller.hpp"
#include "game/missions/mission_repair_controller.hpp"
#include "game/missions/mission_system.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/missions/quor_mission_controller.hpp"
#include "game/missions/unclaimed_missions_accessor.hpp"
#include "game/world_core/access_rules.hpp"

namespace ladle::world::inline installers {

class MissionInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    BindController<zeph::MissionManager>(container).andInterfaces();
    BindController<MissionController>(container);
    BindController<MissionGroupController>(container);
    BindController<QuorMissionController>(container);
    BindController<MissionRepairController>(container).andInterfaces().order(-1);

    // These two take an argument at run time, an address or a group id. MissionContextAccessor and
    // MissionGroupContextAccessor ask for factories of them and keep what they make.
    BindItemAccessors<MissionAccessor>(container);
    BindItemAccessors<MissionGroupAccessor>(container);
    BindAccessor<MissionContextAccessor>(container);
    BindAccessor<MissionGeneratorParametersAccessor>(container);
    BindAccessor<MissionGroupContextAccessor>(container);
    BindAccessor<MissionOfflineAccessor>(container);
    BindAccessor<MissionSystemAccessor>(container).andInterfaces();
    BindAccessor<UnclaimedMissionsAccessor>(container);

    // Bound with a start at scene start and a limit on who may receive it, which the other
    // bindings here do not spell out.
    container.bind<MissionSystem>().andInterfaces().atStart().onlyFor(SystemAccessLimiter);
    container.bind<MissionGoToSystem>();
  }

 private:
  DESCRIBED(MissionInstaller);
};

FIELDS(MissionInstaller)

}  // namespace ladle::world::inline installers
