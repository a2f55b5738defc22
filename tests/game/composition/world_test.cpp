/*
 * Checks two pieces of a world's wiring: which listeners an event reaches, and which classes may
 * ask for which kinds of data. The first test fires events into one of two sibling containers,
 * compares what a listener on each has written down, then catches an event by its name as text.
 * The second fills in class descriptions by hand and puts each to every access rule.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/composition/world_installers.hpp"
#include "game/world_core/access_rules.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

// Writes down what it hears as strings, so that one list shows both which handlers ran and in what
// order. The handlers hold `this`, so it must stay where it was made while subscribed.
struct Listener {
  explicit Listener(SignalBus& bus) {
    // Lower case, to be told from "Table", which the purchase handler below takes from the event's
    // own Type.
    all += bus.on<TablePurchasedEvent>([this] { heard.push_back("table"); });
    all += bus.on<IDataChangeSignal>([this] { heard.push_back("change"); });
    all += bus.on<IPurchaseEvent>([this](const IPurchaseEvent& event) { heard.push_back(event.Type); });
    all += bus.on<ISmallerChangeSignal>(
        [this](const ISmallerChangeSignal& event) { heard.push_back(event.ChangeAmount.ToString()); });
  }
  Subscriptions all;
  std::vector<std::string> heard;
};

TEST(WorldEvents, ReachTheirFamiliesButNoOtherWorld) {
  Container universe, first(&universe), second(&universe);
  // Both get the same installer, so the second one's silence can't come from events that were
  // never installed there.
  for (Container* world : {&first, &second}) world->install<WorldEventInstaller>();
  Listener here(first.signals()), there(second.signals());

  first.signals().fireAbstract(TablePurchasedEvent{{"3@3", "3", "Table"}});
  first.signals().fireAbstract(CurrencyChangedEvent{"SC", 200, 150});
  first.signals().fireAbstract(ReadyToUnlockChangedEvent{"3@3"});
  first.signals().fire(LevelUpEvent{1, 2});
  // The purchase is heard three times: as its own type, as a data change and as a purchase. Going
  // from 200 to 150 then gives -50e0.
  EXPECT_THAT(here.heard, testing::ElementsAre("table", "change", "Table", "-50e0", "change"));
  EXPECT_THAT(there.heard, testing::IsEmpty());

  std::string seen;
  // The handler knows no C++ type here: the event is found by its full dotted name, and its field
  // by name too.
  auto named = second.signals().on("World.BixWorld.Events.RecipeUpgradeEvent", [&](const AnySignal& signal) {
    seen = signal.field("RecipeIdentifier")->to<std::string>();
  });
  second.signals().fire(RecipeUpgradeEvent{"soup", 1, 4, 3});
  EXPECT_EQ(seen, "soup");
}

TEST(AccessRules, JudgeByNameSpaceAndBases) {
  // May it have the Economy's data, the save to Write or to Read, Factories, conText accessors, those of tUtorials,
  // Controllers, Systems?
  struct Case {
    // The letters must stand in the order of the rules below, as the strings are compared whole:
    // "TUS" passes where "SUT" would fail.
    std::string_view name, space, may;
  };
  for (auto [name, space, may] : std::initializer_list<Case>{
           {"MissionHeaderUIView", "World.BixWorld.UI.MissionUI", "TUS"},
           {"Panel", "World.BixWorld.UI", "TU"},
           {"DataSaveSystem", "World.BixWorld.Systems.Concrete", "ERTUCS"},
           {"PurchaseUIView", "World.BixWorld.UI", "WTUS"},
           {"ProductAccessor", "World.BixWorld.Accessors", "ERFTUC"},
           {"LevelController", "World.BixWorld.Controllers.Concrete", "EWRTUC"},
           {"Step", "ZephPlugins.ZephTutorial.Scripts", "U"},
           {"TutorialAccessor", "", "ERFTC"},
       }) {
    // Only name and space are set, so verdicts differ by these alone. Panel and PurchaseUIView
    // share a space, yet the latter gets W and S as well, by its name.
    Class asker;
    asker.name = name;
    asker.space = space;
    std::string got;
    for (auto [letter, rule] : std::initializer_list<std::pair<char, AccessRule>>{{'E', EconomicDataLimiter},
                                                                                  {'W', ReadWriteStateDataLimiter},
                                                                                  {'R', ReadOnlyStateDataLimiter},
                                                                                  {'F', FactoryAccessLimiter},
                                                                                  {'T', ContextAccessLimiter},
                                                                                  {'U', TutorialAccessLimiter},
                                                                                  {'C', ControllerAccessLimiter},
                                                                                  {'S', SystemAccessLimiter}})
      if (rule(asker)) got += letter;
    EXPECT_EQ(got, may) << name;
  }
}

}  // namespace
