#include "foundation/missions/mission_manager.hpp"

#include <gmock/gmock.h>

#include "foundation/logging/debug_logger.hpp"
#include "foundation/missions/mission_base.hpp"
#include "foundation/missions/mission_exceptions.hpp"
#include "support/printed_amounts.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::ElementsAre;

namespace {

struct Counter : MissionBase {
  GoalType GetGoalType() const override { return GoalType::Int; }
  void SetupMission() override {
    if (goal < 0) throw std::runtime_error("no goal");
    GetGoalHandle<int>().SetMissionParams(start, goal);
  }
  void OnBeginTracking() override { UpdateProgress(found); }
  void UpdateGoalOfflineMission() override { UpdateProgress(found + 7); }
  using MissionBase::UpdateProgress;
  int start = 0, goal = 10, found = 0;
};

struct Registry : testing::Test {
  bool Register(const std::string& identifier, OfflineUpdate offline = OfflineUpdate::No) {
    return manager.RegisterMission(mission, identifier, offline);
  }
  DebugLogger logger;
  MissionManager manager{logger};
  std::shared_ptr<Counter> mission = std::make_shared<Counter>();
};

}  // namespace

TEST_F(Registry, AMissionTracksToItsGoalAndIsCompletedOnce) {
  mission->start = 5;
  EXPECT_THROW(mission->Progress(), MissionNotRegisteredException);
  ASSERT_TRUE(Register("a"));
  EXPECT_EQ(mission->Progress(), -1);
  EXPECT_THROW(mission->UpdateProgress(BigNum(1)), InvalidGoalTypeException);

  std::vector<std::string> told;
  Subscriptions listening;
  listening += mission->ProgressChanged.add([&](auto&) { told.push_back("progress"); });
  listening += mission->GetGoalHandle<int>().ProgressChangedEvent.add(
      [&](auto& change) { told.push_back(std::to_string(change.achieved)); });
  listening += mission->GoalReached.add([&](auto&) { told.push_back("goal"); });
  listening += mission->CompletedEvent.add([&](auto&) { told.push_back("complete"); });
  for (int value : {-3, 6, 6, 25, 2}) {
    mission->AttemptComplete();
    mission->UpdateProgress(value);
  }
  mission->AttemptComplete();
  EXPECT_THAT(told, ElementsAre("progress", "6", "progress", "10", "goal", "complete"));
  EXPECT_FALSE(mission->IsTracking());
}

TEST_F(Registry, TheTimeAwayMayReachTheGoal) {
  mission->found = 4;
  ASSERT_TRUE(Register("a", OfflineUpdate::Yes));
  EXPECT_TRUE(mission->IsGoalAchieved());
  EXPECT_FALSE(mission->IsTracking());
}

TEST_F(Registry, RefusesWhatWouldBeAmbiguousOrUnplayable) {
  EXPECT_THROW(Register("  "), InvalidMissionIdentifierException);
  mission->goal = -1;
  EXPECT_FALSE(Register("a"));
  EXPECT_THROW(manager.GetMission("a"), InvalidMissionIdentifierException);
  mission->goal = 10;
  EXPECT_TRUE(Register("a"));
  EXPECT_THROW(Register("a"), DuplicateMissionIdentifierException);
  manager.RemoveMission("a");
  EXPECT_FALSE(mission->IsTracking());
  EXPECT_THROW(manager.RemoveMission("a"), MissionNotFoundException);
  EXPECT_THROW(Register("b"), DuplicateMissionInstanceException);
}
