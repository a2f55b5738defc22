#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/errors/crash_reporting.hpp"
#include "foundation/forward.hpp"
#include "game/ab_tests/test_data_importer.hpp"
#include "game/data/saves/persistent_data_loader.hpp"
#include "game/world_core/interfaces/loader.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "services/forward.hpp"

namespace ladle::universe {

class UniverseManager;

/// The last stretch behind the loading screen: the player's tests, the universe's save, and the world that he was in
/// last. It ends there, or with a dialog. Where that world can't be opened, whatever the reason, he gets into the
/// latest of his others that can, of those on the device if there are any, and is told. So whoever finds in the midst
/// of a load that it can't go on throws, and needs no way out of his own.
class UniverseStart final : public IInitializable, public IDisposable, public Lifetime {
 public:
  INJECTED(UniverseStart, (UniverseManager & universe, ITestDataImporter& tests, IDataLoaderManager& loaders,
                           PersistentUniverseDataLoaderFactory savedStates, ILoadingUISystem& loadingScreen,
                           IInitializationTimeoutLogSender& timeout, const zeph::IZephIDManager& player,
                           const zeph::IAuthenticationManager& authentication, zeph::IAnalyticsManager& analytics,
                           zeph::IAttributionManager& attribution, const Preferences& preferences, StringTables& texts,
                           SignalBus& signals, zeph::IAssetProvider& assets, zeph::IErrorHandler& errors,
                           zeph::ZephCrashReporting& crashKeys, zeph::IZephLogger& logger));

  void Initialize() override { Begin(disposal_.token()).forget(); }
  void Dispose() override { disposal_.cancel(); }

 private:
  Task<> Begin(CancelToken token);
  /// Answers with the world to begin in, and then those that may take its place.
  Task<std::vector<std::string>> LoadUniversalData(CancelToken token);
  void ReportSession();
  /// The first of them that can be opened.
  Task<> Enter(std::vector<std::string> worlds);
  enum class Elsewhere : bool { No, Yes };
  Task<> Open(WorldSessionIdentifier session, Elsewhere elsewhere);

  UniverseManager& universe_;
  ITestDataImporter& tests_;
  IDataLoaderManager& loaders_;
  PersistentUniverseDataLoaderFactory savedStates_;
  ILoadingUISystem& loadingScreen_;
  IInitializationTimeoutLogSender& timeout_;
  const zeph::IZephIDManager& player_;
  const zeph::IAuthenticationManager& authentication_;
  zeph::IAnalyticsManager& analytics_;
  zeph::IAttributionManager& attribution_;
  const Preferences& preferences_;
  StringTables& texts_;
  SignalBus& signals_;
  zeph::IAssetProvider& assets_;
  zeph::IErrorHandler& errors_;
  zeph::ZephCrashReporting& crashKeys_;
  zeph::IZephLogger& logger_;
  CancelSource disposal_;
};

}  // namespace ladle::universe
