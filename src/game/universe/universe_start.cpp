#include "game/universe/universe_start.hpp"

#include <algorithm>
#include <ranges>

#include "engine/device/preferences.hpp"
#include "engine/device/string_tables.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/universe/load_failure.hpp"
#include "game/universe/universe_manager.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/contains.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/online/analytics.hpp"
#include "services/online/attribution.hpp"
#include "services/online/authentication.hpp"
#include "services/online/player_id.hpp"

namespace ladle::universe {

static const char* loginType(const zeph::IAuthenticationManager& authentication) {
  const zeph::AuthUserInfo* user = authentication.GetActiveUser();
  if (!user) return "Anon-ZephID";
  if (user->IsAnonymous()) return "Anonymous";
  return authentication.IsLinkedToFacebook() ? "Facebook" : "Unknown";
}

UniverseStart::UniverseStart(UniverseManager& universe, ITestDataImporter& tests, IDataLoaderManager& loaders,
                             PersistentUniverseDataLoaderFactory savedStates, ILoadingUISystem& loadingScreen,
                             IInitializationTimeoutLogSender& timeout, const zeph::IZephIDManager& player,
                             const zeph::IAuthenticationManager& authentication, zeph::IAnalyticsManager& analytics,
                             zeph::IAttributionManager& attribution, const Preferences& preferences,
                             StringTables& texts, SignalBus& signals, zeph::IAssetProvider& assets,
                             zeph::IErrorHandler& errors, zeph::ZephCrashReporting& crashKeys,
                             zeph::IZephLogger& logger)
    : universe_(universe),
      tests_(tests),
      loaders_(loaders),
      savedStates_(savedStates),
      loadingScreen_(loadingScreen),
      timeout_(timeout),
      player_(player),
      authentication_(authentication),
      analytics_(analytics),
      attribution_(attribution),
      preferences_(preferences),
      texts_(texts),
      signals_(signals),
      assets_(assets),
      errors_(errors),
      crashKeys_(crashKeys),
      logger_(logger) {}

Task<> UniverseStart::Begin(CancelToken token) {
  try {
    co_await nextFrame(token);  // the rest of the universe is initialised by then
    logger_.I("Universe: Importing Test Data");
    co_await tests_.ImportTestData().endedBy(token);
    crashKeys_.SetOpeningState("UniverseTestDataImported");
    logger_.I("Universe: Loading Universal Data");
    std::vector<std::string> worlds = co_await LoadUniversalData(token);
    token.throwIfCancelled();
    loadingScreen_.CompleteLoading(ILoadingUISystem::KeepUIOpen::Yes);
    ReportSession();
    logger_.I("Universe: Starting Initial load");
    co_await Enter(std::move(worlds));
  } catch (const std::exception&) {
    if (token.isCancelled()) co_return;
    Report(errors_, {LoadFailure::Universe, "Opening the universe failed", "null", std::current_exception()});
  }
}

Task<std::vector<std::string>> UniverseStart::LoadUniversalData(CancelToken token) {
  auto data = (co_await loaders_.GetUniverseDataLoader().GetUniverseData(token, true)).Data;
  if (!data) throw UniverseException(*this, "Couldn't find universe data");
  auto saved = savedStates_({player_.ZephID()});
  auto state = co_await saved->LoadPersistentDataAsync(token, WithOverrides::Yes);
  if (!state) throw UniverseException(*this, "Couldn't find the player's state");
  if (!state->initialVersion.empty()) logger_.I("Initial Version for this user is: " + state->initialVersion);
  universe_.TakeUserData(state);

  std::vector wished{state->latestWorld, preferences_.text(UniverseManager::MostRecentLoadedWorld)};
  for (auto& world : data->allWorldIdentifiers) wished.push_back(world.identifier);
  auto first = std::ranges::find_if(wished, [this](auto& world) { return universe_.HasContent(world); });
  if (first == wished.end()) throw UniverseException(*this, "Failed to load a valid world");

  std::vector worlds{*first};
  std::vector others = state->unlockedWorlds;
  if (!data->allWorldIdentifiers.empty()) others.insert(others.begin(), data->allWorldIdentifiers.front().identifier);
  for (auto& world : others | std::views::reverse)
    if (universe_.HasContent(world) && !contains(worlds, world)) worlds.push_back(world);
  // Nobody is to wait for a download while another restaurant is there.
  auto isHere = [this](auto& world) { return assets_.BundleGroupIsLoadedOrDownloaded(world); };
  std::stable_partition(worlds.begin() + 1, worlds.end(), isHere);
  co_return worlds;
}

void UniverseStart::ReportSession() {
  analytics_.TrackCustomAnalyticsEvent("Progression_Initial_SessionInfo", zeph::WithCurrency::No, zeph::WithWorldId::No,
                                       {{"login_type", loginType(authentication_)}});
  attribution_.StartAttribution(player_.ZephID());
}

Task<> UniverseStart::Enter(std::vector<std::string> worlds) {
  std::vector<WorldUnavailable> failures;
  for (const std::string& world : worlds) {
    const WorldSessionIdentifier session = universe_.SessionOf(world);
    const auto load = co_await universe_.TryToLoadWorld(session, true);
    if (load.isPlayable) {
      for (const WorldUnavailable& failure : failures) ReportQuietly(errors_, failure);
      co_return co_await Open(session, failures.empty() ? Elsewhere::No : Elsewhere::Yes);
    }
    if (!load.failure) co_return;  // the universe ends
    failures.push_back(*load.failure);
  }
  Report(errors_, failures.front());  // that of the one that he was in
}

Task<> UniverseStart::Open(WorldSessionIdentifier session, Elsewhere elsewhere) {
  loadingScreen_.CompleteLoading(ILoadingUISystem::KeepUIOpen::No);  // a load behind the overlay has not done it
  timeout_.InitializationEnded();
  universe_.SetActiveWorld(session);
  signals_.fire(FirstWorldOfSessionLoadedEvent{session});
  if (elsewhere == Elsewhere::Yes)
    co_await errors_.Alert(texts_.text("Universal UI Table", "WT_elsewhere"),
                           texts_.text("Universal UI Table", "WT_stay"));
}

}  // namespace ladle::universe
