#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/events/world/event_world_activation_system.hpp"
#include "game/events/world/event_world_timer_key.hpp"
#include "game/events/world/event_world_triggers.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/events/world/state/event_world_controllers.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "support/test_world.hpp"

namespace ladle::world {
namespace {

using namespace std::chrono_literals;
using enum EventWorldState;
using enum EventPassRewardGroup;
using testing::ElementsAre;
using testing::IsEmpty;

/// The game's own triggers, which are for "PRWorld", and a second event world that they leave alone.
struct EventWorldCycle : testing::Test, TestWorld {
  EventWorldCycle() {
    universeData.allWorldIdentifiers.resize(2);
    universeData.allWorldIdentifiers[0].identifier = "USWorld";
    universeData.allWorldIdentifiers[1].identifier = "ItalyWorld";
    for (const char* id : {"PRWorld", "Fair"}) {
      universeData.eventWorldData.push_back({id, 48, "", ""});
      auto& pass = universeData.eventWorldPassData.emplace_back();
      auto& saved = universeState.persistentEventWorldData.Add();
      pass.worldIdentifier = saved.worldIdentifier = id;
      for (int threshold : {5, 10, 15}) {
        pass.eventWorldThresholdDatas.push_back({threshold, Pays("HC", threshold), Pays("BT", threshold)});
        saved.thresholds.Add({.threshold = threshold});
      }
    }
  }
  static EventWorldThresholdRewardData Pays(const char* currency, int amount) {
    return {"Currency", "", "", {currency, amount}, ""};
  }

  /// With one more trigger than the game has.
  void StartWith(EventWorldTrigger trigger) {
    Start();
    follower.emplace(trigger, container.signals(), Get<EventWorldActivationSystem>(), Get<EventWorldContextAccessor>(),
                     nullptr);
    const_cast<EventWorldTriggerData&>(Get<const EventWorldTriggerData>()).triggers.push_back(trigger);
  }
  void SaveAs(const std::string& id, EventWorldState saved, std::optional<Utc::duration> timeLeft) {
    auto record = universeState.persistentEventWorldData.Find(id);
    record->state = saved;
    record->triggerId = "level";
    const Utc now = loop.clock().steadyUtc();
    if (timeLeft)
      universeState.persistentUnlockTimeData.push_back(
          {EventWorldTimelineEventKeyGenerator::Generate(saved, id, "level"), id, "EventWorld", now + *timeLeft,
           now + *timeLeft - 24h});
  }
  void Pass(Utc::duration time) {
    static_cast<VirtualClock&>(loop.clock()).sleep(time);
    loop.run(1);
  }
  void Reach(int level) { container.signals().fire(LevelUpEvent{level - 1, level}); }
  EventWorldAccessor& Beach() { return Get<EventWorldContextAccessor>().Get("PRWorld"); }
  QuorEventPassAccessor& BeachPass() { return Get<QuorEventPassContextAccessor>().Get("PRWorld"); }
  std::vector<std::string> Timers() const {
    std::vector<std::string> keys;
    for (auto& timer : universeState.persistentUnlockTimeData)
      if (timer.eventName == "EventWorld") keys.push_back(timer.identifier);
    return keys;
  }
  static long Hours(Utc::duration time) { return std::chrono::round<std::chrono::hours>(time).count(); }

  std::optional<EventWorldTriggerFollower> follower;
};

TEST_F(EventWorldCycle, GoesRoundOnceFromLevelSeven) {
  Start();
  Reach(6);
  EXPECT_EQ(Beach().State(), Idle);
  Reach(7);
  EXPECT_THAT(Timers(), ElementsAre("EVENTWORLD@10@PRWorld@level"));
  for (auto [state, hours] : {std::pair{SilentTimer, 1}, {VisibleTimer, 24}, {Active, 48}}) {
    EXPECT_EQ(Hours(Beach().RemainingTime()), hours);
    Pass(hours * 1h - 10s);
    EXPECT_EQ(Beach().State(), state);
    Pass(10s);
  }
  EXPECT_EQ(Beach().State(), CollectRewards);
  EXPECT_THAT(Timers(), IsEmpty());

  BeachPass().UnlockThreshold(5);
  BeachPass().UnlockThreshold(10);
  BeachPass().ClaimReward(5, Free);
  Get<EventWorldActivationSystem>().SetIsEventVisited(true, "PRWorld");
  std::optional<EventWorldState> whenOver;
  auto over = container.signals().on<EventWorldEventOverEvent>([&] { whenOver = Beach().State(); });
  BeachPass().ClaimAllRewardsOnEventEnd();
  BeachPass().ClaimAllRewardsOnEventEnd();
  EXPECT_EQ(whenOver, Idle);
  EXPECT_EQ(Balance("HC"), 15);
  EXPECT_EQ(Balance("BT"), 0);
  EXPECT_FALSE(Get<EventWorldActivationSystem>().GetIsEventVisited("PRWorld"));
  Reach(8);
  EXPECT_EQ(Beach().State(), Idle);
}

TEST_F(EventWorldCycle, ItsEndCountsWhatWasReachedAndPaysWhatWaits) {
  SaveAs("PRWorld", Active, 1h);
  auto record = universeState.persistentEventWorldData.Find("PRWorld");
  record->missionsReached = 12;
  record->missionPrizes = {{"HC", 50}, {"BT", 3}};
  Start();
  loop.run(1);
  EXPECT_EQ(BeachPass().CurrentSurpassedThresholdCount(), 0);
  Pass(1h);
  EXPECT_EQ(BeachPass().CurrentSurpassedThresholdCount(), 2);
  BeachPass().ClaimAllRewardsOnEventEnd();
  BeachPass().ClaimAllRewardsOnEventEnd();
  EXPECT_EQ(Balance("HC"), 5 + 10 + 50);
  EXPECT_EQ(Balance("BT"), 3);
}

TEST_F(EventWorldCycle, ItsLastHalfHourSellsAPassOnlyForWhatIsReached) {
  SaveAs("PRWorld", Active, 31min);
  Start();
  loop.run(1);
  EXPECT_TRUE(BeachPass().IsOnSale());
  Pass(2min);
  EXPECT_FALSE(BeachPass().IsOnSale());
  BeachPass().UnlockThreshold(5);
  EXPECT_TRUE(BeachPass().IsOnSale());
}

TEST_F(EventWorldCycle, DoesNotPassWhileTheTutorialsKeepItOutOfSight) {
  struct Gate final : IUIElementGate {
    void RegisterUIElement(OpenableUIElement&) override {}
    bool IsHeldBack(const std::string& identifier) const override { return isClosed && identifier == "events"; }
    bool isClosed = true;
  } gate;
  container.bindInstance<IUIElementGate>(gate);
  Start();
  Reach(7);
  EXPECT_EQ(Beach().State(), Idle);
  gate.isClosed = false;
  container.signals().fire(TutorialCompleteEvent{"T_Map"});
  EXPECT_EQ(Beach().State(), Idle) << "the restaurant is too young";
  state.level = 7;
  container.signals().fire(TutorialCompleteEvent{"T_Map"});
  EXPECT_THAT(Timers(), ElementsAre("EVENTWORLD@10@PRWorld@taught"));
}

TEST_F(EventWorldCycle, ARepeatingTriggerBringsItAgainWithItsPassAsItWas) {
  StartWith({{"EventWorldEventOverEvent", {}}, "again", "PRWorld", 72, 30, false});
  Reach(7);
  BeachPass().UnlockThreshold(5);
  BeachPass().ActivateEventPass();
  for (int round = 0; round < 2; ++round) {
    for (auto time : {72h, 24h, 48h}) Pass(time);
    ASSERT_EQ(Beach().State(), CollectRewards);
    BeachPass().ClaimAllRewardsOnEventEnd();
    EXPECT_THAT(Timers(), ElementsAre("EVENTWORLD@10@PRWorld@again"));
  }
  Pass(72h);
  EXPECT_EQ(Hours(Beach().RemainingTime()), 24) << "30 hours are cut";
  EXPECT_EQ(Balance("HC"), 5);
  EXPECT_EQ(Balance("BT"), 5);
}

TEST_F(EventWorldCycle, TheTimerOfACycleThatWasBegunAnewMovesNothing) {
  StartWith({{"TriggerEventWorldDueToAppUpdateEvent", {}}, "anew", "PRWorld", 0, 1, false});
  auto begin = [this] {
    container.signals().fire(TriggerEventWorldDueToAppUpdateEvent{});
    for (auto time : {1h, 1h}) Pass(time);
  };
  universeState.eventWorldTriggerStartedBefore = true;
  begin();
  Pass(40h);
  begin();
  EXPECT_THAT(Timers(), ElementsAre("EVENTWORLD@30@PRWorld@anew"));
  Pass(47h);
  EXPECT_EQ(Beach().State(), Active);
}

TEST_F(EventWorldCycle, WhatFellDueWhileClosedMovesOneStepAndTheOthersCountOn) {
  SaveAs("PRWorld", SilentTimer, -100h);
  SaveAs("Fair", Active, 5h);
  Start();
  loop.run(1);
  EXPECT_EQ(Beach().State(), VisibleTimer);
  EXPECT_EQ(Hours(Beach().RemainingTime()), 24);
  EXPECT_EQ(Hours(Get<EventWorldContextAccessor>().Get("Fair").RemainingTime()), 5);
}

TEST_F(EventWorldCycle, AClockThatIsSetBackMakesNoStateLongerThanItIs) {
  SaveAs("PRWorld", VisibleTimer, 500h);
  Start();
  loop.run(1);
  EXPECT_EQ(Hours(Beach().RemainingTime()), 24);
  static_cast<VirtualClock&>(loop.clock()).setUtc(loop.clock().utc() - 100h);
  loop.run(1);
  EXPECT_EQ(Hours(Beach().RemainingTime()), 24);
  Pass(24h);
  EXPECT_EQ(Beach().State(), Active);
}

TEST_F(EventWorldCycle, AStateThatHasLostItsTimerGetsANewOne) {
  SaveAs("PRWorld", Active, {});
  Start();
  loop.run(1);
  Pass(48h);
  EXPECT_EQ(Beach().State(), CollectRewards);
}

TEST_F(EventWorldCycle, AnUnknownTriggerOrWorldChangesNothing) {
  Start();
  EXPECT_THROW(Get<EventWorldActivationSystem>().TriggerEventWorld("PRWorld", "nobody's"), std::invalid_argument);
  EXPECT_THROW(Get<EventWorldActivationSystem>().TriggerEventWorld("Moon", "level"), EventWorldMissingWorldIdException);
  EXPECT_THROW(BeachPass().ClaimReward(7, Free), EventWorldMissingThresholdException);
  EXPECT_EQ(Beach().State(), Idle);
  EXPECT_THAT(Timers(), IsEmpty());
  EXPECT_FALSE(universeState.eventWorldTriggerStartedBefore);
}

struct Update {
  const char* world;
  int missions;
  EventWorldState expected;
};
struct EventWorldAfterUpdate : EventWorldCycle, testing::WithParamInterface<Update> {};

TEST_P(EventWorldAfterUpdate, BeginsForWhoIsPastTheStart) {
  universeState.shouldTriggerInitialEventDueToGameUpdate = true;
  identifier.worldIdentifier = GetParam().world;
  for (int i = 0; i < GetParam().missions; ++i) state.persistentMissionData.completedMissions.Add(std::to_string(i));
  Start();
  EXPECT_EQ(Beach().State(), GetParam().expected);
  EXPECT_EQ(universeState.shouldTriggerInitialEventDueToGameUpdate, GetParam().expected == Idle);
}
INSTANTIATE_TEST_SUITE_P(, EventWorldAfterUpdate,
                         testing::Values(Update{"USWorld", 29, Idle}, Update{"USWorld", 30, SilentTimer},
                                         Update{"ItalyWorld", 0, SilentTimer}));

TEST(EventWorldTimerKey, IsToldFromOthers) {
  using Keys = EventWorldTimelineEventKeyGenerator;
  for (auto* key : {"bun@1", "EVENTWORLD@ten@w@t", "EVENTWORLD@10x@w@t", "EVENTWORLD@10@w@t@u", "eventworld@10@w@t"})
    EXPECT_FALSE(Keys::IsValidEventWorldTimelineEventKey(key)) << key;
  EXPECT_EQ(Keys::DecipherEventKey("EVENTWORLD@30@w@").state, Active);
}

}  // namespace
}  // namespace ladle::world
