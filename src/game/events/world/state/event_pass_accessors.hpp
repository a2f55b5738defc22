#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/data/forward.hpp"
#include "game/events/world/state/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// A ladder of thresholds, each with a reward for everybody and one for who has bought the pass. It knows nothing of
/// what is counted, paid or saved.
class ZephEventPassAccessorBase {
 public:
  virtual ~ZephEventPassAccessorBase() = default;
  virtual void UnlockThreshold(int threshold) = 0;

  Subscription RegisterToThresholdSurpassed(std::function<void(int index, int threshold)> listener) {
    return thresholdSurpassed_.add(std::move(listener));
  }
  Subscription RegisterToRewardClaimed(std::function<void(int index, int threshold, EventPassRewardGroup)> listener) {
    return rewardClaimed_.add(std::move(listener));
  }
  Subscription RegisterToPassPurchased(std::function<void()> listener) { return activated_.add(std::move(listener)); }

 protected:
  void OnThresholdSurpassed(int index, int threshold) { thresholdSurpassed_(index, threshold); }
  void OnRewardClaimed(int index, int threshold, EventPassRewardGroup group) {
    rewardClaimed_(index, threshold, group);
  }
  void OnEventPassActivated() { activated_(); }

 private:
  Event<int, int> thresholdSurpassed_;
  Event<int, int, EventPassRewardGroup> rewardClaimed_;
  Event<> activated_;
};

/// The pass of one event world, whose thresholds are numbers of completed missions. It keeps its progress from one
/// cycle to the next. Whatever takes a threshold throws EventWorldMissingThresholdException for one that it lacks.
class QuorEventPassAccessor final : public ZephEventPassAccessorBase {
 public:
  using SavedThreshold = PersistentEventWorldPassThresholdData;

  /// Throws EventWorldMissingWorldIdException unless both content and save have the pass.
  INJECTED(QuorEventPassAccessor,
           (std::string worldId, const UniverseData& universeData, const PersistentUniverseStateData& universeState,
            const EventWorldContextAccessor& events, IEventWorldPassController& controller,
            EconomyContextAccessor& economy, SignalBus& signals));

  // What there is to win
  const std::string& WorldId() const { return worldId_; }
  /// What the store calls the pass.
  const std::string& ProductId() const;
  const std::vector<EventWorldThresholdData>& ThresholdDatas() const;
  const std::vector<int>& Thresholds() const { return thresholds_; }
  int ThresholdCount() const { return int(thresholds_.size()); }
  const EventWorldThresholdRewardData& GetReward(int threshold, EventPassRewardGroup group) const;

  // How far the player has come
  int CurrentSurpassedThresholdCount() const;
  bool AllThresholdsSurpassed() const { return !GetCurrentSurpassingThresholds().second; }
  bool IsThresholdSurpassed(int threshold) const;
  /// The two that he stands between. One is absent before the first and after the last.
  std::pair<const SavedThreshold*, const SavedThreshold*> GetCurrentSurpassingThresholds() const;
  void UnlockThreshold(int threshold) override;
  /// Also for missions that he has yet to claim. The event's end counts them so.
  void UnlockWhatIsReached();
  bool IsEventPassActive() const;
  bool IsEventOpen() const;
  /// While it can still bring something: the event never comes again.
  bool IsOnSale() const;
  void ActivateEventPass();

  // Rewards
  bool IsRewardClaimed(int threshold, EventPassRewardGroup group) const;
  enum class Due { AtOnce, Later };
  /// What the pass would bring at once, or what there is to win at the thresholds ahead, free rewards too.
  std::vector<CurrencyValue> RewardsToCome(Due due) const;
  /// What he has earned and not taken, from the lowest threshold up.
  std::vector<std::pair<int, EventPassRewardGroup>> ClaimableRewards() const;
  bool HasClaimableReward() const { return !ClaimableRewards().empty(); }
  /// Pays without asking whether that is due. Only currencies can be paid; any other reward throws.
  void ClaimReward(int threshold, EventPassRewardGroup group);
  /// For missions that he has reached and not claimed, as the event world noted them when he was last there.
  const std::vector<CurrencyValue>& MissionPrizes() const;
  /// Those, and what is claimable.
  std::vector<CurrencyValue> RewardsOnEventEnd() const;
  /// Pays all that, and tells the listeners, which ends the cycle of an event that is over.
  void ClaimAllRewardsOnEventEnd();
  /// Whoever listens claims the missions themselves, which pays their prizes. Only the event world can.
  Subscription RegisterToMissionClaim(std::function<void()> listener) {
    return claimMissions_.add(std::move(listener));
  }
  Subscription RegisterToAllRewardsClaimed(std::function<void(const std::string& worldId)> listener) {
    return allRewardsClaimed_.add(std::move(listener));
  }

 private:
  const SavedThreshold& Saved(int threshold) const;

  std::string worldId_;
  const EventWorldPassData* data_;
  std::shared_ptr<const PersistentEventWorldData> saved_;
  const EventWorldContextAccessor& events_;
  IEventWorldPassController& controller_;
  EconomyContextAccessor& economy_;
  std::vector<int> thresholds_;
  Event<> claimMissions_;
  Event<const std::string&> allRewardsClaimed_;
  Subscriptions listening_;
};

/// The passes of all event worlds, in the order of the universe's data.
class QuorEventPassContextAccessor final {
 public:
  INJECTED(QuorEventPassContextAccessor, (const UniverseData& universeData, const universe::IWorldManager& world,
                                          Factory<QuorEventPassAccessor, std::string> make))
      : universeData_(universeData), world_(world), make_(make) {}

  bool IsEventWorld(const std::string& worldId) const;
  bool IsCurrentEventWorld() const;
  /// Throws EventWorldMissingWorldIdException.
  QuorEventPassAccessor& Get(const std::string& worldId);
  QuorEventPassAccessor& GetCurrent();
  std::vector<QuorEventPassAccessor*> GetAll();

 private:
  const UniverseData& universeData_;
  const universe::IWorldManager& world_;
  Factory<QuorEventPassAccessor, std::string> make_;
  std::map<std::string, Owned<QuorEventPassAccessor>> accessors_;
};

}  // namespace ladle::world::inline accessors
