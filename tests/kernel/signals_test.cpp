/*
 * Follows signals from firing to listeners, by type, by marker, by name and across parent and
 * child buses. A signal must be declared on the bus or its parent before it is used, and a
 * subscription lasts as long as the object that on() returns. Listeners append to one string, so
 * the tests check the order of delivery as well as its reach. Console output is captured, since a
 * throwing listener or an unheard signal is reported there.
 */
#include "kernel/signals.hpp"

#include <optional>
#include <stdexcept>
#include <string>
#include <tuple>

#include <gtest/gtest.h>

#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/value.hpp"

using namespace ladle;

namespace kitchen {
CLASS_SPACE("World.BixWorld.Events")
struct StarsEvent {
  int stars = 0;
  // The trailing underscore is dropped in JSON, where the field is called reason.
  std::string reason_;
  DESCRIBED(StarsEvent);
};
FIELDS(StarsEvent, stars, reason_)
}  // namespace kitchen

namespace {

struct IDataChangeSignal {};
struct IPurchaseEvent {
  std::string identifier;
};
struct LevelUpEvent {
  int level = 0;
};
struct ProductPurchasedEvent {
  using Markers = Types<IDataChangeSignal, IPurchaseEvent>;
  std::string product;
  // Builds what listeners to IPurchaseEvent receive. IDataChangeSignal has no such conversion, and
  // its listener takes no argument.
  operator IPurchaseEvent() const { return {product}; }
};

struct Signals : testing::Test {
  std::string heard, logged;
  // Collects console text for the tests, and stops when the fixture is destroyed.
  Subscription log = console::listen([this](auto, std::string_view text) { logged += text; });
  Signals() { console::setEcho(console::Echo::Off); }
  ~Signals() override { console::setEcho(console::Echo::All); }
};

TEST_F(Signals, ReachTheirTypeAndOnlyWhenFiredAbstractlyTheirMarkers) {
  SignalBus bus;
  bus.declare<ProductPurchasedEvent>();
  auto purchase = bus.on<IPurchaseEvent>([&](const IPurchaseEvent& event) { heard += "purchase " + event.identifier; });
  auto change = bus.on<IDataChangeSignal>([&] { heard += "change, "; });
  auto exact =
      bus.on<ProductPurchasedEvent>([&](const ProductPurchasedEvent& event) { heard += event.product + ", "; });
  bus.fire(ProductPurchasedEvent{"leek"});
  EXPECT_EQ(heard, "leek, ");
  heard.clear();
  bus.fireAbstract(ProductPurchasedEvent{"leek"});
  // The exact type is told first, then the markers in the order of the Markers list, although the
  // purchase listener subscribed before the others.
  EXPECT_EQ(heard, "leek, change, purchase leek");
}

TEST_F(Signals, ListenersComeLeaveFireAndThrowDuringADelivery) {
  SignalBus bus;
  bus.declare<LevelUpEvent>();
  Subscription first, late;
  first = bus.on<LevelUpEvent>([&](const LevelUpEvent& event) {
    heard += "a" + std::to_string(event.level);
    // Ending itself first keeps this listener from hearing the nested signal below and firing
    // without end.
    first.end();
    bus.fire(LevelUpEvent{2});
    late = bus.on<LevelUpEvent>([&] { heard += "late"; });
  });
  auto thrower = bus.on<LevelUpEvent>([] { throw std::runtime_error("broke"); });
  auto last = bus.on<LevelUpEvent>([&](const LevelUpEvent& event) { heard += "b" + std::to_string(event.level); });
  bus.fire(LevelUpEvent{1});
  // The nested signal is delivered in full before the first goes on, so b2 precedes b1. The late
  // listener joins during signal 1 and hears nothing until signal 3.
  EXPECT_EQ(heard, "a1b2b1");
  // The exception is logged once for each of the two deliveries and does not keep the last
  // listener from being told.
  EXPECT_EQ(logged, "while telling a listener: brokewhile telling a listener: broke");
  bus.fire(LevelUpEvent{3});
  EXPECT_EQ(heard, "a1b2b1b3late");
}

TEST_F(Signals, WorldsShareTheUniverseButDoNotHearEachOther) {
  SignalBus universe;
  universe.declare<LevelUpEvent>();
  std::optional<SignalBus> france(std::in_place, &universe), japan(std::in_place, &universe);
  france->declare<ProductPurchasedEvent>();
  japan->declare<ProductPurchasedEvent>();
  auto one = france->on<ProductPurchasedEvent>([&] { heard += "F"; });
  auto two = japan->on<ProductPurchasedEvent>([&] { heard += "J"; });
  auto three = japan->on<LevelUpEvent>([&] { heard += "!"; });
  auto all = universe.observe([&](const AnySignal& signal) { heard += signal.as<LevelUpEvent>() ? "*" : "."; });
  france->fire(ProductPurchasedEvent{});
  france->fire(LevelUpEvent{});
  // The universe's observer hears what its children fire, and before the listeners do. Purchases
  // stay in France, but the level-up is declared in the universe and so reaches Japan.
  EXPECT_EQ(heard, ".F*!");
  // A declaration in a child does not count for its parent.
  EXPECT_THROW(universe.fire(ProductPurchasedEvent{}), std::logic_error);
}

TEST_F(Signals, CanBeHeardAndReadByName) {
  SignalBus bus;
  bus.declare<kitchen::StarsEvent>();
  auto trigger = bus.on("World.BixWorld.Events.StarsEvent", [&](const AnySignal& signal) {
    heard = signal.json();
    EXPECT_EQ(signal.field("stars"), Value(3));
    EXPECT_FALSE(signal.field("moon"));
  });
  bus.fire(kitchen::StarsEvent{3, "soup"});
  EXPECT_EQ(heard, R"({"stars":3,"reason":"soup"})");
  EXPECT_THROW(std::ignore = bus.on("World.BixWorld.Events.MoonEvent", nullptr), std::logic_error);
}

TEST_F(Signals, CanBeFiredByName) {
  SignalBus universe, world(&universe);
  universe.declare<kitchen::StarsEvent>();
  universe.declare<LevelUpEvent>();
  auto listener = universe.on<kitchen::StarsEvent>(
      [&](const kitchen::StarsEvent& event) { heard += event.reason_ + std::to_string(event.stars) + " "; });
  const std::string name = "World.BixWorld.Events.StarsEvent";
  world.fire(name, R"({"stars": 3, "reason": "soup"})");
  // Fields that are left out keep their defaults, so this adds an empty reason and 0.
  world.fire(name, "{}");
  // A wrong type, an unknown field and broken text are each refused before a listener is told.
  for (const char* wrong : {R"({"stars": "many"})", R"({"moons": 1})", "{"})
    EXPECT_THROW(world.fire(name, wrong), std::invalid_argument) << wrong;
  // Declared, but without described fields there is nothing to read JSON into.
  EXPECT_THROW(world.fire(classOf<LevelUpEvent>().fullName, "{}"), std::invalid_argument) << "is not described";
  EXPECT_THROW(world.fire("MoonEvent", "{}"), std::logic_error);
  EXPECT_EQ(heard, "soup3 0 ");
}

TEST_F(Signals, AnUnheardSignalIsMentionedOnceUnlessThatIsOptional) {
  SignalBus bus;
  bus.declare<LevelUpEvent>();
  bus.declare<ProductPurchasedEvent>(Audience::Optional);
  for (int i = 0; i < 2; ++i) {
    bus.fire(LevelUpEvent{});
    bus.fire(ProductPurchasedEvent{});
  }
  // Equal first and last positions mean no more than one mention; the next check rules out that
  // there was none.
  EXPECT_EQ(logged.find("nobody listens"), logged.rfind("nobody listens"));
  EXPECT_NE(logged.find("LevelUpEvent"), std::string::npos);
}

}  // namespace
