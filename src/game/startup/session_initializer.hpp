#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/content/versions/server_info_fetcher.hpp"
#include "game/content/versions/update_stage.hpp"
#include "game/data/forward.hpp"
#include "game/data/saves/persistent_data_loader.hpp"
#include "game/localisation/session_initialization_locale_handler.hpp"
#include "game/world_core/interfaces/loader.hpp"
#include "kernel/injection/factory.hpp"
#include "services/forward.hpp"

namespace ladle::inline startup {

class AssetStage;
class AuthenticationStage;
class CloudLogSender;
class CloudStage;
class Session;
class TermsUI;

/// The start of the game, stage by stage behind the loading screen, until the universe's scene takes over. No stage
/// waits for ever for anybody but the player. One that cannot go on ends it with a dialog and a code, whose button
/// begins anew; the end of the boot scene ends it without a word.
class SessionInitializer final : public Lifetime, public IInitializable, public IDisposable, public ILoader {
 public:
  static constexpr const char *AppStartTimeKey = "AppStartTime", *TermsKey = "Terms", *FirstWorldIdentifier = "USWorld";

  INJECTED(SessionInitializer,
           (ILoadingUISystem & loadingUISystem, zeph::IZephLogger& logger, zeph::IErrorHandler& errorHandler,
            zeph::ZephCrashReporting& crashReporting, CloudStage& cloudStage, AuthenticationStage& authenticationStage,
            AssetStage& assetStage, versions::IDataDownloadManager& dataDownloadManager,
            versions::IServerInfoFetcher& serverInfoFetcher, SessionInfo& sessionInfo,
            zeph::IAnalyticsManager& analyticsManager, zeph::IZephIDManager& zephidManager,
            IUserDataAccess& userDataAccess, PersistentUniverseDataLoaderFactory universeLoaders,
            IInitializationTimeoutLogSender& timeoutLogSender, CloudLogSender& cloudLogSender,
            zeph::BucketRegionProvider& regions, TermsUI& termsUI, Device& device, Preferences& preferences,
            SessionInitializationLocaleHandler& localeHandler, Session& session));

  void Initialize() override;
  void Dispose() override { disposal_.cancel(); }
  void InjectProgressAndClaim(std::shared_ptr<LoadProgress> loadProgress) override;
  std::vector<ILoader*> GetChildren() override;

 private:
  Task<> InitializeAsync();
  Task<> RunStages();
  /// Ends with the boot scene, whatever the stage does.
  Task<> Run(Task<> stage);
  Task<> Authenticate();
  Task<> ReadSavedUniverse();
  Task<> WaitForDevelopmentVersion();
  Task<> AskForTerms();
  Task<> WaitForRegion(Task<std::string> lookup);
  Task<versions::VersionInfo> UpdateContent();

  ILoadingUISystem& loadingUISystem_;
  zeph::IZephLogger& logger_;
  zeph::IErrorHandler& errorHandler_;
  zeph::ZephCrashReporting& crashReporting_;
  CloudStage& cloudStage_;
  AuthenticationStage& authenticationStage_;
  AssetStage& assetStage_;
  versions::IDataDownloadManager& dataDownloadManager_;
  versions::IServerInfoFetcher& serverInfoFetcher_;
  SessionInfo& sessionInfo_;
  zeph::IAnalyticsManager& analyticsManager_;
  zeph::IZephIDManager& zephidManager_;
  IUserDataAccess& userDataAccess_;
  PersistentUniverseDataLoaderFactory universeLoaders_;
  IInitializationTimeoutLogSender& timeoutLogSender_;
  CloudLogSender& cloudLogSender_;
  zeph::BucketRegionProvider& regions_;
  Ref<TermsUI> termsUI_;
  Device& device_;
  Preferences& preferences_;
  SessionInitializationLocaleHandler& localeHandler_;
  Session& session_;

  std::shared_ptr<LoadProgress> progress_ = std::make_shared<LoadProgress>();
  std::string lastWorld_ = FirstWorldIdentifier;
  std::vector<std::string> otherWorlds_;  // of the player, the latest first
  CancelSource disposal_;
};

}  // namespace ladle::inline startup
