#pragma once
#include <memory>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/player_profile.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"
#include "services/online/authentication.hpp"
#include "services/store/store.hpp"

namespace ladle::universe {
class IWorldManager;
}
namespace ladle::world::inline accessors {
class WorldInfoLoaderAccessor;
}  // namespace ladle::world::inline accessors

namespace ladle::world {

/// How far a player has come, in the words of his restaurants.
struct AccountStanding {
  std::string world;  // the newest that he has opened; empty when he has no save
  int level = 1;
  zeph::BigNum coins, gems, guests;
};

/// Has the player agree once more before another account's restaurants, or a new one, take the place of his.
class IAccountQuestion {
 public:
  /// An account without an identity can never be signed in to again. What was paid for there comes along. Where nobody
  /// was served yet, nothing is lost.
  enum class Parting { ForGood, ForGoodButPurchases, MayReturn, NothingLost };
  virtual ~IAccountQuestion() = default;
  virtual Task<bool> MayReplace(AccountStanding here, AccountStanding there, Parting parting) = 0;
};

enum class LinkOutcome {
  Failed,    // or the player has declined; all is as it was
  Linked,    // the identity leads to this restaurant now
  Switched,  // it led to another: the session is being reloaded
};

/// What happens when the player signs in with a social identity, on whichever screen he does it. One that is free is
/// linked to his account, and his worlds go to the cloud. One that has an account of its own makes this device that
/// account's, if he agrees: the game is saved and locked first, and then begins anew.
///
/// One attempt runs at a time. It goes on when its screen closes, and never throws.
class AccountLinking final : public Lifetime, public IInitializable {
 public:
  INJECTED(AccountLinking,
           (zeph::IAuthenticationManager & authentication, zeph::IFacebookAccess& facebook,
            zeph::ZephSignInWithAppleManager& apple, zeph::IZephIDManager& playerId, IUserDataAccess& userDataAccess,
            universe::IWorldManager& world, WorldInfoLoaderAccessor& worlds, IPlayerProfile& profile,
            IAccountQuestion* question, zeph::IAnalyticsManager& analytics, zeph::SessionReloader& sessionReloader,
            Store& store, Preferences& preferences, zeph::IZephLogger& logger));

  void Initialize() override;

  /// As the player sees it: not after he has unlinked it.
  bool IsFacebookConnected() const;
  bool IsAppleConnected() const;
  /// Whether the device has that login at all.
  bool OffersApple() const;

  Task<LinkOutcome> ConnectFacebook() { return Attempt(&AccountLinking::FacebookLogin); }
  Task<LinkOutcome> ConnectApple() { return Attempt(&AccountLinking::AppleLogin); }
  void UnlinkFacebook();
  /// For a player whom the start could not sign in; waits three seconds at most. Whether he is signed in then.
  Task<bool> SignInAnonymously();

 private:
  Task<LinkOutcome> Attempt(Task<LinkOutcome> (AccountLinking::*login)());
  Task<bool> EnsurePlayerIdInCloud();
  Task<LinkOutcome> FacebookLogin();
  Task<LinkOutcome> RealLoginOrLink();
  Task<LinkOutcome> FakeUnlinkedLogin(std::string linkedIdentity);
  Task<LinkOutcome> AppleLogin();
  /// Not valid when the player has not logged in.
  Task<zeph::AuthCredential> AskForFacebookCredential();
  Task<> TakeProfile();
  Task<> SaveAllToRemote();

  // Becoming another player
  Task<bool> Save();
  Task<bool> DoesCloudAnswer();
  /// Whether the player may become that user, or a new one. If so, the game is locked.
  Task<bool> PrepareToBecome(std::string userId);
  Task<bool> DoesPlayerAgree(std::string userId);
  IAccountQuestion::Parting PartingFromHere() const;
  AccountStanding StandingHere() const;
  Task<bool> SaveAndLock();
  Task<bool> SignInTo(zeph::AuthCredential credential);
  Task<> EnterAccount();
  Task<> FinishEntering();
  Task<> TakeSaves(Task<> coming);
  void Unlock();

  std::string UserId() const;
  void ReportConnection(int state);

  zeph::IAuthenticationManager& authentication_;
  zeph::IFacebookAccess& facebook_;
  zeph::ZephSignInWithAppleManager& apple_;
  zeph::IZephIDManager& playerId_;
  IUserDataAccess& userDataAccess_;
  universe::IWorldManager& world_;
  WorldInfoLoaderAccessor& worlds_;
  IPlayerProfile& profile_;
  IAccountQuestion* question_;
  zeph::IAnalyticsManager& analytics_;
  zeph::SessionReloader& sessionReloader_;
  Store& store_;
  Preferences& preferences_;
  zeph::IZephLogger& logger_;

  bool isBusy_ = false;
  std::shared_ptr<IUserDataAccess> documentLock_;  // the document outlives this world, and is unlocked with its end
};

}  // namespace ladle::world
