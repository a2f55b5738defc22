#pragma once
#include <string>
#include <vector>

#include "game/data/persistent_universe_state_data.hpp"

/// What weekly events are made of, as it stands in assets/weekly-events/.
namespace ladle::inline data {

struct WeeklyEvent {
  static constexpr std::size_t ThresholdCount = 3;
  static constexpr const char* RewardCurrencies[] = {"SC", "HC", "DT", "BT"};

  WeeklyEventType eventType = WeeklyEventType::CustomerRush;
  // Of a rush
  EventGoalType goalType = EventGoalType::CustomerServe;
  std::vector<EventThreshold> thresholds;
  std::string buttonPrefabAddress;
  // Of the weekend
  std::string offerID;

  bool IsRushEvent() const { return eventType != WeeklyEventType::WeekendOffer; }
  DESCRIBED(WeeklyEvent);
};

struct WeeklyEventData {
  std::string name;  // that of its file, and its address
  WeeklyEvent event;
  DESCRIBED(WeeklyEventData);
};

/// The numbers of a record's rewardStates.
enum WeeklyEventRewardState { FirstState, CollectState, CompleteState };

}  // namespace ladle::inline data
