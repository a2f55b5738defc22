/*
 * Checks how the time of day colours the scene. The conversion blends tint, shadow and light
 * between neighbouring units of a gradient, and the manager applies the result to the light of its
 * views whenever a GameTimeChangedEvent comes. It does so only between SetActive(true) and
 * SetActive(false).
 */
#include "game/world_core/daylight/day_night_tint.hpp"

#include <gtest/gtest.h>

#include "engine/scene/scene.hpp"
#include "engine/view/mesh_view.hpp"
#include "game/world_core/daylight/game_clock.hpp"
#include "kernel/signals.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {
struct FixedTime final : IGameTimeSystem {
  GameTime now;
  GameTime GetGameTime() const override { return now; }
  float GetDayProgress() const override { return 0; }
};
}  // namespace

TEST(DayNightTint, ChangesEvenlyRoundTheClock) {
  // The gradient closes over midnight: 21:00 is 3 of the 12 hours from 18:00 to 6:00, so the tint
  // has gone a quarter of the way from 1 to 0 and is 0.75.
  std::vector<TimeGradientUnit> gradient{{GameTime(6), {0, 0, 0}, 0, 1}, {GameTime(18), {1, 1, 1}, 1, 0}};
  struct {
    GameTime time;
    float tint;
  } cases[] = {{GameTime(6), 0}, {GameTime(12), 0.5f}, {GameTime(18), 1}, {GameTime(21), 0.75f}, {GameTime(3), 0.25f}};
  for (auto& [time, tint] : cases) {
    TimeGradientUnit unit = ConvertTimeToTint(gradient, time);
    EXPECT_FLOAT_EQ(unit.tint.g, tint) << time.text();
    EXPECT_FLOAT_EQ(unit.shadowAlpha, tint);
    EXPECT_FLOAT_EQ(unit.lightValue, 1 - tint);
  }
  EXPECT_EQ(ConvertTimeToTint({}, GameTime(6)).tint, (Colour{0, 0, 0, 0}));
}

TEST(DayNightTint, LightsTheSceneWhileItsWorldIsActive) {
  Scene scene("World");
  WorldLight& light = scene.part<Views>().light;
  SignalBus signals;
  signals.declare<GameTimeChangedEvent>(Audience::Optional);
  DayNightTintSettings settings{{{GameTime(6), {0, 0, 1}, 0, 1}, {GameTime(18), {1, 1, 1}, 1, 0}}, {1, 1, 0}};
  FixedTime time;
  DayNightTintManager manager(settings, {scene.part<Views>()}, time, signals);
  auto pass = [&](GameTime now) {
    // Set before the signal, so that event and clock agree. SetActive gets no event and must take
    // the hour from the clock.
    time.now = now;
    signals.fire(GameTimeChangedEvent{now});
  };

  pass(GameTime(6));
  EXPECT_EQ(light.day, Colour());
  manager.SetActive(true);
  EXPECT_EQ(light.day, (Colour{0, 0, 1}));
  EXPECT_EQ(light.lamplight, (Colour{1, 1, 0}));
  EXPECT_EQ(light.sun.r, 0);
  pass(GameTime(18));
  EXPECT_EQ(light.lamplight, Colour());
  manager.SetActive(false);
  pass(GameTime(6));
  EXPECT_EQ(light.day, Colour());
}
