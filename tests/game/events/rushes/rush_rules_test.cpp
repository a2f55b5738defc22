#include <gmock/gmock.h>

#include "foundation/logging/debug_logger.hpp"
#include "game/events/rushes/threshold_system.hpp"
#include "game/events/rushes/weekly_events_controllers.hpp"
#include "kernel/console.hpp"

namespace ladle::world {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
constexpr auto cut = WeeklyEventType::CutRush;

struct RushRules : testing::Test {
  RushRules() { WeeklyEventsController(state).AddEventData(cut); }

  const std::vector<EventThreshold> goals{{25, {}}, {60, {}}, {120, {}}};
  PersistentUniverseStateData state;
  zeph::DebugLogger logger;
  std::vector<std::string> logged;
  Subscription log = console::listen([this](auto, std::string_view text) { logged.emplace_back(text); });
  WeeklyRushEventsController rushes{state, logger};
};

TEST_F(RushRules, BarsAndRewardsFollowTheScore) {
  struct Step {
    int add, score, whole, toNext;
    std::vector<int> states;
  };
  for (const Step& step :
       {Step{24, 24, 31, 96, {0, 0, 0}}, Step{16, 40, 47, 42, {1, 0, 0}}, Step{19, 59, 65, 97, {1, 0, 0}},
        Step{31, 90, 83, 50, {1, 1, 0}}, Step{99, 120, 100, 100, {1, 1, 1}}}) {
    EXPECT_EQ(rushes.IncreaseScore(cut, goals, step.add), step.score == 120);
    EXPECT_EQ(rushes.GetScore(cut), step.score);
    EXPECT_EQ(rushes.GetRewardStates(cut), step.states);
    const int current = rushes.GetCurrentThreshold(cut, goals).index;
    EXPECT_EQ(WeeklyEventsThresholdSystem::CalculateFillbarPercent(goals, current, step.score), step.whole);
    EXPECT_EQ(WeeklyEventsThresholdSystem::CalculateThresholdsPercent(goals, current, step.score), step.toNext);
  }
  EXPECT_FALSE(rushes.SetRewardState(cut, 2));
  EXPECT_FALSE(rushes.SetRewardState(cut, 0));
  EXPECT_TRUE(rushes.SetRewardState(cut, 1)) << "that was the last";
  EXPECT_THAT(logged, ElementsAre());
}

TEST_F(RushRules, WhatIsNotThereIsLoggedAndChangesNothing) {
  EXPECT_FALSE(rushes.SetRewardState(cut, 0));
  EXPECT_FALSE(rushes.IncreaseScore(WeeklyEventType::CookRush, goals, 500));
  EXPECT_THAT(rushes.GetRewardStates(cut), ElementsAre(0, 0, 0));
  EXPECT_THAT(logged, ElementsAre(HasSubstr("SetRewardStates() couldn't"), HasSubstr("Event type: 2")));
}

}  // namespace
}  // namespace ladle::world
