/*
 * Sets the player's running totals of experience and prestige against the threshold lists of the
 * economic data, to tell levels, stars and progress. The totals come from currency accessors and
 * the reached level and star level from the saved state, so nothing is cached here. Changes of the
 * currency and level-up signals are joined into one event per accessor, which tells listeners to
 * read again.
 */
#include "game/world_core/level_accessor.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/interfaces/controllers/level_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

/// `level` is the one that the amount suffices for, counted from 1.
static LevelProgress progressOf(int amount, int level, const std::vector<int>& thresholds) {
  // Without thresholds the default stands: last level, with zeros for both amounts.
  if (thresholds.empty()) return {};
  // A level counted from 1 is also the index of the next threshold. With {0, 100, 250}, amount 130
  // and level 2, begin is 100 and the result 30 of 150; level 3 gives 250 of 250. The level must
  // not exceed the list's size, because begin is read before the last level is recognised.
  auto next = std::size_t(std::max(level, 1));
  int begin = thresholds[next - 1];
  if (next >= thresholds.size()) return {true, begin, begin};
  return {false, amount - begin, thresholds[next] - begin};
}

// Only logs, so the accessor is still built; an empty list passes silently.
static void checkBegin(const std::vector<int>& thresholds, std::string_view name, zeph::IZephLogger& logger) {
  if (!thresholds.empty() && thresholds[0] > 0)
    logger.E(std::string(name) + " Thresholds can not start with '{0}'. It must be '0'", {thresholds[0]});
}

// Levels

LevelAccessor::LevelAccessor(const EconomicData& economicData, const PersistentStateData& state,
                             EconomyContextAccessor& economy, const ILevelController& controller, SignalBus& signals,
                             zeph::IZephLogger& logger)
    : economicData_(economicData),
      state_(state),
      experience_(economy.Get(controller.GetIdentifierForLevelCurrency())),
      controller_(controller) {
  checkBegin(economicData.levelThresholds, "Level", logger);
  // Experience can change without a level-up, and Level() reads the saved level, so both sources
  // must be heard.
  listening_ += experience_.RegisterToDataChange([this](const CurrencyChangedEvent&) { dataChanged_(); });
  listening_ += signals.on<LevelUpEvent>([this] { dataChanged_(); });
}

// Works out the level from the experience rather than from state_.level, so it can differ from
// Level() while the two are out of step. Negative experience counts as 0.
LevelProgress LevelAccessor::Progress() const {
  int experience = std::max(TotalExperience(), 0);
  return progressOf(experience, controller_.CalculateTargetLevel(experience), economicData_.levelThresholds);
}

int LevelAccessor::Level() const {
  return state_.level;
}
int LevelAccessor::TotalExperience() const {
  return experience_.CurrentAmount().ToInt();
}
const std::string& LevelAccessor::ExperienceIdentifier() const {
  return experience_.Identifier();
}
int LevelAccessor::LevelRewardedAdMultiplier() const {
  return economicData_.levelRewardedAdMultiplier;
}

// Stars

StarAccessor::StarAccessor(const EconomicData& economicData, const PersistentStateData& state,
                           EconomyContextAccessor& economy, const IStarController& controller,
                           const IVisualAccessor& visuals, const RewardAccessor& rewards, SignalBus& signals,
                           zeph::IZephLogger& logger)
    : economicData_(economicData),
      state_(state),
      prestige_(economy.Get(controller.GetIdentifierForStarLevelCurrency())),
      visuals_(visuals),
      rewards_(rewards) {
  checkBegin(economicData.starLevelThresholds, "Star Level", logger);
  listening_ += prestige_.RegisterToDataChange([this](const CurrencyChangedEvent&) { dataChanged_(); });
  listening_ += signals.on<StarLevelUpEvent>([this] { dataChanged_(); });
}

int StarAccessor::StarLevel() const {
  return state_.starLevel;
}
int StarAccessor::MaxStarLevel() const {
  return int(economicData_.starLevelThresholds.size());
}
int StarAccessor::TotalPrestigePoints() const {
  return prestige_.CurrentAmount().ToInt();
}
// Needs at least one threshold, since back() of an empty vector is undefined.
int StarAccessor::GetMaxPrestigePoints() const {
  return economicData_.starLevelThresholds.back();
}
const std::string& StarAccessor::PrestigePointsIdentifier() const {
  return prestige_.Identifier();
}

// Entry 0 is where star level 1 begins, hence the shift by one. With {0, 50, 120}, star 0 gives
// 50, star 1 gives 120 and star 2 throws; -1 is allowed and gives the starting 0.
int StarAccessor::GetThresholdOfStar(int starIndex) const {
  if (starIndex < -1 || starIndex >= MaxStarCount())
    throw AccessorException(*this, "Invalid star index " + std::to_string(starIndex));
  return economicData_.starLevelThresholds[std::size_t(starIndex + 1)];
}
// Gives only the first currency of the reward, so that list must not be empty.
const CurrencyValue& StarAccessor::GetReward(int starIndex) const {
  return rewards_.StarLevelUpReward().at(std::size_t(starIndex)).currencyReward[0];
}
const std::string& StarAccessor::GetStarRewardSpriteAddresses(int starIndex) const {
  return OrEmpty(visuals_.GetStarRewardVisualData(std::to_string(starIndex))).imageAddress;
}
const std::string& StarAccessor::GetNextWorldSpriteAddress() const {
  return OrEmpty(visuals_.GetStarRewardVisualData("NextWorld")).imageAddress;
}

// Experience

XPEarningAccessor::XPEarningAccessor(const EconomicData& economicData) : earnings_(economicData.xpEarnings) {}

const std::string& XPEarningAccessor::OrderFoodXP() const {
  return earnings_.orderFoodXP;
}
const std::string& XPEarningAccessor::DeliveryFoodXP() const {
  return earnings_.deliveryFoodXP;
}
const std::string& XPEarningAccessor::VipFoodXP() const {
  return earnings_.vipFoodXP;
}

}  // namespace ladle::world
