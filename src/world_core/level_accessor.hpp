#pragma once
#include <functional>

#include "kernel/event.hpp"
#include "kernel/injected.hpp"

namespace ladle {
class SignalBus;
inline namespace data {
struct EconomicData;
struct PersistentStateData;
}  // namespace data
}  // namespace ladle

namespace ladle::world {

inline namespace controllers {
class ILevelController;
}

inline namespace accessors {

class EconomyAccessor;
class EconomyContextAccessor;

/// The restaurant's level, and how far it is to the next one.
class LevelAccessor final {
 public:
  INJECTED(LevelAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                           EconomyContextAccessor& economy, const ILevelController& controller, SignalBus& signals));

  int Level() const;
  bool MaxLevelReached() const { return maxLevelReached_; }
  int TotalExperience() const;
  /// Since the level began, and what the whole level takes. At the last level both are the same.
  int ExperienceInLevel() const { return experienceInLevel_; }
  int ExperienceOfLevel() const { return experienceOfLevel_; }
  float ProgressInLevel() const { return float(experienceInLevel_) / float(experienceOfLevel_); }
  const std::string& ExperienceIdentifier() const;
  /// An advertisement multiplies a level's reward by this.
  int LevelRewardedAdMultiplier() const;

  Subscription RegisterToDataChange(std::function<void()> callback) { return dataChanged_.add(std::move(callback)); }

 private:
  void RecalculateData();

  const EconomicData& economicData_;
  const PersistentStateData& state_;
  EconomyAccessor& experience_;
  const ILevelController& controller_;
  bool maxLevelReached_ = false;
  int experienceInLevel_ = 0, experienceOfLevel_ = 0;
  Event<> dataChanged_;
  Subscriptions listening_;
};

}  // namespace accessors

}  // namespace ladle::world
