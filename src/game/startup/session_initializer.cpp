/*
 * Takes a start from the first locale check to the moment the universe replaces the boot scene.
 * Initialize() launches one detached coroutine, and RunStages() awaits the stages in order,
 * because later ones use what earlier ones leave behind: the ZephID, the worlds from the save, the
 * region, the content version. Run() wraps most of them so that the session's disposal ends the
 * wait. A stage stops the start by throwing, and InitializeAsync() alone turns that into a report
 * to the player.
 */
#include "game/startup/session_initializer.hpp"

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/errors/crash_reporting.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/persistent_user_data_loader.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/data/session_info.hpp"
#include "game/online/authentication/zeph_id_manager.hpp"
#include "game/startup/asset_stage.hpp"
#include "game/startup/authentication_stage.hpp"
#include "game/startup/cloud_stage.hpp"
#include "game/startup/logs/cloud_log_sender.hpp"
#include "game/startup/session.hpp"
#include "game/startup/start_failures.hpp"
#include "game/startup/terms_ui.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"
#include "services/online/analytics.hpp"

namespace ladle::inline startup {

using versions::DataDownloadException;
using versions::UpdateStageFailure;

SessionInitializer::SessionInitializer(
    ILoadingUISystem& loadingUISystem, zeph::IZephLogger& logger, zeph::IErrorHandler& errorHandler,
    zeph::ZephCrashReporting& crashReporting, CloudStage& cloudStage, AuthenticationStage& authenticationStage,
    AssetStage& assetStage, versions::IDataDownloadManager& dataDownloadManager,
    versions::IServerInfoFetcher& serverInfoFetcher, SessionInfo& sessionInfo,
    zeph::IAnalyticsManager& analyticsManager, zeph::IZephIDManager& zephidManager, IUserDataAccess& userDataAccess,
    PersistentUniverseDataLoaderFactory universeLoaders, IInitializationTimeoutLogSender& timeoutLogSender,
    CloudLogSender& cloudLogSender, zeph::BucketRegionProvider& regions, TermsUI& termsUI, Device& device,
    Preferences& preferences, SessionInitializationLocaleHandler& localeHandler, Session& session)
    : loadingUISystem_(loadingUISystem),
      logger_(logger),
      errorHandler_(errorHandler),
      crashReporting_(crashReporting),
      cloudStage_(cloudStage),
      authenticationStage_(authenticationStage),
      assetStage_(assetStage),
      dataDownloadManager_(dataDownloadManager),
      serverInfoFetcher_(serverInfoFetcher),
      sessionInfo_(sessionInfo),
      analyticsManager_(analyticsManager),
      zephidManager_(zephidManager),
      userDataAccess_(userDataAccess),
      universeLoaders_(universeLoaders),
      timeoutLogSender_(timeoutLogSender),
      cloudLogSender_(cloudLogSender),
      regions_(regions),
      termsUI_(termsUI),
      device_(device),
      preferences_(preferences),
      localeHandler_(localeHandler),
      session_(session) {}

void SessionInitializer::Initialize() {
  preferences_.set(AppStartTimeKey, dateText(Loop::current().clock().utc()));
  device_.setFrameRate(60);
  logger_.I("Application version is " + device_.appVersion());
  logger_.I("Device model: " + (device_.model().empty() ? "Null" : device_.model()));
  // Emptied so that WaitForDevelopmentVersion() waits for a choice made in this start and not for
  // one left from before a reload.
  sessionInfo_.ForcedVersionIfDevelopment.clear();
  crashReporting_.SetKeysInitial();
  InitializeAsync().forget();
}

// Called from within StartLoading(), so progress_ must not be used before RunStages() has made
// that call.
void SessionInitializer::InjectProgressAndClaim(std::shared_ptr<LoadProgress> loadProgress) {
  progress_ = std::move(loadProgress);
  progress_->Claim(900);
}

std::vector<ILoader*> SessionInitializer::GetChildren() {
  // The download manager takes part in the progress only if its implementation is a loader too.
  if (auto* loader = dynamic_cast<ILoader*>(&dataDownloadManager_)) return {loader};
  return {};
}

// The coroutine is detached, so failures have to be handled here. The specific types come before
// std::exception, which would otherwise swallow them and replace their codes with 555. Once the
// session is disposed of, nothing is reported, as the dialog would belong to a start that is
// already gone.
Task<> SessionInitializer::InitializeAsync() {
  try {
    co_await RunStages();
  } catch (const StartFailure& failure) {
    if (!disposal_.isCancelled()) failure.ReportTo(errorHandler_);
  } catch (const versions::NoServerInfo& failure) {
    logger_.W(failure.what());  // the dialog is open, with the code of the cause
  } catch (const std::exception&) {
    StartFailure failure{555, "An unknown error occured.", StartFailure::tryLater, std::current_exception()};
    if (!disposal_.isCancelled()) failure.ReportTo(errorHandler_);
  }
}

// Awaits a stage no longer than the session lives. The check afterwards throws, so that the caller
// does not go on to the next stage when disposal ended the wait.
Task<> SessionInitializer::Run(Task<> stage) {
  co_await std::move(stage).endedBy(disposal_.token());
  disposal_.token().throwIfCancelled();
}

Task<> SessionInitializer::RunStages() {
  const CancelToken token = disposal_.token();
  timeoutLogSender_.InitializationStarted();
  logger_.I("Handling locale initially");
  co_await Run(localeHandler_.SwitchToDefaultLocaleIfDeviceLocaleShouldBeLoaded());
  loadingUISystem_.StartLoading(*this);
  // Both tasks are obtained here and awaited much later, the region before the content update and
  // the social login before the universe's bundles. A slow answer thus does not hold up the cloud
  // and the authentication.
  Task<std::string> region = regions_.GetAsync(token);
  Task<> socialLogin = authenticationStage_.StartSocialLogin();

  progress_->SetMessage("Fixing dependencies");
  logger_.I("Initializing Cloud. (Fixing Dependencies)");
  co_await Run(cloudStage_.InitializeCloud(token));
  progress_->Log(100);
  crashReporting_.SetOpeningState("CloudInitialized");

  co_await Run(Authenticate());
  analyticsManager_.Initialize();

  progress_->SetMessage("Setting up user access");
  logger_.I("Setting up user access");
  // Has to be said before the access is set up, since that is the call it affects.
  if (authenticationStage_.AwaitsSaves()) userDataAccess_.BePatient();
  co_await Run(userDataAccess_.SetupAccessForCurrentUser(token, zeph::ForceDownload::No));
  // Stops ahead of ReadSavedUniverse(), which would take the absent save for that of a new player.
  if (authenticationStage_.AwaitsSaves() && !userDataAccess_.IsSnapshotValid())
    throw StartFailure{142, "The saves of the account that was signed in to are out of reach",
                       "Your progress could not be loaded. Please check your connection and try again."};
  progress_->Log(100);
  co_await Run(ReadSavedUniverse());
  crashReporting_.SetOpeningState("GroupFlagsGiven");
  progress_->Log(100);

  logger_.I("Initializing Remote Config");
  co_await Run(cloudStage_.InitRemoteConfigAsync(token, progress_));
  crashReporting_.SetOpeningState("RemoteConfigInitialized");
  // The developer's version and the accepted terms are both settled before the update stage
  // begins.
  if (sessionInfo_.IsDevelopmentBuild()) co_await Run(WaitForDevelopmentVersion());
  co_await Run(AskForTerms());

  progress_->IncrementUIIndex();
  progress_->SetMessage("Updating");
  logger_.I("Starting update stage");
  // UpdateContent() and the asset provider both ask for regions_.Get(), so the region has to be
  // fixed first.
  co_await Run(WaitForRegion(std::move(region)));
  // Not passed through Run(), which takes only tasks without a result; UpdateContent() checks for
  // disposal itself.
  versions::VersionInfo version = co_await UpdateContent();

  logger_.I("Provided Region URL is: " + regions_.Get());
  co_await Run(assetStage_.InitializeAssetProvider(token, version.assetBundleKey, regions_.Get(), progress_));
  crashReporting_.SetOpeningState("AssetBundleInitialized");
  logger_.I("Handling locale if downloaded");
  localeHandler_.LoadDeviceLocaleIfDownloaded();
  logger_.I("Loading Facebook");
  co_await Run(std::move(socialLogin));

  progress_->SetMessage("Loading scene");
  co_await Run(assetStage_.LoadUniverseBundles(token));
  co_await Run(assetStage_.LoadCrashUI(token));
  logger_.I("Completed Session Initializer");
  crashReporting_.SetOpeningState("SessionInitializerCompleted");
  // Has to stay last: it disposes of the boot scene's container, to which this object belongs.
  session_.enterUniverse();
}

// Turns whatever authentication throws into a StartFailure with a code and advice for the player.
// SaveOutOfReach is caught first to keep its own code and text; other exceptions become 134.
Task<> SessionInitializer::Authenticate() {
  progress_->SetMessage("Authenticating");
  try {
    co_await Run(authenticationStage_.AuthenticateAsync(disposal_.token()));
  } catch (const SaveOutOfReach& failure) {
    throw StartFailure{SaveOutOfReach::errorCode, failure.what(), StartFailure::tryLater, std::current_exception()};
  } catch (const std::exception&) {
    throw StartFailure{134, "The authentication phase failed", StartFailure::tryLater, std::current_exception()};
  }
  crashReporting_.SetOpeningState("UserAuthenticated");
  progress_->Log(100);
  // Authentication may return without throwing and still leave no valid ID, and the saved universe
  // is loaded by that ID.
  if (!zephidManager_.ZephIDValid())
    throw StartFailure::Of<zeph::ZephIDException>(134, "ZephID is invalid after authentication phase",
                                                  StartFailure::tryLater);
}

/// Only to learn where the player was last, and whether he is new.
Task<> SessionInitializer::ReadSavedUniverse() {
  // A failure in here is logged but does not stop the start, because the save is read for hints
  // only: which worlds to update first, and what to tell crash reporting.
  try {
    auto loader = universeLoaders_({zephidManager_.ZephID()});
    auto saved = co_await loader->LoadPersistentDataAsync(disposal_.token(), WithOverrides::No);
    disposal_.token().throwIfCancelled();
    crashReporting_.SetIsWorldSession(!saved);
    // Without a save there are no worlds to note, and the user gets his group flags instead.
    if (!saved) co_return cloudStage_.SetUserGroupFlags();
    lastWorld_ = saved->latestWorld;
    // Puts the latest unlocked world first and leaves out the last visited one, which is tried
    // before them anyway. With A, B and C unlocked and B visited last, the list is C, A.
    otherWorlds_.assign(saved->unlockedWorlds.rbegin(), saved->unlockedWorlds.rend());
    std::erase(otherWorlds_, lastWorld_);
  } catch (const std::exception&) {
    std::string text = "Exception at SessionInitializer.InitializeAsync: " + console::trace(std::current_exception());
    logger_.E(text, {}, std::make_exception_ptr(SessionInitializerException(text, 142)));
  }
}

Task<> SessionInitializer::WaitForDevelopmentVersion() {
  // DevVersionUI::Fill() waits for these defaults before it lists any version, so without this
  // call the panel would stay empty.
  co_await serverInfoFetcher_.SetDefaultsAsync();
  serverInfoFetcher_.Fetch();
  progress_->SetMessage("Waiting For Development Version");
  // There is no time limit: DevVersionUI::Select() ends the wait by storing a version.
  co_await when([this] { return !sessionInfo_.ForcedVersionIfDevelopment.empty(); }, disposal_.token());
}

// Asks on Android only, and only until the player has agreed once. The key is written after the
// click, so a start that ends while the dialog is open asks again next time.
Task<> SessionInitializer::AskForTerms() {
  if (device_.platform() != Platform::Android || preferences_.integer(TermsKey) != 0) co_return;
  bool termsAgreed = false;
  // Declared after the flag that its handler writes, so it is destroyed first and the handler
  // cannot outlive the flag.
  Subscription continuing = termsUI_->ContinueClicked().add([&] { termsAgreed = true; });
  termsUI_->Show(localeHandler_.DeviceLocale());
  co_await when([&] { return termsAgreed; }, disposal_.token());
  preferences_.set(TermsKey, 1);
  termsUI_->Hide();
}

// Gives the lookup three more seconds, counted from here and not from its beginning. After that
// the default region is forced, so that the start goes on without an answer.
Task<> SessionInitializer::WaitForRegion(Task<std::string> lookup) {
  logger_.I("Waiting For Region Provider");
  CancelSource limit{disposal_.token()};
  limit.cancelAfter(3, TimeKind::Real);
  auto region = co_await std::move(lookup).endedBy(limit.token()).quietly();
  // Disposal ends the wait just as the limit does, so it is ruled out before a missing region is
  // taken for a timeout.
  disposal_.token().throwIfCancelled();
  if (!region) regions_.SetForcedRegion(zeph::BucketRegionProvider::DefaultRegionId);
  logger_.I("Providing CloudLogSender Region");
  // Releases the log uploads that have been waiting in CloudLogSender for a region.
  cloudLogSender_.ProvideRegionExternally(regions_.Get());
}

// Tries the last world first and the others only while the answer is NoValidVersionFound. With B
// last and C, A as the others, a success for C means that A is not asked. Any other failure ends
// the search at once, since another world would not change it. The result judged below is that of
// the last attempt.
Task<versions::VersionInfo> SessionInitializer::UpdateContent() {
  logger_.I("Starting Update Stage");
  const CancelToken token = disposal_.token();
  auto update = [&](const std::string& world) {
    return dataDownloadManager_.StartUpdateStage(world, token, regions_.Get()).endedBy(token);
  };
  auto result = co_await update(lastWorld_);
  for (const std::string& world : otherWorlds_) {  // want of data for one restaurant keeps nobody from his others
    if (result.Success || result.FailureReason != UpdateStageFailure::NoValidVersionFound) break;
    result = co_await update(world);
  }
  crashReporting_.SetOpeningState("DataUpdated");
  token.throwIfCancelled();
  if (result.Success) {
    sessionInfo_.SetDeterminedVersion(result.FinalVersion.versionNumber);
    logger_.I("VersionManagementStage: Determined session version to be " + sessionInfo_.DeterminedVersion());
    co_return result.FinalVersion;
  }
  constexpr const char* advice = "Update failed, please try again with a stable internet connection";
  // Each reason gets its own code: 116 tells the player to update the program, 555 covers
  // unexpected reasons, and 122 is left for the case where every world tried had no valid version.
  if (result.FailureReason == UpdateStageFailure::InvalidClientBuild)
    throw StartFailure{116, "No valid build found", "Outdated version, please update the game."};
  if (result.FailureReason != UpdateStageFailure::NoValidVersionFound)
    throw StartFailure::Of<DataDownloadException>(555, "An unknown error occured.", advice);
  throw StartFailure::Of<DataDownloadException>(
      122, "Update failed. A valid installed version couldn't be found, the game will now quit.", advice);
}

}  // namespace ladle::inline startup
