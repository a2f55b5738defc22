/*
 * Checks which tags the push service holds after a player pauses, quits or enters a world, and how
 * their values are worked out. The first tests play a whole game and read the tags from the local
 * service. The later ones drive single notifiers, with the fixture itself standing in as the push
 * interface and keeping the tags in a map. There a notifier is first told about events and writes
 * its tag only when disposed of or asked to, so the map is read after that call.
 */
#include <set>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/host/host.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/online/push/tags/event_notifiers.hpp"
#include "game/online/push/zeph_push.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"
#include "services/push/local_push_service.hpp"
#include "support/running_game.hpp"
#include "support/test_world.hpp"

namespace ladle::world {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

// Runs a tenth of a second before reading, so that what a pause has just set off can reach the
// service.
const PushService::Values& Tags(RunningGame& game) {
  game.Do("run 0.1");
  return game.driver().host().container().get<LocalPushService>().known().tags;
}

TEST(PushTags, SayAtEachPauseHowLongHeEarnsAndWhatHeCouldBuy) {
  RunningGame game({.locale = "de"});
  auto afterAPause = [&game] {
    game.Do("put-away 1");
    return Tags(game);
  };
  EXPECT_THAT(Tags(game), IsEmpty());
  // With an empty purse nothing can be bought, so the pause leaves Idle alone.
  game.Do("console add-gold -" + game.Balance("SC").text());
  EXPECT_THAT(afterAPause(), ElementsAre(Pair("Idle", "2")));

  game.Do("console add-gold 1e30");
  game.Do("console hire-manager 600 8");
  // The last argument of hire-manager comes back as the Idle value, and the upgrade is named in
  // the player's language, here German.
  EXPECT_THAT(afterAPause(), ElementsAre(Pair("Idle", "8"), Pair("NotUpgraded", "VIP-Tisch")));
  game.Do("console purchase-vip-table");
  EXPECT_THAT(afterAPause(), ElementsAre(Pair("Idle", "8"), Pair("NotUpgraded", "Koch"))) << "it is being built";

  game.Do("console add-gold -" + game.Balance("SC").text());
  // NotUpgraded was set at the pause before, so this also checks that a tag which no longer
  // applies is taken away and not merely left unsent.
  EXPECT_THAT(afterAPause(), ElementsAre(Pair("Idle", "8")));
}

TEST(PushTags, CallHimBackForEventsWhenHeLeavesAndGoWhenAWorldStarts) {
  RunningGame game({.calendar = Calendar::On});
  game.Do("console trigger-event-world");
  game.Do("console hurry-event-worlds");
  game.Do("run 5");
  game.driver().clock().sleep(
      std::chrono::minutes(210));  // of the 24 hours that were announced, 20 and a half are left
  game.Do("run 1");
  // Tags set by hand that the notifiers must not leave behind: the last check of this test allows
  // no key but NotUpgraded.
  game.Get<PushService>().setTags({{"Chef", "1"}, {"CustomerRushEnd", "1"}, {"PRWorld", "1"}});
  auto& universe = game.Get<universe::IUniverseManager>();

  EXPECT_FALSE(Tags(game).contains("WorldEvent"));
  game.Do("put-away 1");  // where the device may end the game without a word
  // The 20 and a half hours left are given as 21, the next whole hour.
  EXPECT_THAT(Tags(game), testing::IsSupersetOf({Pair("WorldEvent", "21")}));
  EXPECT_TRUE(Tags(game).contains("WeeklyEventStart"));

  // Unloading a world is not yet a start, so the calls back to the events have to stay.
  universe.UnloadWorld("USWorld").forget();
  EXPECT_THAT(Tags(game), testing::IsSupersetOf({Pair("WorldEvent", "21")}));
  EXPECT_TRUE(Tags(game).contains("WeeklyEventStart"));

  universe.LoadWorld("USWorld").forget();
  game.Do("run 5");
  universe.SetActiveWorld("USWorld");
  // Each also accepts an empty map, so NotUpgraded may be there but need not be; the event tags
  // must be gone.
  EXPECT_THAT(Tags(game), testing::Each(testing::Key("NotUpgraded")));
}

TEST(PushTags, GetThroughWhenHeQuits) {
  RunningGame game({.calendar = Calendar::On});
  game.Do("console add-gold 1e30");
  game.Do("console trigger-event-world");
  game.Do("console hurry-event-worlds");
  game.Do("run 5");
  game.Restart();

  // The set drops repeated names and sorts them, so the list below can be alphabetical whatever
  // the order of sending.
  std::set<std::string> written;
  for (const JsonNode& change : game.Get<LocalPushService>().posted())
    for (const JsonNode& tag : change.items())
      if (!tag.text().empty()) written.emplace(tag.name());
  EXPECT_THAT(written, ElementsAre("Idle", "NotUpgraded", "WeeklyEventStart", "WorldEvent"));
}

// Is its own push interface: it binds itself in the container before Start, so the push system
// built there writes into the tags below. The zone of two hours makes local and universal time
// differ, which shows up any mix of the two.
struct EventTags : testing::Test, TestWorld, zeph::IZephPush {
  EventTags() {
    container.bindInstance<IZephPush>(*this);
    container.bind<QuorPushSystem>();
    Start();
    clock.setZone(2h);
  }
  // Keeps the current UTC date and sets the hour by local time: 15:20 in a zone of +2 becomes
  // 13:20 UTC.
  void SetLocalTime(Utc::duration time) { clock.setUtc(floor<std::chrono::days>(clock.utc()) + time - clock.zone()); }

  Task<bool> SetExternalUserId(std::string) override { std::terminate(); }
  void InitializePush(std::string) override {}
  void DeleteTag(std::string key) override { tags.erase(key); }
  // As with a standard map, merge keeps a value that is already there; a key has to be deleted
  // before a new value can take its place.
  void SendTags(Values sent) override { tags.merge(sent); }
  Subscription RegisterToOnOpenedFromNotification(std::function<void(const std::string&)>) override { return {}; }
  Subscription RegisterToInAppMessageButton(std::string, std::function<void()>) override { return {}; }
  void AddTriggers(Values) override {}
  void SetSubscription(bool) override {}

  VirtualClock& clock = static_cast<VirtualClock&>(loop.clock());
  Values tags;
};

TEST_F(EventTags, AnEventWorldCallsNobodyBeforeTen) {
  using enum EventWorldState;
  struct {
    EventWorldState state;
    Utc::duration leaves, remaining;
    // Hours from leaving until the call, as the next whole number above, or empty for no call.
    // Leaving at 23:30 with 30 minutes to go ends at midnight, so the call waits for 10:00, 10.5
    // hours away, giving 11. From 8:00, 23 hours end at 7:00, so it waits until 10:00, exactly 26
    // hours away, giving 27.
    std::string tag;
  } cases[] = {{VisibleTimer, 15h + 20min, 2h + 30min, "3"},
               {VisibleTimer, 23h + 30min, 30min, "11"},
               {VisibleTimer, 8h, 23h, "27"},
               {VisibleTimer, 15h, 0h, ""},
               {SilentTimer, 15h, 1h, ""},
               {Active, 15h, 1h, ""}};
  for (auto& [state, leaves, remaining, tag] : cases) {
    tags.clear();
    SetLocalTime(leaves);
    auto notifier = container.make<PushEventWorldsNotifierSystem>();
    // The world is visible first in each case, so the silent and active ones check that an
    // announced call is withdrawn. The idle report of another world must not withdraw it.
    notifier->EventWorldStateChanged("PRWorld", VisibleTimer);
    notifier->EventWorldStateChanged("PRWorld", state);
    notifier->EventWorldStateChanged("AnotherWorld", Idle);
    notifier->SetRemainingTime(remaining);
    notifier->Dispose();
    // Indexing creates an empty text for a missing key, so the cases without a call need no branch
    // of their own.
    EXPECT_EQ(tags["WorldEvent"], tag);
  }
}

TEST_F(EventTags, OnlyARushThatIsStillToBeginCounts) {
  using enum WeeklyEventType;
  auto notifier = container.make<PushRushEventsNotifierSystem>();
  notifier->SetRushEventNotification(CookRush, clock.utc() - 20min, true);
  notifier->SetRushEventNotification(CutRush, clock.utc() + 10min, true);
  // The flag withdraws the rush announced in the line before, although the time differs. With the
  // cook rush already begun, nothing is left to announce.
  notifier->SetRushEventNotification(CutRush, clock.utc() + 1h, false);
  tags["WeeklyEventStart"] = "1";  // from a pause before that rush began
  notifier->Dispose();
  EXPECT_THAT(tags, IsEmpty());

  notifier->SetRushEventNotification(CustomerRush, clock.utc() + 77h, true);
  notifier->SetRushEventNotification(CookRush, clock.utc() + 97h, true);
  notifier->Dispose();
  // The nearer of the two rushes counts, and its exact 77 hours become 78, the next whole number.
  EXPECT_THAT(tags, ElementsAre(Pair("WeeklyEventStart", "78")));
}

TEST_F(EventTags, NobodyIsCalledToARushThatHeCannotSeeYet) {
  struct Gate final : IUIElementGate {
    void RegisterUIElement(OpenableUIElement&) override {}
    bool IsHeldBack(const std::string& identifier) const override { return identifier == "events"; }
  } gate;
  // Built by hand so that the gate can be passed in. The rush is an hour ahead and switched on, so
  // only the gate can be what keeps the tag away.
  PushRushEventsNotifierSystem notifier(Get<QuorPushSystem>(), &gate, clock);
  notifier.SetRushEventNotification(WeeklyEventType::CutRush, clock.utc() + 1h, true);
  notifier.WriteTag();
  EXPECT_THAT(tags, IsEmpty());
}

}  // namespace
}  // namespace ladle::world
