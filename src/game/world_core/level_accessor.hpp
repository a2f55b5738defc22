#pragma once
#include <functional>
#include <string>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// Since a level began, and what the whole level takes. At the last level both are its threshold.
struct LevelProgress {
  bool isLastLevel = true;
  int inLevel = 0, ofLevel = 0;
  float Ratio() const { return float(inLevel) / float(ofLevel); }
};

/// The restaurant's level, and how far it is to the next one.
class LevelAccessor final {
 public:
  INJECTED(LevelAccessor,
           (const EconomicData& economicData, const PersistentStateData& state, EconomyContextAccessor& economy,
            const ILevelController& controller, SignalBus& signals, zeph::IZephLogger& logger));

  int Level() const;
  bool MaxLevelReached() const { return Progress().isLastLevel; }
  int TotalExperience() const;
  int ExperienceInLevel() const { return Progress().inLevel; }
  int ExperienceOfLevel() const { return Progress().ofLevel; }
  float ProgressInLevel() const { return Progress().Ratio(); }
  const std::string& ExperienceIdentifier() const;
  /// An advertisement multiplies a level's reward by this.
  int LevelRewardedAdMultiplier() const;

  Subscription RegisterToDataChange(std::function<void()> callback, InstantCall instantCall = InstantCall::No) {
    return Register(dataChanged_, std::move(callback), instantCall);
  }

 private:
  LevelProgress Progress() const;

  const EconomicData& economicData_;
  const PersistentStateData& state_;
  EconomyAccessor& experience_;
  const ILevelController& controller_;
  Event<> dataChanged_;
  Subscriptions listening_;
};

/// The stars that the restaurant has earned: it begins at star level 1 with none of them. Their currency is prestige.
class StarAccessor final {
 public:
  INJECTED(StarAccessor,
           (const EconomicData& economicData, const PersistentStateData& state, EconomyContextAccessor& economy,
            const IStarController& controller, const IVisualAccessor& visuals, const RewardAccessor& rewards,
            SignalBus& signals, zeph::IZephLogger& logger));

  int StarLevel() const;
  int MaxStarLevel() const;
  int EarnedStarCount() const { return StarLevel() - 1; }
  int MaxStarCount() const { return MaxStarLevel() - 1; }

  int TotalPrestigePoints() const;
  /// What all stars take, and how much of it there is.
  int GetMaxPrestigePoints() const;
  float MaximalProgress() const { return float(TotalPrestigePoints()) / float(GetMaxPrestigePoints()); }
  const std::string& PrestigePointsIdentifier() const;

  // Of a star, counted from 0. The first throws AccessorException when there is no such star.
  int GetThresholdOfStar(int starIndex) const;
  const CurrencyValue& GetReward(int starIndex) const;
  const std::string& GetStarRewardSpriteAddresses(int starIndex) const;
  const std::string& GetNextWorldSpriteAddress() const;

  Subscription RegisterToDataChange(std::function<void()> callback, InstantCall instantCall = InstantCall::No) {
    return Register(dataChanged_, std::move(callback), instantCall);
  }

 private:
  const EconomicData& economicData_;
  const PersistentStateData& state_;
  EconomyAccessor& prestige_;
  const IVisualAccessor& visuals_;
  const RewardAccessor& rewards_;
  Event<> dataChanged_;
  Subscriptions listening_;
};

/// The experience that a served dish brings.
class XPEarningAccessor final {
 public:
  INJECTED(XPEarningAccessor, (const EconomicData& economicData));
  const std::string& OrderFoodXP() const;
  const std::string& DeliveryFoodXP() const;
  const std::string& VipFoodXP() const;

 private:
  const XPEarnings& earnings_;
};

}  // namespace ladle::world::inline accessors
