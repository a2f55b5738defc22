/*
 * Plays several sessions of a game over the same saves to check that timers outlast the session
 * that registered them. The saves are plain lists owned by each test, while Game and World are
 * built and destroyed around them like a start and an end of the program. A world's manager writes
 * its timers through the saver, runs them on the world's own timeline or on the one shared by all
 * worlds, and asks its listener to realise those that are due. A timer leaves the save when a
 * listener agrees.
 */
#include "game/world_core/timelines/persistent_timers.hpp"

#include <gmock/gmock.h>

#include "game/world_core/timelines/event_timeline_system.hpp"
#include "kernel/clock.hpp"
#include "kernel/random.hpp"
#include "support/recording_logger.hpp"

using namespace ladle;
using namespace ladle::world;
using namespace std::chrono_literals;
using testing::ElementsAre;
using TimelineEventSystem::TimerStopPurpose;

namespace {

using Save = std::vector<EventInfo>;

/// The save of one world, and the one that all share.
struct Saver final : IPersistentEventSaver {
  // Keeps references, not copies: the lists belong to the test and must outlive the worlds that
  // write to them.
  Saver(Save& own, Save& shared) : own(own), shared(shared) {}
  Save& saveOf(bool isUniversal) const { return isUniversal ? shared : own; }

  void AddToPersistentData(const EventInfo& info) override { saveOf(info.IsUniversal).push_back(info); }
  // Removing a timer that isn't there changes nothing.
  void RemoveFromPersistentData(const std::string& identifier, bool isUniversal) override {
    std::erase_if(saveOf(isUniversal), [&](auto& info) { return info.Identifier == identifier; });
  }
  std::vector<EventInfo> GetSavedTimers() const override {
    Save all = own;
    all.insert(all.end(), shared.begin(), shared.end());
    return all;
  }
  // Goes through the increase with the sign turned, so an unknown timer throws here too.
  void ReduceEventTime(const std::string& identifier, Utc::duration amount) override {
    IncreaseEventTime(identifier, -amount);
  }
  // Moves the first match and stops, looking in the world's own save before the shared one. If
  // both hold the same identifier, the shared one stays as it was.
  void IncreaseEventTime(const std::string& identifier, Utc::duration amount) override {
    for (Save* save : {&own, &shared})
      for (auto& info : *save)
        if (info.Identifier == identifier) return void(info.InvocationTime += amount);
    throw std::invalid_argument("there is no timer " + identifier);
  }
  void PostponeEvent(const std::string& identifier, Utc::duration amount) override {
    IncreaseEventTime(identifier, amount);
  }
  Save &own, &shared;
};

/// Everything that belongs to the player's presence: it ends when he closes the game.
struct Game {
  // The order of the members counts: the shared timeline is made from the clock, logger and random
  // source above it, and the universal timers refer to that timeline.
  Loop loop;
  VirtualClock& clock = static_cast<VirtualClock&>(loop.clock());
  RecordingLogger logger;
  Random random{1};
  Owned<TimelineEventSystem::TimelineSystem> shared = timeline();
  UniversalTimers universal{*shared};

  explicit Game(Utc now) : loop(std::make_unique<VirtualClock>(now)) {}
  // Moves the clock in one jump without running the loop, as opposed to loop.run(), which passes
  // the time frame by frame.
  void Sleep(Utc::duration time) {
    clock.sleep(time);
    clock.tick();
  }
  // Makes a new timeline at each call: one for the game, which the universal timers use, and one
  // for each world.
  Owned<TimelineEventSystem::TimelineSystem> timeline() {
    return makeOwned<TimelineEventSystem::TimelineSystem>(clock, random, logger, nullptr);
  }
};

struct World final : IPersistentEventRealizer {
  Saver saver;
  Owned<TimelineEventSystem::TimelineSystem> timeline;
  PersistentTimelineEventManager manager;
  std::vector<std::string> done;
  bool agrees = true;

  World(Game& game, Save& own, Save& shared)
      : saver(own, shared),
        timeline(game.timeline()),
        manager(game.clock, game.logger, saver, *timeline, game.universal) {
    // The listener must be registered before Initialize(), which already realises timers that fell
    // due while the game was closed. Otherwise there would be nobody to ask.
    manager.RegisterListener(*this);
    manager.Initialize();
  }
  // Disposes of the manager while the saver and the timeline it refers to still exist.
  ~World() override { manager.Dispose(); }
  // Notes the timer even when declining, so done lists who was asked for, not what was accepted.
  bool RealizeEvent(const EventInfo& info) override {
    done.push_back(info.Identifier);
    return agrees;
  }
};

const Utc morning = VirtualClock().utc();

}  // namespace

// Three sessions share one save. The timer of 0 seconds is realised inside its registration and
// leaves no entry, so two of three remain.
TEST(PersistentTimers, GoOnWhileTheGameIsClosed) {
  Save own, shared;
  {
    Game game(morning);
    World world(game, own, shared);
    world.manager.RegisterPersistentEvent("bun@1", 30min, "bun", "Product");
    world.manager.RegisterPersistentEvent("3@3", 2h, "3", "Table");
    world.manager.RegisterPersistentEvent("now@1", 0s, "now", "Product");
    EXPECT_THAT(world.done, ElementsAre("now@1"));
    EXPECT_EQ(own.size(), 2u);
  }
  {
    // An hour later the bun, due after 30 minutes, is overdue and is realised during construction.
    // The table is due at 2 hours; less 59 minutes that is 1:01, one minute into this session,
    // which the 61 seconds of the loop reach.
    Game game(morning + 1h);
    World world(game, own, shared);
    EXPECT_THAT(world.done, ElementsAre("bun@1")) << "before the world begins";
    EXPECT_EQ(own.size(), 1u);
    world.agrees = false;
    world.manager.ReducePersistentEventTime("3@3", 59min);
    game.loop.run(61);
    EXPECT_THAT(world.done, ElementsAre("bun@1", "3@3"));
    EXPECT_EQ(own.size(), 1u) << "who declines is asked again at the next start";
  }
  // The declined timer was kept with its due time of 1:01, so at 2 hours it is overdue, is asked
  // about again and now leaves the save.
  Game game(morning + 2h);
  World world(game, own, shared);
  EXPECT_THAT(world.done, ElementsAre("3@3"));
  EXPECT_TRUE(own.empty());
}

TEST(PersistentTimers, WaitNoLongerThanTheirTimeWhenTheClockWasSetBack) {
  Save own, shared;
  {
    Game game(morning);
    World world(game, own, shared);
    world.manager.RegisterPersistentEvent("bun@1", 30min, "bun", "Product");
    world.manager.RegisterPersistentEvent("REVENUE", 30min, "REVENUE", "Revenue", {}, true);
  }
  // With the clock a day back, the saved end would be 24 hours and 30 minutes away. It is cut to
  // now plus the full length of 30 minutes. At the second start 10 minutes are left, less than the
  // length, so the end must stay where it is.
  for (auto now : {morning - 24h, morning - 24h + 20min}) {  // the second start doesn't begin anew
    Game game(now);
    World world(game, own, shared);
    EXPECT_EQ(own.at(0).InvocationTime, morning - 24h + 30min);
    EXPECT_EQ(shared.at(0).InvocationTime, morning - 24h + 30min);
  }
}

TEST(PersistentTimers, APauseMovesThemInTheSaveToo) {
  Save own, shared;
  Game game(morning);
  // Two worlds hang on the same universal timers. The pause of 5 minutes must be added to the
  // shared save once, giving 15 minutes and not 20, although both managers see it.
  World world(game, own, shared), other(game, own, shared);
  world.manager.RegisterPersistentEvent("REVENUE", 10min, "REVENUE", "Revenue", {TimerStopPurpose::OnPause}, true);
  world.manager.RegisterPersistentEvent("bun@1", 10min, "bun", "Product");
  game.universal.Pause();
  game.Sleep(5min);
  game.universal.Resume();
  // The bun names no purpose to stop for, so its end stays at 10 minutes.
  EXPECT_EQ(std::chrono::round<std::chrono::seconds>(shared.at(0).InvocationTime), morning + 15min);
  EXPECT_EQ(std::chrono::round<std::chrono::seconds>(own.at(0).InvocationTime), morning + 10min);
}

TEST(PersistentTimers, WhatIsAddedAfterItsEndInALongPauseLastsFromNowOn) {
  Game game(morning);
  Save own, shared;
  World world(game, own, shared);
  world.manager.RegisterPersistentEvent("REVENUE", 10min, "REVENUE", "Revenue", {TimerStopPurpose::OnPause}, true);
  game.universal.Pause();
  game.Sleep(2h);
  // The timer's end at 10 minutes passed during the pause. Added to that end, the 10 minutes would
  // give 0:20, long gone at 2:00, so they count from now and give 2:10.
  world.manager.IncreasePersistentEventTime("REVENUE", 10min);
  EXPECT_EQ(std::chrono::round<std::chrono::seconds>(shared.at(0).InvocationTime), morning + 2h + 10min);
}

// The first timer is due at the very moment of the pause and has been realised once when Resume()
// returns, without a frame of the loop. The second had 10 minutes left and moves from 20 to 25.
TEST(PersistentTimers, OneThatIsDueAsThePauseBeginsEndsAfterIt) {
  Save own, shared;
  Game game(morning);
  World world(game, own, shared);
  world.manager.RegisterPersistentEvent("due", 10min, "", "", {TimerStopPurpose::OnPause});
  world.manager.RegisterPersistentEvent("later", 20min, "", "", {TimerStopPurpose::OnPause});
  game.Sleep(10min);
  game.universal.Pause();
  game.Sleep(5min);
  game.universal.Resume();
  EXPECT_THAT(world.done, ElementsAre("due"));
  ASSERT_EQ(own.size(), 1u);
  EXPECT_EQ(std::chrono::round<std::chrono::seconds>(own.at(0).InvocationTime), morning + 25min);
}

// Both worlds use the key "static@5" for timers of their own, which must not disturb each other.
// The shared ones are registered by the guest, but the world that came first is asked first, so
// "REVENUE" ends up with home.
TEST(PersistentTimers, WorldsKeepTheirOwnAndRealiseSharedOnesOnce) {
  Save first, second, shared;
  Game game(morning);
  auto home = std::make_unique<World>(game, first, shared);
  World guest(game, second, shared);
  home->manager.RegisterPersistentEvent("static@5", 1min, "1", "Cook");
  guest.manager.RegisterPersistentEvent("static@5", 2min, "1", "Cook");
  guest.manager.RegisterPersistentEvent("REVENUE", 1min, "REVENUE", "Revenue", {}, true);
  guest.manager.RegisterPersistentEvent("OFFER", 3min, "OFFER", "ShopOffer", {}, true);
  game.loop.run(61);
  EXPECT_THAT(home->done, ElementsAre("static@5", "REVENUE"));
  EXPECT_THAT(guest.done, ElementsAre());
  // Once the first world declines, the next one is asked.
  home->agrees = false;
  guest.manager.RegisterPersistentEvent("GUEST_ONLY", 1s, "GUEST_ONLY", "Manager", {}, true);
  game.loop.run(2);
  EXPECT_THAT(guest.done, ElementsAre("GUEST_ONLY")) << "the first one has declined it";
  // Disposes of the first world, which may no longer be asked. At 61 + 2 + 120 = 183 seconds the
  // guest's own timer of 2 minutes and the shared one of 3 are both due, and the guest realises
  // the two.
  home = nullptr;
  game.loop.run(120);
  EXPECT_THAT(guest.done, ElementsAre("GUEST_ONLY", "static@5", "OFFER"));
  EXPECT_TRUE(first.empty() && second.empty() && shared.empty());
}
