#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/news.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace events {
struct CurrencyChangedEvent;
}
inline namespace controllers {
class IDecorationProgressController;
}
inline namespace decorations {
struct SkinCluster;
}

inline namespace accessors {

/// Which looks the player has and has chosen, for the spots of all worlds; and what those of this world cost.
class DecorationAccessor final : public INewDecorationSpots {
 public:
  INJECTED(DecorationAccessor,
           (const EconomicData& economicData, const PersistentStateData& state,
            const PersistentUniverseStateData& universeState, const LevelAccessor& level,
            EconomyContextAccessor& economy, IUnlockController& unlocks, IDecorationProgressController& progress));

  // Skins
  bool IsDecorationUnlocked(const std::string& skinID) const;
  /// One without a price costs more gems than anybody has.
  CurrencyValue PriceOfDecoration(const std::string& skinID) const;
  /// Its price is 999 of anything, which says that it is not for sale.
  bool IsGiftOnly(const std::string& skinID) const;
  bool CanAffordDecoration(const std::string& skinID) const;
  /// Calls back at once, and when the balance of its price's currency changes. Never for one without a price.
  Subscription RegisterToCurrencyChange(const std::string& skinID,
                                        std::function<void(const CurrencyChangedEvent&)> callback);

  // The player's choice
  /// -1 when he has made none.
  int GetDecorationPref(const std::string& clusterID) const;
  void SetDecorationPref(const std::string& clusterID, int skinIndex);
  /// He has made none, or it is a dirty skin, or one that he does not have.
  bool GetDecorationSkinIsDirty(const SkinCluster& cluster) const;
  Subscription RegisterToDecorationChange(std::function<void()> callback) {
    return decorationChanged_.add(std::move(callback));
  }

  // Spots
  const std::vector<std::string>& DecorationSpotUnlockData() const;
  bool IsDecorationSpotUnlocked(const std::string& clusterID) const;
  static constexpr int unreachableLevel = 9999;  // of one that the content lacks
  int LevelRequirementOfDecorationPlace(const std::string& clusterID) const;
  bool CanAffordDecorationSpot(const std::string& clusterID, std::string& message) const;

  // New spots sheen until the player has looked at them
  const std::vector<std::string>& DecorationSheenData() const;
  bool IsDecorationSpotSheening(const std::string& clusterID) const;
  void SetDecorationSpotSheening(const std::string& clusterID, bool sheening);
  Subscription RegisterToNewDecorationSpot(std::function<void(bool anySheens)> callback) override;

  // The reward when nothing is dirty any more
  int RewardAmount() const;
  bool RewardClaimed() const;
  void SetClaim();

 private:
  const EconomicData& economicData_;
  const PersistentStateData& state_;
  const PersistentUniverseStateData& universeState_;
  const LevelAccessor& level_;
  EconomyContextAccessor& economy_;
  IUnlockController& unlocks_;
  IDecorationProgressController& progress_;
  Event<> decorationChanged_;
  Event<bool> newSpots_;
};

}  // namespace accessors

}  // namespace ladle::world
