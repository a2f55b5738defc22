/*
 * Keeps the player's leaderboard profile current and tells listeners when it changes. Events from
 * the signal bus and calls to the Change operations go to the controller, which writes the state;
 * the accessor reads the result back through LeaderboardData. Guests are counted from Initialize
 * on, but the rank manager and the score listeners follow those counts only after UIInitialized.
 */
#include "game/leaderboard/leaderboard_accessor.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/leaderboard/leaderboard_controller.hpp"
#include "game/leaderboard/quor_leaderboard_manager.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"
#include "services/online/authentication.hpp"
#include "services/online/player_id.hpp"

namespace ladle::world {

LeaderboardAccessor::LeaderboardAccessor(zeph::QuorLeaderboardManager& manager, ILeaderboardController& controller,
                                         const PersistentUniverseStateData& universeState, SignalBus& signals,
                                         zeph::IZephIDManager& ids, zeph::IAuthenticationManager& authentication)
    : manager_(manager),
      controller_(controller),
      universeState_(universeState),
      signals_(signals),
      ids_(ids),
      authentication_(authentication) {}

void LeaderboardAccessor::Initialize() {
  // An unlocked world is told to worldIDListeners_ and not to profileListeners_; ChangeWorldId
  // does it the other way round.
  listening_ += signals_.on<WorldUnlockedEvent>([this](const WorldUnlockedEvent& event) {
    controller_.SetWorldId(event.Identifier);
    worldIDListeners_(event.Identifier);
  });
  listening_ += signals_.on<TableServedEvent>([this](const TableServedEvent& table) {
    if (table.servedCustomerCount > 0) SetScore(table.servedCustomerCount);
  });
  NameThePlayer();
}

void LeaderboardAccessor::Dispose() {
  // The handlers capture this, and the manager of the lists outlives a world, so all of them have
  // to be let go here.
  listening_ = {};
  waitingForLists_ = {};
}

const PersistentLeaderboardData& LeaderboardAccessor::LeaderboardData() const {
  return universeState_.leaderboardData;
}

// Score and ranks

void LeaderboardAccessor::SetScore(int incrementAmount) {
  // The controller has to count first, since it writes the total that is read back below. Until
  // the screen has loaded nothing else happens, and UIInitialized then catches up from the same
  // total.
  controller_.SetScore(incrementAmount);
  if (!uIInitialized_) return;
  score_ = LeaderboardData().score;
  manager_.SetScore(score_);
  scoreListeners_(score_, false);
}

void LeaderboardAccessor::UIInitialized() {
  uIInitialized_ = true;
  score_ = LeaderboardData().score;
  // The lists may come later or be there already, so FindRanks is both subscribed and called once
  // now.
  waitingForLists_ = manager_.ListLoaded().add([this] { FindRanks(); });
  FindRanks();
}

void LeaderboardAccessor::FindRanks() {
  if (!manager_.IsLeaderboardsReady()) return;
  manager_.GetRank();
  manager_.CalculateNewLocalRank(score_);
  manager_.CalculateNewGlobalRank(score_);
}

// The profile

void LeaderboardAccessor::NameThePlayer() {
  // An active user is named at each start: by the display name if Facebook is linked and the name
  // is not empty, otherwise after the user id, so that "QX81LM9042" gives "chef_QX81LM". Without a
  // user only an empty name is filled.
  if (const zeph::AuthUserInfo* user = authentication_.GetActiveUser())
    controller_.SetUserDisplayName(authentication_.IsLinkedToFacebook() && !user->profile.displayName.empty()
                                       ? user->profile.displayName
                                       : NameAfter(user->userId));
  else if (LeaderboardData().name.empty())
    controller_.SetUserDisplayName(NameAfter(ids_.ZephID()));
}

void LeaderboardAccessor::ChangeLeaderboardDisplayName(const std::string& name) {
  controller_.SetUserDisplayName(name);
  profileListeners_();
}
void LeaderboardAccessor::ChangeLeaderboardPhotoURL(const std::string& url) {
  controller_.SetUserPhotoURL(url);
  // The number of a built-in picture, such as "12", is too short to count as an address, so only
  // the profile listeners hear of it.
  if (zeph::IsPictureAddress(url)) facebookPictureEvent_(url);
  profileListeners_();
}
void LeaderboardAccessor::ChangeFlag(int flag) {
  controller_.SetFlag(flag);
  profileListeners_();
}
void LeaderboardAccessor::ChangeWorldId(const std::string& worldId) {
  controller_.SetWorldId(worldId);
  profileListeners_();
}

// Listeners

Subscription LeaderboardAccessor::RegisterToScoreChange(std::function<void(int, bool)> callback) {
  // The call comes before the move, which may leave the callback empty. It reads the state and not
  // score_, which stays 0 until UIInitialized.
  callback(LeaderboardData().score, true);
  return scoreListeners_.add(std::move(callback));
}
Subscription LeaderboardAccessor::RegisterToWorldIDChange(std::function<void(const std::string&)> callback) {
  return worldIDListeners_.add(std::move(callback));
}
Subscription LeaderboardAccessor::RegisterToFacebookPicture(std::function<void(const std::string&)> callback) {
  return facebookPictureEvent_.add(std::move(callback));
}
Subscription LeaderboardAccessor::RegisterToProfileChange(std::function<void()> callback) {
  return profileListeners_.add(std::move(callback));
}

}  // namespace ladle::world
