#include "game/world_core/controllers/level_controller.hpp"

#include <algorithm>
#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "services/crashes/crash_reports.hpp"
#include "services/online/analytics.hpp"

namespace ladle::world {
namespace {

/// How many thresholds an amount has reached; they ascend.
int countReached(const std::vector<int>& thresholds, int amount) {
  return int(std::upper_bound(thresholds.begin(), thresholds.end(), amount) - thresholds.begin());
}

template <class Controller>
std::shared_ptr<const PersistentCurrencyData> findBalance(const PersistentStateData& state,
                                                          const std::string& identifier, zeph::IZephLogger& logger) {
  if (auto found = state.persistentCurrencyData.Find(identifier)) return found;
  std::string text = std::string(classOf<Controller>().name) + ": the currency identifier for level \"" + identifier +
                     "\" is invalid.";
  logger.E(text);
  throw std::runtime_error(text);
}

}  // namespace

// Levels

LevelController::LevelController(const EconomicData& economicData, PersistentStateData& state, SignalBus& signals,
                                 zeph::IAnalyticsManager& analytics, CrashReporter& crashes, zeph::IZephLogger& logger)
    : economicData_(economicData),
      state_(state),
      experience_(findBalance<LevelController>(state, GetIdentifierForLevelCurrency(), logger)),
      signals_(signals),
      analytics_(analytics),
      crashes_(crashes),
      logger_(logger) {
  analytics_.SetUserLevel(state_.level);
}

int LevelController::CalculateTargetLevel(int experienceAmount) const {
  return countReached(economicData_.levelThresholds, experienceAmount);
}
const std::string& LevelController::GetIdentifierForLevelCurrency() const {
  return economicData_.currencyDefinitionData.levelSystemCurrency;
}

void LevelController::RecalculateLevel() {
  int target = CalculateTargetLevel(experience_->Amount().ToInt());
  for (int current = state_.level; current < target; ++current) {
    state_.level = current + 1;
    crashes_.setKey("Level", std::to_string(state_.level));
    signals_.fire(LevelUpEvent{current, current + 1});
    analytics_.SetUserLevel(state_.level);
    logger_.I("Leveled up from {0} to {1}", {current, current + 1});
  }
}

// Stars

StarController::StarController(const EconomicData& economicData, PersistentStateData& state, SignalBus& signals,
                               zeph::IZephLogger& logger)
    : economicData_(economicData),
      state_(state),
      stars_(findBalance<StarController>(state, GetIdentifierForStarLevelCurrency(), logger)),
      signals_(signals),
      logger_(logger) {}

int StarController::CalculateTargetStarLevel(int experienceAmount) const {
  return countReached(economicData_.starLevelThresholds, experienceAmount);
}
const std::string& StarController::GetIdentifierForStarLevelCurrency() const {
  return economicData_.currencyDefinitionData.starSystemCurrency;
}

void StarController::RecalculateLevel() {
  int target = CalculateTargetStarLevel(stars_->Amount().ToInt());
  for (int current = state_.starLevel; current < target; ++current) {
    state_.starLevel = current + 1;
    signals_.fire(StarLevelUpEvent{current, current + 1});
    logger_.I("Star Leveled up from {0} to {1}", {current, current + 1});
  }
}

}  // namespace ladle::world
