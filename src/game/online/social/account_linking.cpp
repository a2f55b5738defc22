#include "game/online/social/account_linking.hpp"

#include <ranges>
#include <tuple>

#include "engine/scene/scene_installer.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/saves/former_players.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/online/authentication/account_switch.hpp"
#include "game/online/authentication/facebook_access.hpp"
#include "game/online/authentication/sign_in_with_apple_manager.hpp"
#include "game/online/social/fake_unlink.hpp"
#include "game/world_core/interfaces/player_profile.hpp"
#include "game/world_map/world_info_loader_accessor.hpp"
#include "kernel/completion.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"
#include "services/online/analytics.hpp"
#include "services/online/player_id.hpp"

namespace ladle::world {

using namespace zeph;

namespace {

constexpr int linkedState = 0, switchedState = 1;

CancelSource Patience() {
  CancelSource limit;
  limit.cancelAfter(3, TimeKind::Real);
  return limit;
}

}  // namespace

AccountLinking::AccountLinking(IAuthenticationManager& authentication, IFacebookAccess& facebook,
                               ZephSignInWithAppleManager& apple, IZephIDManager& playerId,
                               IUserDataAccess& userDataAccess, universe::IWorldManager& world,
                               WorldInfoLoaderAccessor& worlds, IPlayerProfile& profile, IAccountQuestion* question,
                               IAnalyticsManager& analytics, SessionReloader& sessionReloader, Store& store,
                               Preferences& preferences, IZephLogger& logger)
    : authentication_(authentication),
      facebook_(facebook),
      apple_(apple),
      playerId_(playerId),
      userDataAccess_(userDataAccess),
      world_(world),
      worlds_(worlds),
      profile_(profile),
      question_(question),
      analytics_(analytics),
      sessionReloader_(sessionReloader),
      store_(store),
      preferences_(preferences),
      logger_(logger) {}

bool AccountLinking::IsFacebookConnected() const {
  return authentication_.IsLoggedIn() && authentication_.IsLinkedToFacebook() &&
         !FakeUnlink::IsFakeUnlinked(preferences_);
}

bool AccountLinking::IsAppleConnected() const {
  return authentication_.IsLoggedIn() && authentication_.IsLinkedToApple();
}

bool AccountLinking::OffersApple() const {
  return apple_.IsSupported();
}

void AccountLinking::UnlinkFacebook() {
  FakeUnlink::Set(preferences_, true);
}

std::string AccountLinking::UserId() const {
  const AuthUserInfo* user = authentication_.GetActiveUser();
  return user ? user->userId : "";
}

Task<bool> AccountLinking::SignInAnonymously() {
  if (authentication_.IsLoggedIn()) co_return true;
  logger_.I("Trying to authenticate.");
  const CancelSource limit = Patience();
  const auto result =
      co_await authentication_.SignInAnonymously(token(), PushLocal::Yes).endedBy(limit.token()).quietly();
  if (result == TaskResult::Cancel)  // somebody else is at it
    co_await when([this] { return authentication_.IsLoggedIn(); }, limit.token()).quietly();
  co_return authentication_.IsLoggedIn();
}

/// A second device that finds no id there gives the account its user's. That one would win on this device too, and the
/// saves of a player who began offline, which bear another, would be out of reach.
Task<bool> AccountLinking::EnsurePlayerIdInCloud() {
  if (playerId_.ZephID() == UserId() || playerId_.IsKnownToCloud()) co_return true;
  co_await playerId_.PushLocalZephID(token(), UserId(), playerId_.ZephID(), WhoWaits::Player);
  co_return playerId_.IsKnownToCloud();
}

/// Whatever a login answers or throws, what counts in the end is whose device this is.
Task<LinkOutcome> AccountLinking::Attempt(Task<LinkOutcome> (AccountLinking::*login)()) {
  if (isBusy_) co_return LinkOutcome::Failed;
  While busy(isBusy_);
  UnderWay::Mark errand(sessionReloader_.Errands());
  LinkOutcome outcome = LinkOutcome::Failed;
  std::string user;
  try {
    if (!co_await SignInAnonymously()) co_return LinkOutcome::Failed;
    if (!co_await EnsurePlayerIdInCloud()) co_return LinkOutcome::Failed;
    // He has begun here without the cloud, which knows him by another id. The game begins anew with his own restaurant.
    if (playerId_.ZephID() != world_.UserIdentifier()) co_return LinkOutcome::Failed;
    user = UserId();
    outcome = co_await (this->*login)();
  } catch (const std::exception& failure) {
    logger_.E("Signing in failed: {0}", {failure.what()}, std::current_exception());
  }
  if (user.empty() || user == UserId()) {
    Unlock();
    co_return outcome == LinkOutcome::Linked ? outcome : LinkOutcome::Failed;
  }
  FakeUnlink::Set(preferences_, false);
  if (outcome == LinkOutcome::Switched) co_await EnterAccount();
  sessionReloader_.ReloadSession().forget();
  co_return LinkOutcome::Switched;
}

// The social account

Task<LinkOutcome> AccountLinking::FacebookLogin() {
  if (!facebook_.IsFacebookAvailable()) co_await facebook_.InitializeFacebook();
  const ProviderEntry* linked = authentication_.GetActiveUser()->FindProvider(FacebookProviderID);
  if (!linked) FakeUnlink::Set(preferences_, false);
  Task<LinkOutcome> login =
      linked && FakeUnlink::IsFakeUnlinked(preferences_) ? FakeUnlinkedLogin(linked->userId) : RealLoginOrLink();
  const LinkOutcome outcome = co_await std::move(login);
  if (outcome == LinkOutcome::Failed) facebook_.LogOut();  // the next attempt lets him choose again
  if (outcome == LinkOutcome::Switched) preferences_.remove(ZephSignInWithAppleManager::AppleUserIdKey);
  co_return outcome;
}

Task<AuthCredential> AccountLinking::AskForFacebookCredential() {
  co_await facebook_.LogIntoFacebook();
  const auto access = facebook_.CurrentAccessToken();
  AuthCredential credential = IAuthenticationManager::GenerateFacebookCredential(access ? access->text : "");
  if (!credential.IsValid()) logger_.I(access ? "Facebook credential failed." : "Facebook login failed.");
  co_return credential;
}

Task<LinkOutcome> AccountLinking::RealLoginOrLink() {
  const AuthCredential credential = co_await AskForFacebookCredential();
  if (!credential.IsValid()) co_return LinkOutcome::Failed;

  const LinkResult link = co_await authentication_.LinkCredential(token(), credential);
  if (link.result == TaskResult::Success) {
    ReportConnection(linkedState);
    co_await TakeProfile();
    co_await SaveAllToRemote();
    logger_.I("Linked to facebook.");
    co_return LinkOutcome::Linked;
  }
  // After a mere time-out the sign-in would make a new, empty account.
  if (!link.conflict || !co_await PrepareToBecome(link.conflict->userId) || !co_await SignInTo(credential))
    co_return LinkOutcome::Failed;
  ReportConnection(switchedState);
  co_return LinkOutcome::Switched;
}

Task<LinkOutcome> AccountLinking::FakeUnlinkedLogin(std::string linkedIdentity) {
  facebook_.LogOut();
  const AuthCredential credential = co_await AskForFacebookCredential();
  if (!credential.IsValid()) co_return LinkOutcome::Failed;
  if (facebook_.CurrentAccessToken()->userId != linkedIdentity) {
    const LinkResult link = co_await authentication_.LinkCredential(token(), credential);  // tells whose it is
    if (!link.conflict || !co_await PrepareToBecome(link.conflict->userId)) co_return LinkOutcome::Failed;
    co_return co_await SignInTo(credential) ? LinkOutcome::Switched : LinkOutcome::Failed;
  }
  FakeUnlink::Set(preferences_, false);
  co_return LinkOutcome::Linked;
}

Task<> AccountLinking::TakeProfile() {
  const ProviderEntry* identity = authentication_.GetActiveUser()->FindProvider(FacebookProviderID);
  if (!identity) co_return;
  const UserProfile profile = identity->profile;
  profile_.ChangeLeaderboardDisplayName(profile.displayName);
  if (!profile.photoUrl.empty()) profile_.ChangeLeaderboardPhotoURL(profile.photoUrl);
  co_await authentication_.UpdateProfile(token(), profile);
}

void AccountLinking::ReportConnection(int state) {
  analytics_.TrackCustomAnalyticsEvent("Player_Connect_Facebook", WithCurrency::No, WithWorldId::No,
                                       {{"state", state}});
}

// The device's account

Task<LinkOutcome> AccountLinking::AppleLogin() {
  if (!co_await DoesCloudAnswer()) co_return LinkOutcome::Failed;
  Completion<LinkOutcome> answer;
  auto tell = [answer](bool linkFound, bool successful) mutable {
    answer.set(!successful ? LinkOutcome::Failed : linkFound ? LinkOutcome::Switched : LinkOutcome::Linked);
  };
  apple_.SignInWithApple(tell, [this](std::string userId) { return PrepareToBecome(std::move(userId)); });
  const LinkOutcome outcome = co_await answer;
  if (outcome == LinkOutcome::Switched) facebook_.LogOut();
  if (outcome == LinkOutcome::Linked) co_await SaveAllToRemote();
  co_return outcome;
}

// The saves

/// Whether the device or the cloud has all. A slow cloud is not waited for: the saver goes on trying.
Task<bool> AccountLinking::Save() {
  const bool isHere = co_await world_.DataSaver().SaveDataToLocal();
  const CancelSource limit = Patience();
  const auto isThere =
      co_await world_.DataSaver().QueueSaveDataToServer({.atOnce = true}).endedBy(limit.token()).quietly();
  co_return isHere || isThere.value_or(false);
}

/// Elsewhere the account would look empty without them. A document that was too slow for the start is waited for.
Task<> AccountLinking::SaveAllToRemote() {
  userDataAccess_.BePatient();
  co_await userDataAccess_.ContainsField("zeph-id");
  co_await Save();
  try {
    co_await worlds_.SaveAllWorldsToRemote(world_.UserIdentifier(), token());
  } catch (const std::exception& failure) {
    logger_.W("Something went wrong when saving all worlds to remote with message: " + std::string(failure.what()));
  }
}

/// Whoever signs in to an account whose saves stay out of reach can play neither restaurant.
Task<bool> AccountLinking::DoesCloudAnswer() {
  co_await userDataAccess_.ContainsField("zeph-id");  // reads what it could not read at the start
  co_return (co_await userDataAccess_.FetchFieldsOfUser(UserId())).has_value();
}

Task<bool> AccountLinking::PrepareToBecome(std::string userId) {
  if (!co_await DoesPlayerAgree(std::move(userId))) co_return false;
  if (!co_await DoesCloudAnswer()) co_return false;  // he may have thought about it for long
  co_return co_await SaveAndLock();
}

static AccountStanding StandingBy(const std::string& world, const PersistentStateData& state,
                                  const PersistentUniverseStateData& universe) {
  auto amountIn = [](const auto& balances, const char* currency) {
    auto balance = balances.Find(currency);
    return balance ? balance->Amount() : BigNum();
  };
  return {world, state.level, amountIn(state.persistentCurrencyData, "SC"),
          amountIn(universe.persistentCurrencyData, "HC"), universe.totalCustomerServedCount.Amount()};
}

static AccountStanding StandingIn(const JsonNode& saves) {
  PersistentUniverseStateData universe;
  if (saves["Universe"].isNull()) return {};
  std::ignore = fromJson(universe, saves["Universe"].text());  // a part that another version has written otherwise
  for (const std::string& name : std::views::reverse(universe.unlockedWorlds)) {
    if (saves[name].isNull()) continue;
    PersistentStateData state;
    std::ignore = fromJson(state, saves[name].text());
    if (state.worldOpenedBefore || name == universe.unlockedWorlds.front()) return StandingBy(name, state, universe);
  }
  return {};
}

AccountStanding AccountLinking::StandingHere() const {
  const PersistentUniverseStateData& universe = *world_.Data().UniverseStateData;
  for (const std::string& name : std::views::reverse(universe.unlockedWorlds))
    if (auto* other = worlds_.Find(name); other && other->StateData && other->StateData->worldOpenedBefore)
      return StandingBy(name, *other->StateData, universe);
  return StandingBy(world_.WorldIdentifier(), *world_.Data().StateData, universe);
}

Task<bool> AccountLinking::DoesPlayerAgree(std::string userId) {
  if (!question_) co_return true;
  std::optional<JsonNode> saves = JsonNode::object();
  if (!userId.empty()) saves = co_await userDataAccess_.FetchFieldsOfUser(std::move(userId));
  if (!saves) co_return false;
  co_return co_await question_->MayReplace(StandingHere(), StandingIn(*saves), PartingFromHere());
}

IAccountQuestion::Parting AccountLinking::PartingFromHere() const {
  using enum IAccountQuestion::Parting;
  const AuthUserInfo* user = authentication_.GetActiveUser();
  if (user && !user->IsAnonymous()) return MayReturn;
  const PersistentUniverseStateData& universe = *world_.Data().UniverseStateData;
  if (!universe.storePurchasesData.empty() || !store_.unfinished().empty() || !store_.unanswered().empty())
    return ForGoodButPurchases;
  return universe.totalCustomerServedCount.Amount() > 0 ? ForGood : NothingLost;
}

/// A restaurant that he began without the cloud may have to give way to an older one that he has there. He would leave
/// that for good, with all that he has bought in it, and nobody has asked him.
Task<bool> AccountLinking::SaveAndLock() {
  if (!co_await world_.DataSaver().SettleWithCloud()) co_return false;
  co_await Save();
  world_.DataSaver().Lock();
  FormerPlayers::Stay(preferences_);  // an earlier attempt may have come to nothing
  if (PartingFromHere() == IAccountQuestion::Parting::MayReturn)
    FormerPlayers::Remember(preferences_, world_.UserIdentifier(), UserId());
  else
    FormerPlayers::Leave(preferences_, world_.UserIdentifier(), *world_.Data().UniverseStateData);
  userDataAccess_.Lock();
  documentLock_ = {&userDataAccess_, [](IUserDataAccess* document) { document->Unlock(); }};
  co_return true;
}

void AccountLinking::Unlock() {
  if (!std::exchange(documentLock_, {})) return;
  world_.DataSaver().Unlock();
  world_.DataSaver().AsyncSaveData().forget();  // what was refused meanwhile
}

Task<bool> AccountLinking::SignInTo(AuthCredential credential) {
  if (co_await authentication_.SignInWithWithCredential(token(), std::move(credential)) == TaskResult::Success)
    co_return true;
  logger_.I("Sign in with credentials failed.");
  co_return false;
}

/// With the account's saves on the device, the new session has them even if the cloud is silent by then.
Task<> AccountLinking::EnterAccount() {
  co_await userDataAccess_.EnsureLoggedInUser(token());
  co_await userDataAccess_.WaitForStateChange(token());
  logger_.I("Connected to facebook, trying to load all persistent data.");
  co_await TakeSaves(worlds_.LoadAndSaveDataAfterFacebookConnection(playerId_.ZephID(), token()));
}

void AccountLinking::Initialize() {
  if (AccountSwitch::AwaitsSaves(preferences_, UserId())) FinishEntering().forget();
}

/// The last session ended before that was done. This one has begun with what its start found in the cloud, unless it is
/// still that of the account which is being left.
Task<> AccountLinking::FinishEntering() {
  While busy(isBusy_);  // nobody signs in to another one meanwhile
  co_await when([this] { return world_.LoadingComplete(); });
  if (world_.UserIdentifier() != playerId_.ZephID()) co_return;
  co_await TakeSaves(worlds_.LoadOtherWorldsFromRemote(token()));
}

/// Under an id that was made up for want of the account's own, the next start would not find them.
Task<> AccountLinking::TakeSaves(Task<> coming) {
  try {
    co_await std::move(coming);
    logger_.I("After facebook connection, loaded and saved remote data.");
    if (playerId_.IsKnownToCloud()) AccountSwitch::SavesHaveCome(preferences_);
  } catch (const std::exception& failure) {
    logger_.E("After Facebook connection, couldn't load or save remote data: {0}", {failure.what()},
              std::current_exception());
  }
}

class AccountLinkingInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override { container.bind<AccountLinking>().andInterfaces(); }

 private:
  DESCRIBED(AccountLinkingInstaller);
};

FIELDS(AccountLinkingInstaller)

}  // namespace ladle::world
