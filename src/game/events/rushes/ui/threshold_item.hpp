#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/presentation/flights/forward.hpp"
#include "game/world_core/forward.hpp"

namespace ladle::world::inline ui {

class ShopInfoBox;

/// An amount of a currency, beside a CurrencyRewardVisualizer.
class WeeklyEventRewardItem final : public Component {
 public:
  /// Shows a reward in each cell, and hides those for which there is none or nothing.
  static void Fill(const std::vector<Ref<WeeklyEventRewardItem>>& cells, const std::vector<CurrencyValue>& rewards);
  void SetupReward(const CurrencyValue& reward);

 private:
  DESCRIBED(WeeklyEventRewardItem);
};

/// One goal on a rush's bar, with its prize above it.
class WeeklyEventThresholdItem final : public Component {
 public:
  void SetThresholds(const EventThreshold& threshold);
  /// A WeeklyEventRewardState.
  void SetState(int state);
  /// In a bubble, which closes by itself after a while.
  void ShowRewards(bool isShown);
  /// Pays them, and lets them fly from here.
  void CollectRewards(SingleFlightManager& flights);

 private:
  DESCRIBED(WeeklyEventThresholdItem);
  Ref<Object> firstState_, collectState_, completeState_, check_;
  Ref<Label> goalValueText_;
  Ref<ShopInfoBox> infoBox_;
  std::vector<Ref<WeeklyEventRewardItem>> rewardItems_;

  EconomyContextAccessor* economy_ = nullptr;
  std::vector<CurrencyValue> rewards_;
  WANTS(WeeklyEventThresholdItem, economy_);
};

}  // namespace ladle::world::inline ui
