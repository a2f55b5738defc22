/*
 * Checks which signals an event trigger accepts and how followers wait for them. Triggers are read
 * from JSON and compared with signals fired on the fixture's bus, whose fields keep their default
 * values, so the expected answers follow from those defaults. Followers are tested over two rounds
 * of waiting and firing.
 */
#include "flow/triggers/event_trigger_follower.hpp"
#include "flow_test.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

enum class Heat { Low, High };
ENUM(Heat, Low, High)

struct DishSold {
  std::string dish = "cheeseburger";
  int count = 5;
  float share = 0.5f;
  bool isVip = true;
  Heat heat = Heat::High;
  std::optional<int> table;
  DESCRIBED(DishSold);
};
FIELDS(DishSold, dish, count, share, isVip, heat, table)
struct SoupSold : DishSold {};

struct EventTriggers : FlowTest {
  EventTriggers() { bus.declare<DishSold, SoupSold>(Audience::Optional); }
  SignalBus bus;
};

TEST_F(EventTriggers, FieldsAreComparedAsWhatTheyAre) {
  // One condition on one field; more holds further JSON members for it, and isLogged says whether
  // an error must be printed.
  struct Case {
    const char *field, *target, *more;
    bool passes, isLogged = false;
  };
  // The count is 5, so "less than or equal to 5" passes. Passing and logging are independent:
  // comparison 9 does both. The unset table and the unknown shoe fail without a word.
  const Case cases[] = {
      {"count", " 5", "'comparison': 'LessThanOrEqualTo'", true},
      {"count", "5", "'comparison': 0", false},
      {"count", "10", "'comparison': 'LessThan'", true},
      {"count", "5", "'comparison': 9", true, true},
      {"share", "0.50", "", true},
      {"share", "0,5", "", false, true},
      {"isVip", "TRUE", "'comparison': 'LessThan'", true},
      {"heat", "High", "", true},
      {"heat", "Hot", "", false, true},
      {"dish", "burger", "", false},
      {"dish", "burger", "'useRegex': true", true},
      {"dish", "^burger$", "'useRegex': true", false},
      {"dish", "(", "'useRegex': true", false, true},
      {"table", "", "", false},
      {"shoe", "", "", false},
  };
  for (const Case& one : cases) {
    const std::string text =
        std::string("{'eventType': 'DishSold', 'properties': [{'checkProperty': true, 'propertyName': '") + one.field +
        "', 'targetValue': '" + one.target + "', " + one.more + "}]}";
    EventTrigger trigger;
    ASSERT_EQ(fromJson(trigger, Quoted(text)), JsonProblems());
    int matches = 0;
    // Adds 1 for a match and 0 otherwise. The subscription ends with its round of the loop, so
    // earlier triggers are not asked again.
    Subscription all = bus.observe([&](const AnySignal& signal) { matches += trigger.Compare(signal); });
    bus.fire(DishSold{});
    // It has the same fields by inheritance but must not match, so a passing case counts 1 and not
    // 2.
    bus.fire(SoupSold{});
    EXPECT_EQ(matches, one.passes ? 1 : 0) << text;
    EXPECT_EQ(!std::exchange(errors, "").empty(), one.isLogged) << text;
  }
}

TEST_F(EventTriggers, AFollowerWaitsForTheNextMatch) {
  const EventTrigger trigger{"DishSold", {}};
  auto once = makeOwned<EventTriggerFollower>(bus, trigger, StopAfterEventCalled::Yes);
  auto always = makeOwned<EventTriggerFollower>(bus, trigger, StopAfterEventCalled::No);
  // In the first round both followers finish; in the second the one that stops after its event
  // stays waiting.
  for (bool isFirst : {true, false}) {
    auto first = once->WaitUntilEventIsCalled(), second = always->WaitUntilEventIsCalled();
    // A frame without a signal shows that waiting does not end by itself.
    loop.frame();
    EXPECT_FALSE(second.isDone());
    bus.fire(DishSold{});
    loop.frame();
    EXPECT_EQ(first.isDone(), isFirst);
    EXPECT_TRUE(second.isDone());
  }
  EXPECT_FALSE(always->Subscribe<SoupSold>([](const SoupSold&) {}).isActive());
  EXPECT_EQ(errors, "Failed to subscribe to event. Target method has parameter of type SoupSold expected DishSold\n");
}

}  // namespace
