/*
 * Turns the total experience and the table of thresholds into progress within one level. The
 * figures are cached, and a currency change or a LevelUpEvent renews them.
 */
#include "world_core/level_accessor.hpp"

#include <algorithm>

#include "data/economic_data.hpp"
#include "data/persistent_state_data.hpp"
#include "kernel/signals.hpp"
#include "world_core/economy_accessor.hpp"
#include "world_core/interfaces/level_controller.hpp"

namespace ladle::world {

LevelAccessor::LevelAccessor(const EconomicData& economicData, const PersistentStateData& state,
                             EconomyContextAccessor& economy, const ILevelController& controller, SignalBus& signals)
    : economicData_(economicData),
      state_(state),
      experience_(economy.Get(controller.GetIdentifierForLevelCurrency())),
      controller_(controller) {
  auto change = [this] {
    // Has to come before the event, or listeners would read the old figures.
    RecalculateData();
    dataChanged_();
  };
  listening_ += experience_.RegisterToDataChange([change](const CurrencyChangedEvent&) { change(); });
  listening_ += signals.on<LevelUpEvent>(change);
}

void LevelAccessor::RecalculateData() {
  auto& thresholds = economicData_.levelThresholds;
  int experience = std::max(TotalExperience(), 0);
  // Level n begins at thresholds[n - 1], and the lower bound of 1 keeps that index from wrapping.
  // With thresholds 0, 100, 250 and 130 experience at level 2, this gives 30 of 150.
  auto next = std::size_t(std::max(controller_.CalculateTargetLevel(experience), 1));
  maxLevelReached_ = next >= thresholds.size();
  int begin = thresholds[next - 1];
  experienceInLevel_ = maxLevelReached_ ? begin : experience - begin;
  experienceOfLevel_ = maxLevelReached_ ? begin : thresholds[next] - begin;
}

int LevelAccessor::Level() const {
  // Read from the saved state, while the progress figures follow from the experience.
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

}  // namespace ladle::world
