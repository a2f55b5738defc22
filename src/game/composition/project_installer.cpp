#include "game/composition/project_installer.hpp"

#include "engine/prefab/prefab.hpp"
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
#include "game/composition/outside_installer.hpp"
#include "game/composition/universe_installer.hpp"
#include "game/content/versions/version_management_installer.hpp"
#include "game/data/saves/saves_installer.hpp"
#include "game/online/ab_tests/ab_testing_installer.hpp"
#include "game/startup/content_start.hpp"
#include "game/startup/loading/loading_ui_system.hpp"
#include "game/startup/localisation/localization_installers.hpp"

namespace ladle {
namespace {

/// For what goes wrong before there is any content.
struct BootCrashDialog {
  INJECTED(BootCrashDialog, (Stage & stage, Prefabs& prefabs)) { prefabs.make("boot/crash.json", stage.lasting()); }
};

/// For everything later.
struct CrashDialog {
  INJECTED(CrashDialog, (zeph::IAssetProvider & assets, Stage& stage)) {
    if (auto dialog = assets.Load<Prefab>("CrashUI")) dialog->make(stage.lasting());
    assets.ReleaseAsset("CrashUI");
  }
};

/// One for the start and one for the loads of worlds. Players' builds measure nothing.
void BindSpeedTesters(Container& container, BuildType build) {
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
  container.install<zeph::ZephLoggerInstaller>(zeph::LoggerSettings(), folders_.data.string());
  container.install<OutsideInstaller>(folders_.cloud.string());
  container.install<zeph::ZephTaskInstaller>();
  container.bind<zeph::SOVariables>();
  container.install<zeph::ZephStateMachineInstaller>(zeph::StateMachineSettings());
  container.install<zeph::ZephCrashReportingInstaller>();
  container.install<zeph::ZephErrorHandlerInstaller>();
  container.bind<BootCrashDialog>().atStart();
  container.install<LoadingScreenInstaller>();
  container.bind<DummyInitializationTimeoutLogSender>().asInterfaces();
  container.install<zeph::BundleInstaller>(folders_.data.string(), folders_.carriedBundles.string());
  container.install<zeph::ZephAssetProviderInstaller>("ZephPlugins.ZephPacksLoader.PacksAssetProvider");
  container.bind<ContentStart>();
  container.install<versions::VersionManagementInstaller>(versions::VersionSettings());
  container.install<ProjectLocalizationInstaller>();
  container.install<ABTestingInstaller>(ABTesting::On);
  container.install<SavesInstaller>(SaveKeys());
}

void SessionInstaller::Install(Container& container) {
  container.bind<CrashDialog>().atStart();
  container.install<universe::UniverseInstaller>();
}

}  // namespace ladle
