/*
 * Checks that a LightshaftElement switches its object on and off at the times in its data. The
 * fixture is itself the time system that gets injected, and pass sets its time and then fires the
 * event from which the bound timeline works. A test must call open first, since it declares that
 * event and starts the container.
 */
#include <gtest/gtest.h>

#include "engine/scene/stage.hpp"
#include "game/world_core/daylight/game_clock.hpp"
#include "game/world_core/daylight/lightshaft_element.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/json.hpp"
#include "kernel/loop.hpp"
#include "kernel/random.hpp"
#include "kernel/signals.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

struct Window : testing::Test, IGameTimeSystem {
  GameTime GetGameTime() const override { return now; }
  float GetDayProgress() const override { return 0; }

  Object& open(GameTime start, const std::string& chance) {
    now = start;
    container.signals().declare<GameTimeChangedEvent>(Audience::Optional);
    container.bindInstance<IGameTimeSystem>(*this);
    container.bindInstance(random);
    container.bind<GameTimeTimeline>().asInterfaces();
    container.start();
    Scene& scene = stage.open("Street");
    // Has to be set before the element is added, so that the element gets its time system and
    // timeline.
    scene.setInjector([this](Component& component) { container.inject(component); });
    Object& window = scene.add("Window");
    auto& element = window.add<LightshaftElement>();
    auto problems = fromJson(element, R"({"lightshaftTimeData": {"chanceOfTurningOn": )" + chance +
                                          R"(, "turnOnTimes": ["18:00"], "turnOffTimes": ["01:00"]}})");
    EXPECT_TRUE(problems.empty());
    loop.frame();
    return window;
  }
  void pass(GameTime time) {
    now = time;
    container.signals().fire(GameTimeChangedEvent{time});
  }

  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Random random{1};
  GameTime now;
  // Declared last and so destroyed first, while the random source and the time system bound to it
  // still exist.
  Container container;
};

}  // namespace

TEST_F(Window, IsLitEachEvening) {
  // 23:00 lies between 18:00 and 01:00 across midnight, so the window is lit from the start.
  Object& window = open(GameTime(23), "1");
  for (int day = 0; day < 2; ++day) {
    EXPECT_TRUE(window.isActive());
    pass(GameTime(1));
    EXPECT_FALSE(window.isActive());
    pass(GameTime(18));
  }
  EXPECT_TRUE(window.isActive());
}

TEST_F(Window, StaysDarkWhereNobodyTurnsTheLightOn) {
  Object& window = open(GameTime(23), "0");
  EXPECT_TRUE(window.isActive()) << "as it was placed";
  // A chance of 0 stops only the turning on: 01:00 still puts the light out, and 18:00 then leaves
  // it so.
  pass(GameTime(1));
  pass(GameTime(18));
  EXPECT_FALSE(window.isActive());
}
