#pragma once
#include <functional>
#include <string>

#include "game/data/forward.hpp"
#include "game/leaderboard/forward.hpp"
#include "game/world_core/interfaces/player_profile.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline accessors {

/// The player as the leaderboard shows him. It counts the guests of each table that is served, shows the world that was
/// unlocked last, and names a player who has no name. Ranks and listeners follow the score once the screen has loaded.
class LeaderboardAccessor final : public IPlayerProfile, public IInitializable, public IDisposable {
 public:
  /// How much of an id goes into a name.
  static constexpr std::size_t WORD_SUBSTRING_AMOUNT = 6;
  /// For a player without one: "chef_AB12CD".
  static std::string NameAfter(const std::string& id) { return "chef_" + id.substr(0, WORD_SUBSTRING_AMOUNT); }

  INJECTED(LeaderboardAccessor, (zeph::QuorLeaderboardManager & manager, ILeaderboardController& controller,
                                 const PersistentUniverseStateData& universeState, SignalBus& signals,
                                 zeph::IZephIDManager& ids, zeph::IAuthenticationManager& authentication));
  void Initialize() override;
  void Dispose() override;

  const PersistentLeaderboardData& LeaderboardData() const;
  /// As the ranks last heard of it.
  int Score() const { return score_; }
  void SetScore(int incrementAmount);

  /// The ranks are found as soon as both lists are there.
  void UIInitialized();

  void ChangeLeaderboardDisplayName(const std::string& name) override;
  void ChangeLeaderboardPhotoURL(const std::string& url) override;
  void ChangeFlag(int flag);
  void ChangeWorldId(const std::string& worldId);

  /// Is called at once, too.
  Subscription RegisterToScoreChange(std::function<void(int score, bool initialCall)> callback);
  /// Hears of a world that is shown since it has been unlocked.
  Subscription RegisterToWorldIDChange(std::function<void(const std::string& worldId)> callback);
  /// Hears of addresses only.
  Subscription RegisterToFacebookPicture(std::function<void(const std::string& url)> callback);
  /// Hears of whatever one of the Change operations has done.
  Subscription RegisterToProfileChange(std::function<void()> callback);

 private:
  void NameThePlayer();
  void FindRanks();

  zeph::QuorLeaderboardManager& manager_;
  ILeaderboardController& controller_;
  const PersistentUniverseStateData& universeState_;
  SignalBus& signals_;
  zeph::IZephIDManager& ids_;
  zeph::IAuthenticationManager& authentication_;

  int score_ = 0;
  bool uIInitialized_ = false;
  Event<int, bool> scoreListeners_;
  Event<const std::string&> worldIDListeners_, facebookPictureEvent_;
  Event<> profileListeners_;
  Subscriptions listening_;
  Subscription waitingForLists_;
};

}  // namespace ladle::world::inline accessors
