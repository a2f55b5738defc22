/*
 * Answers questions about decorations by joining three sources: prices and level requirements from
 * the economic data, choices and unlocked spots from the universe state, and the sheen of new
 * spots from this world's state. It writes nothing to them itself: changes go through the unlock
 * controller, and the claim through the progress controller. After a change of choice or sheen it
 * notifies its own subscribers. Content that is missing gets a fallback answer instead of an
 * exception.
 */
#include "game/economy/decoration/decoration_accessor.hpp"

#include "game/data/economic_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/economy/decoration/decoration_progress_controller.hpp"
#include "game/economy/decoration/skin_cluster.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/controllers/unlock_controller.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/contains.hpp"

namespace ladle::world {

DecorationAccessor::DecorationAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                       const PersistentUniverseStateData& universeState, const LevelAccessor& level,
                                       EconomyContextAccessor& economy, IUnlockController& unlocks,
                                       IDecorationProgressController& progress)
    : economicData_(economicData),
      state_(state),
      universeState_(universeState),
      level_(level),
      economy_(economy),
      unlocks_(unlocks),
      progress_(progress) {}

// Skins

bool DecorationAccessor::IsDecorationUnlocked(const std::string& skinID) const {
  return unlocks_.IsDecorationUnlocked(skinID);
}

CurrencyValue DecorationAccessor::PriceOfDecoration(const std::string& skinID) const {
  auto* skin = Find(economicData_.decorationEconomicData, skinID);
  // The fallback keeps callers free of a null check: a skin without an entry simply looks
  // unaffordable.
  return skin ? skin->unlockPrice : CurrencyValue("HC", zeph::BigNum(1, 324));
}

bool DecorationAccessor::IsGiftOnly(const std::string& skinID) const {
  // The currency is not compared, so 999 in either soft or hard currency marks a gift.
  return PriceOfDecoration(skinID).Amount() == 999;
}

bool DecorationAccessor::CanAffordDecoration(const std::string& skinID) const {
  auto* skin = Find(economicData_.decorationEconomicData, skinID);
  // Looks for the entry itself instead of using PriceOfDecoration, so a skin without one is
  // refused whatever the balance is.
  return skin && economy_.CanAfford(skin->unlockPrice);
}

Subscription DecorationAccessor::RegisterToCurrencyChange(const std::string& skinID,
                                                          std::function<void(const CurrencyChangedEvent&)> callback) {
  auto* skin = Find(economicData_.decorationEconomicData, skinID);
  // Without a price there is no currency to watch, so the caller gets an empty subscription and
  // the callback is dropped.
  if (!skin) return {};
  return economy_.Get(skin->unlockPrice.Identifier()).RegisterToDataChange(std::move(callback));
}

// The player's choice

int DecorationAccessor::GetDecorationPref(const std::string& clusterID) const {
  // The first entry for the cluster wins. The result is an index into the cluster's skins and is
  // not checked against their number here; SkinCluster::Skin does that.
  for (auto& choice : universeState_.persistentDecorationPrefsData)
    if (choice.clusterID == clusterID) return choice.skinIndex;
  return -1;
}

void DecorationAccessor::SetDecorationPref(const std::string& clusterID, int skinIndex) {
  unlocks_.SetDecorationPref(clusterID, skinIndex);
  // Fired after the controller has been given the choice, so that listeners who ask again do not
  // do so too early. It fires even when the same skin is chosen again.
  decorationChanged_();
}

bool DecorationAccessor::GetDecorationSkinIsDirty(const SkinCluster& cluster) const {
  // With no choice the index is -1, for which Skin returns null, and so the spot counts as dirty.
  // An index beyond the list, such as 5 among 3 skins, ends the same way.
  const SkinData* chosen = cluster.Skin(GetDecorationPref(cluster.clusterID));
  return !chosen || chosen->isDirty || !IsDecorationUnlocked(chosen->skinID);
}

// Spots

const std::vector<std::string>& DecorationAccessor::DecorationSpotUnlockData() const {
  return universeState_.persistentDecorationSpotUnlockData;
}
bool DecorationAccessor::IsDecorationSpotUnlocked(const std::string& clusterID) const {
  return contains(DecorationSpotUnlockData(), clusterID);
}

int DecorationAccessor::LevelRequirementOfDecorationPlace(const std::string& clusterID) const {
  auto* spot = Find(economicData_.decorationSpotEconomicData, clusterID);
  // The high fallback keeps a spot without content closed in comparisons with the player's level.
  return spot ? spot->levelRequirement : unreachableLevel;
}

// Compares levels only; no balance is looked at. The message is overwritten on success too, so it
// cannot serve as the sign of failure.
bool DecorationAccessor::CanAffordDecorationSpot(const std::string& clusterID, std::string& message) const {
  auto* spot = Find(economicData_.decorationSpotEconomicData, clusterID);
  // The required level itself is enough: at level 5 a spot that requires 5 is reached, one that
  // requires 6 is not.
  bool isReached = spot && level_.Level() >= spot->levelRequirement;
  message = isReached ? "Unlock is feasible"
            : spot    ? "Level requirement does not satisfied."
                      : "Decoration spot data was empty.";
  return isReached;
}

const std::vector<std::string>& DecorationAccessor::DecorationSheenData() const {
  return state_.persistentDecorationSpotSheenData;
}
bool DecorationAccessor::IsDecorationSpotSheening(const std::string& clusterID) const {
  return contains(DecorationSheenData(), clusterID);
}

void DecorationAccessor::SetDecorationSpotSheening(const std::string& clusterID, bool sheening) {
  unlocks_.SetDecorationSheening(clusterID, sheening);
  // Listeners get the state of all spots together, not of this one: when one of two sheening spots
  // is looked at, they are still told true.
  newSpots_(unlocks_.IsAnyDecorationSheening());
}

Subscription DecorationAccessor::RegisterToNewDecorationSpot(std::function<void(bool)> callback) {
  // The present state is passed along for the instant call, so a subscriber need not wait for the
  // next change to know where things stand.
  return Register(newSpots_, std::move(callback), InstantCall::Yes, unlocks_.IsAnyDecorationSheening());
}

// The reward

int DecorationAccessor::RewardAmount() const {
  return economicData_.decorationRewardEconomicData.rewardAmount;
}
bool DecorationAccessor::RewardClaimed() const {
  return progress_.RewardClaimed();
}
void DecorationAccessor::SetClaim() {
  progress_.SetClaim();
}

}  // namespace ladle::world
