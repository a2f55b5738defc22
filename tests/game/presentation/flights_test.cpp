/*
 * Sends currency flights through a running game and checks, at chosen moments, where their
 * elements are, what the counters show and what the balance holds. A console flight credits the
 * balance at launch, while the counter catches up as elements land, or at once when the flight
 * cannot go on. The fixture empties the coins first, so counter texts can be compared with plain
 * numbers. The seconds passed to run are matched to the pace of the flights and have to change
 * with it. A few tests need no flight and check the element split, the path and the tracker
 * directly.
 */
#include <gmock/gmock.h>

#include "engine/device/device.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/presentation/flights/duplicated_flight_sequence.hpp"
#include "game/presentation/flights/flight_element.hpp"
#include "game/presentation/flights/flight_mono.hpp"
#include "game/presentation/flights/flight_over_target_animator.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/presentation/screens_game.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/signals.hpp"
#include "support/running_game.hpp"
#include "support/second_world.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct Flights : Test {
  Flights() {
    game.Do("run 1");
    EconomyAccessor& coins = game.Get<EconomyContextAccessor>().Get("SC");
    coins.RemoveCurrency(coins.CurrentAmount());
  }
  Object& Launchers() { return game.Get<SingleFlightManager>().object(); }
  FlightMono& Launcher(const char* currency) { return *Launchers().find(currency)->get<FlightMono>(); }
  // The search starts at the launchers' parent, so it also finds elements that hang beside the
  // launchers. Inactive ones are skipped and do not count as flying.
  std::vector<FlightElement*> InTheAir() {
    return Launchers().parent()->getAllBelow<FlightElement>(Object::Inactive::Skip);
  }
  Object& Target(const char* key) { return zeph::Registrator::Get(key)->object(); }
  std::string Coins() { return game.Text("Top/Counters/Coins/Value"); }

  // Declared before the game because the game reads its path while it is constructed. It is also
  // destroyed after the game for the same reason of order.
  SecondWorld second;
  RunningGame game{{.content = {second.path()}, .tutorials = Tutorials::Off}};
};

// The balance holds the full 200 at once while the counter still reads 0. At 0.57 s all 20
// elements are under way and the nearest is close to the target, at 0.77 s some have landed, and
// by 1.57 s the counter is full and the target is back at its usual scale.
TEST_F(Flights, TheCounterClimbsAsCoinsLandOnIt) {
  game.Do("console fly SC 200");
  EXPECT_EQ(game.Balance("SC"), 200);
  EXPECT_EQ(Coins(), "0");
  game.Do("run 0.57");
  EXPECT_THAT(InTheAir(), SizeIs(20));
  float nearest = 1e9;
  for (FlightElement* coin : InTheAir())
    nearest = std::min(nearest, glm::distance(zeph::ScreenCenterOf(*Rectangle::of(coin->object())),
                                              zeph::ScreenCenterOf(*Rectangle::of(Target("SCFlightTarget")))));
  EXPECT_LT(nearest, 250);
  game.Do("run 0.2");
  EXPECT_THAT(std::stoi(Coins()), AllOf(Gt(0), Lt(200)));
  game.Do("run 0.8");
  EXPECT_EQ(Coins(), "200");
  EXPECT_THAT(InTheAir(), IsEmpty());
  EXPECT_EQ(Target("SCFlightTargetAnim").localScale().x, 1);
}

// Ten elements give four vibrations at first, as with numbers 1, 4, 7 and 10, but a later ten give
// three, so the tally runs on between flights. A flight of only three vibrates for each one.
TEST_F(Flights, EveryThirdOfManyVibratesUnlessThatIsOff) {
  auto& device = dynamic_cast<HeadlessDevice&>(game.Get<Device>());
  device.setHasHaptics(true);
  // Returns only the vibrations added by this flight, as the device keeps its whole record. The
  // 1.5 s let the elements land before the next count begins.
  auto vibrations = [&](int count) {
    std::size_t before = device.played().size();
    Launcher("SC").QueueFlight(count, zeph::BigNum(0));
    game.Do("run 1.5");
    return device.played().size() - before;
  };
  EXPECT_EQ(vibrations(10), 4);
  EXPECT_EQ(vibrations(3), 3);
  EXPECT_EQ(vibrations(10), 3);
  game.Get<SignalBus>().fire(HapticPrefEvent{false});
  EXPECT_EQ(vibrations(3), 0);
}

// The queueing order is STAR, HC, XP, SC, yet SC lands first, so rank decides and not the time of
// the call. STAR gets a prefab without a FlightElement and must cost one fault without holding up
// the rest.
TEST_F(Flights, WaitByRankAndGoOnAfterOneThatFails) {
  std::vector<std::string> landed;
  Subscriptions listening;
  // The key is captured by value because the loop variable is gone when the event comes. The
  // string is built from the first two characters, so "SCFlightTargetAnim" is noted as "SC".
  for (const char* key : {"SCFlightTargetAnim", "HCFlightTargetAnim", "XPFlightTargetAnim"})
    listening +=
        Target(key).get<FlightOverTargetAnimator>()->FlightOverEvent().add([&, key] { landed.emplace_back(key, 2); });
  ElementPrefabSettings& broken = Launcher("STAR").Settings().elementPrefabSettings;
  broken.elementPrefabOverrideType = ElementPrefabOverrideType::UseGivenPrefab;
  broken.flightElement = "screens/kit/card.json";
  for (const char* currency : {"STAR", "HC", "XP", "SC"}) Launcher(currency).QueueFlight(1, zeph::BigNum(1));
  game.Do("run 2");
  EXPECT_THAT(landed, ElementsAre("SC", "HC", "XP"));
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("has no FlightElement")));
}

TEST_F(Flights, NoCounterStaysBehind) {
  game.Do("console fly SC 100");
  game.Do("console fly SC 100");
  game.Do("run 2");
  EXPECT_EQ(Coins(), "200");

  // Withholds 50 for five landings that do not come, so the counter drops from 200 to 150. After
  // 4.2 s it must have given up waiting and show the balance again.
  Launcher("SC").EconomyViewUIUpdate(5, 50);  // and nothing follows
  EXPECT_EQ(Coins(), "150");
  game.Do("run 4.2");
  EXPECT_EQ(Coins(), "200");

  // Counts at both extremes, none and 5000, with an empty burst. QueueFlight does not touch the
  // balance, so whatever the counter withholds for these flights has to be released and 200 shown
  // again.
  Launcher("SC").Settings().emissionSettings.flightCountInBurst = 0;
  Launcher("SC").QueueFlight(0, zeph::BigNum(50));
  Launcher("SC").QueueFlight(5000, zeph::BigNum(50));
  game.Do("run 3.2");
  EXPECT_EQ(Coins(), "200");

  game.Do("console fly SC 100");
  game.Do("run 0.2");
  // The launcher goes while its elements fly, so no landing can follow. The counter must jump to
  // the full 300 and the elements must vanish with it.
  Launcher("SC").object().destroy();
  game.Do("run 0.1");
  EXPECT_EQ(Coins(), "300");
  EXPECT_THAT(InTheAir(), IsEmpty());
}

// With nowhere to land, the counter shows the new coins after 0.1 s, much sooner than a flight
// could arrive, and the missing key is reported once.
TEST_F(Flights, AMissingTargetCostsNothing) {
  Target("SCFlightTarget").destroy();
  game.Do("console fly SC 100");
  game.Do("run 0.1");
  EXPECT_EQ(Coins(), "100");
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("Couldn't find Registrator with key: SCFlightTarget")));
}

// Outside the decoration mode a DT flight fires DTAreaCalled. Inside it the mode's own token
// counter takes the flight and the signal must stay away.
TEST_F(Flights, DecorationMoneyIsFlownByItsDisplay) {
  game.Do("console fly DT 5");
  EXPECT_THAT(game.Signals("DTAreaCalled"), SizeIs(1));
  EXPECT_THAT(InTheAir(), testing::Not(IsEmpty()));
  game.Do("run 5");

  game.Tap("Decoration");
  game.Do("run 3");
  // Reading the signals also takes them out of the record, so this call discards what the mode's
  // opening may have fired before the next check.
  game.Signals("DTAreaCalled");
  game.Do("console fly DT 5");
  EXPECT_THAT(game.Signals("DTAreaCalled"), IsEmpty());
  EXPECT_EQ(game.Text("Mode/Panel/Tokens/Value"), "5") << "the others are on their way";
  game.Do("run 2");
  EXPECT_EQ(game.Text("Mode/Panel/Tokens/Value"), "10");
}

// Three flights are cut off by a world switch, and after the return the counter must agree with
// the balance. Three more are cut off by a restart, and the 30 gems must still be there because
// they were credited at launch.
TEST_F(Flights, OutliveNeitherTheirWorldNorTheGame) {
  for (int i = 0; i < 3; ++i) game.Do("console fly SC 100");
  game.Do("console switch-world ItalyWorld");
  game.Do("run 6");
  game.Do("console switch-world USWorld");
  game.Do("run 6");
  EXPECT_EQ(Coins(), game.Balance("SC").GetReadableName());
  zeph::BigNum gems = game.Balance("HC");
  for (int i = 0; i < 3; ++i) game.Do("console fly HC 10");
  game.Do("run 0.2");
  EXPECT_THAT(InTheAir(), Not(IsEmpty()));
  game.Restart();
  EXPECT_EQ(game.Balance("HC"), gems + zeph::BigNum(30));
}

// The first flight starts within 1 of the given start and nears the given target. The second names
// no ends and must head for the usual SC target, so the ends may not linger in the launcher.
TEST_F(Flights, TakeTheEndsThatTheyAreGivenOnlyOnce) {
  auto& from = *Rectangle::of(Target("HCFlightTarget"));
  auto& to = *Rectangle::of(Target("XPFlightTarget"));
  auto awayFrom = [&](Rectangle& place) {
    return glm::distance(zeph::ScreenCenterOf(*Rectangle::of(InTheAir().at(0)->object())), zeph::ScreenCenterOf(place));
  };
  Launcher("SC").QueueFlight(1, FlightEnds{from, to}, 1);
  EXPECT_LT(awayFrom(from), 1);
  game.Do("run 0.58");
  EXPECT_LT(awayFrom(to), 150);
  game.Do("run 1");
  Launcher("SC").QueueFlight(1, zeph::BigNum(1));
  game.Do("run 0.58");
  EXPECT_LT(awayFrom(*Rectangle::of(Target("SCFlightTarget"))), 150);
}

// With the spline cleared and the default easing, 0.3 s is about half of the way, so the element
// must be near the midpoint of both ends. A curved path would pass it at a distance.
TEST_F(Flights, GoStraightWithoutASpline) {
  FlightSettings& way = Launcher("SC").Settings();
  way.pathSettings.bezierSettings.firstBezierSpline.clear();
  way.positionEaseSettings.positionEaseType = PositionEaseType::Default;
  Rectangle &from = *Rectangle::of(Target("FlightStart")), &to = *Rectangle::of(Target("XPFlightTarget"));
  Launcher("SC").QueueFlight(1, FlightEnds{from, to}, 1);
  game.Do("run 0.3");
  glm::vec2 half = (zeph::ScreenCenterOf(from) + zeph::ScreenCenterOf(to)) / 2.f;
  EXPECT_LT(glm::distance(zeph::ScreenCenterOf(*Rectangle::of(InTheAir().at(0)->object())), half), 60);
  game.Do("run 1");
  EXPECT_THAT(InTheAir(), IsEmpty());
}

// The second fine strikes 0.04 s after the first, while the label is still red. The colour to
// return to must therefore be the usual one and not the one found when the flash begins.
TEST_F(Flights, FinesFlashRedAndLeaveTheCounterAsItWas) {
  Object& counter = Target("SCFlightTargetAnim");
  Label& value = *counter.getBelow<Label>();
  const Colour usual = value.colour();
  for (int fine = 0; fine < 2; ++fine) {
    counter.get<FlightOverTargetAnimator>()->OnPayInterval();
    game.Do("run 0.04");
    EXPECT_LT(value.colour().g, 0.5f);
  }
  game.Do("run 1");
  EXPECT_EQ(value.colour().packed(), usual.packed());
  EXPECT_EQ(counter.localScale().x, 1);
}

// The three framed screens are there so that their buttons exist as landing places. Each currency
// is then flown once with all openable parts open and once with them closed, and neither round may
// raise a fault.
TEST(FlightTargets, ComeWithTheirButtonsAlsoWhileThoseAreClosed) {
  ScreensGame game({{"Offer", Framed("popup")}, {"Manager", Framed("popup")}, {"decorationFooterUI", Framed("popup")}});
  for (bool isOpen : {true, false}) {
    for (auto* part : game.Get<UILoader>().object().getAllBelow<OpenableUIElement>())
      part->SetVisualState(isOpen, 0, true);
    for (std::string currency : {"BT", "DEC", "MANAGER", "XP", "HC"}) game.Do("console fly " + currency + " 3");
    game.Do("run 3");
    EXPECT_THAT(game.TakeFaults(), IsEmpty()) << isOpen;
  }
}

// The ticket counter is hidden at first, is in sight one second after the launch, and is hidden
// again four seconds later.
TEST(FlightTargets, ComeIntoSightForALandingAlsoWhileTheyAreClosed) {
  RunningGame game({.tutorials = Tutorials::On});
  EXPECT_FALSE(game.Shows("Header/Tickets/Value"));
  game.Do("console fly BT 10");
  game.Do("run 1");
  EXPECT_TRUE(game.Shows("Header/Tickets/Value"));
  game.Do("run 4");
  EXPECT_FALSE(game.Shows("Header/Tickets/Value"));
}

// The result is the emission's part of the whole. By ratio, 3 to 1 of 10 is 7.5 and gives 8, 2 to
// 3 of 7 is 2.8 and gives 3, and 0 to 0 must not divide by zero. When the burst comes first,
// emission gets the rest but not less than none: 8 - 5 is 3, while 3 - 5 gives 0.
TEST(FlightSequences, DivideTheirElements) {
  using enum CountRestrictType;
  struct Case {
    CountRestrictType type;
    int emission, burst, all, emitted;
  };
  for (Case one : {Case{UseBothWithRatio, 3, 1, 10, 8},
                   {UseBothWithRatio, 2, 3, 7, 3},
                   {UseBothWithRatio, 0, 0, 4, 0},
                   {UseBurstAndFillWithEmission, 0, 5, 3, 0},
                   {UseBurstAndFillWithEmission, 0, 5, 8, 3},
                   {UseEmissionAndFillWithBurst, 4, 0, 10, 4}}) {
    EmissionSettings data{.countRestrictType = one.type,
                          .totalFlightObjectCount = one.all,
                          .totalBurstFlightCount = one.burst,
                          .totalEmissionCount = one.emission};
    EXPECT_EQ(DuplicatedFlightSequence::RestrictFlightObjectCount(data), one.emitted);
  }
}

// Shares are of the length and not of the curve's parameter. A plain cubic with control points 0,
// 90, 100 and 100 would already be at 83.75 at one half, where 50 is expected.
TEST(FlightPaths, HaveAnEvenPace) {
  BezierPathHandler path(
      {.firstBezierSpline = {{{.after = {90, 0}}}, {{.position = {100, 0}}}}, .secondBezierSpline = {}});
  for (float share : {0.f, 0.25f, 0.5f, 1.f}) EXPECT_NEAR(path.BezierLerp(share, 0).x, share * 100, 1);
}

TEST_F(Flights, ATrackerFollowsItsTargetsUntilOneIsGone) {
  Rectangle& start = *Rectangle::of(Target("FlightStart"));
  auto tracker = makeOwned<zeph::UITracker>(std::vector{&start}, zeph::UITrackerSettings{.Padding = {1, 2, 3, 4}});
  std::vector<Rect> told;
  Subscription listening = tracker->BindToRect([&](Rect rect) { told.push_back(rect); });
  tracker->StartTracking();
  ASSERT_THAT(told, SizeIs(2));
  EXPECT_EQ(told[0].size, glm::vec2(105));
  // The step of 0.05 is too small to be reported, but it is not lost: the next report is measured
  // from the last one told and shows 10.05. After the target is destroyed, nothing more may be
  // told.
  for (float by : {0.05f, 10.f}) {
    start.setAnchoredPosition(start.anchoredPosition() + glm::vec2(by, 0));
    game.Do("run 0.1");
  }
  start.object().destroy();
  game.Do("run 0.1");
  ASSERT_THAT(told, SizeIs(3));
  EXPECT_NEAR(told[2].corner.x - told[0].corner.x, 10.05, 0.01);
}

}  // namespace
}  // namespace ladle::world
