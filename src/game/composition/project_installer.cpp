/*
 * Fills the project's container with the services that outlive a session, and builds the Session
 * that runs on top of it. ProjectInstaller::Install hands the folders and the session arguments on
 * to the installers, and chooses by build type and by flag which class measures speed and which
 * watches for a timeout. MakeSession then wraps what a session needs from the project in four
 * callbacks, which look up the stage, the prefabs and the error handler in that same container
 * only when they run.
 */
#include "game/composition/project_installer.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "flow/state_machine/state_machine_installer.hpp"
#include "flow/variables/so_variable.hpp"
#include "foundation/assets/asset_provider_installer.hpp"
#include "foundation/assets/bundle_installer.hpp"
#include "foundation/diagnostics/speed_tester.hpp"
#include "foundation/logging/logger_installer.hpp"
#include "foundation/recovery/error_handler.hpp"
#include "foundation/tasks/task_installer.hpp"
#include "game/ab_tests/ab_testing_installer.hpp"
#include "game/composition/between_sessions.hpp"
#include "game/composition/outside_installer.hpp"
#include "game/composition/room_for_saves.hpp"
#include "game/composition/universe_installer.hpp"
#include "game/content/versions/version_management_installer.hpp"
#include "game/data/saves/saves_installer.hpp"
#include "game/localisation/localization_installers.hpp"
#include "game/online/authentication/cloud_authentication_manager.hpp"
#include "game/online/authentication/facebook_access.hpp"
#include "game/online/review/user_review_manager.hpp"
#include "game/settings/device_wipe.hpp"
#include "game/startup/loading/loading_ui_system.hpp"
#include "game/startup/logs/cloud_log_sender.hpp"
#include "game/startup/logs/initialization_timeout_log_sender.hpp"
#include "game/startup/session.hpp"
#include "game/startup/start_failures.hpp"

namespace ladle {
namespace {

/// For what goes wrong before there is any content.
struct BootCrashDialog {
  // The constructor does all the work, so creating the object is what puts the dialog on the
  // stage.
  INJECTED(BootCrashDialog, (Stage & stage, Prefabs& prefabs)) { prefabs.make("boot/crash.json", stage.lasting()); }
};

/// Without it, nobody hears of a start that hangs.
void BindTimeoutWatcher(Container& container, const SessionInfoArguments& arguments) {
  // With the flag off the dummy is bound instead, so the container gets a sender either way.
  if (!arguments.logWhenInitTimeout) {
    container.bind<DummyInitializationTimeoutLogSender>().asInterfaces();
    return;
  }
  container.bind<IInitializationTimeoutLogSender>().from([](Container& from) -> IInitializationTimeoutLogSender& {
    // The sender is a component, so it needs an object to sit on; this one hangs on the stage's
    // lasting object rather than on a scene.
    return from.get<Stage>().lasting().add("InitializationTimeout").add<QuorInitializationTimeoutLogSender>();
  });
}

/// One for the start and one for the loads of worlds. Players' builds measure nothing.
void BindSpeedTesters(Container& container, BuildType build) {
  // Both names are bound in either case: a Development build gets SpeedTester for "Session" and
  // "World", any other build gets NoSpeedTester for the same two.
  for (const char* loadingType : {"Session", "World"}) {
    if (build == BuildType::Development)
      container.bind<zeph::SpeedTester>().as<zeph::ISpeedTester>().named(loadingType);
    else
      container.bind<zeph::NoSpeedTester>().as<zeph::ISpeedTester>().named(loadingType);
  }
}

}  // namespace

// One entry a line.
void ProjectInstaller::Install(Container& container) {
  container.bind<SessionInfo>().given(arguments_);
  BindSpeedTesters(container, arguments_.buildType);
  zeph::LoggerSettings logging;
  // Any build type other than Development counts as production here.
  logging.isProduction = arguments_.buildType != BuildType::Development;
  container.install<zeph::ZephLoggerInstaller>(logging, folders_.data.string());
  // Two strings in a row, so the compiler would not notice a swap: the bundles come first, then
  // the accounts. The constructor's Content and Device are not passed here.
  container.install<OutsideInstaller>(folders_.cloud.string(), folders_.sharedCloud.string());
  container.install<zeph::ZephTaskInstaller>();
  container.bind<zeph::SOVariables>();
  container.install<zeph::ZephStateMachineInstaller>(zeph::StateMachineSettings());
  container.install<zeph::ZephCrashReportingInstaller>();
  container.install<zeph::ZephErrorHandlerInstaller>();
  container.bind<BootCrashDialog>().atStart();
  container.install<LoadingScreenInstaller>();
  container.install<zeph::ZephAuthenticationInstaller>(SaveKeys().PlayerIdKey);
  container.install<zeph::ZephFacebookInstaller>();
  container.bind<CloudLogSender>().andInterfaces().atStart();
  BindTimeoutWatcher(container, arguments_);
  container.install<zeph::BundleInstaller>(folders_.data.string(), folders_.carriedBundles.string());
  container.install<zeph::ZephAssetProviderInstaller>("ZephPlugins.ZephPacksLoader.PacksAssetProvider");
  container.install<versions::VersionManagementInstaller>(versions::VersionSettings());
  container.install<ProjectLocalizationInstaller>();
  container.install<ABTestingInstaller>(ABTesting::On);
  container.install<zeph::ZephUserReviewInstaller>();
  container.install<SavesInstaller>(SaveKeys());
  container.bind<RoomForSaves>().atStart();
  container.bind<DeviceWipe>();
}

// The callbacks keep a reference to the project's container, which must therefore outlive the
// session.
Owned<Session> MakeSession(Container& project) {
  // The return type is written out because a deduced one would be a Scene by value instead of the
  // scene on the stage.
  auto openBoot = [&project]() -> Scene& {
    Scene& scene = project.get<Stage>().open("Boot");
    project.get<Prefabs>().make(ProjectInstaller::bootScene, scene);
    return scene;
  };
  auto failed = [&project](std::exception_ptr failure) {
    // The error handler is looked up only once a start has failed, and the exception goes along in
    // the report.
    StartFailure{135, "Universe Scene Failed to Load", StartFailure::tryLater, failure}.ReportTo(
        project.get<zeph::IErrorHandler>());
  };
  return makeOwned<Session>(
      project, project.get<Stage>(),
      Session::Plan{.openBoot = openBoot,
                    .installUniverse = [](Container& container) { container.install<universe::UniverseInstaller>(); },
                    .prepare = [&project] { PrepareProject(project); },
                    .failed = failed});
}

}  // namespace ladle
