#include "app/game/pace.hpp"

#include <cmath>

#include <gtest/gtest.h>

using namespace ladle;

namespace {

/// The moments at which a display shows the pictures of a game whose frames take from 3 to 6 ms. It waits for so many
/// beats with each.
std::vector<double> moments(double rate, const Rhythm& rhythm, int beats) {
  constexpr double oversleeping = 0.0001;
  std::vector<double> shown;
  double now = 0, beat = 0;
  for (int frame = 0; frame < 1000; ++frame) {
    const double began = now;
    now += 0.003 + 0.003 * std::abs(std::sin(frame));
    if (beats > 0) {
      beat = std::max(beat + beats, std::ceil(now * rate));
      now = beat / rate;
    }
    shown.push_back(now);
    if (const double rest = rhythm.rest(now - began)) now += rest + oversleeping;
  }
  return shown;
}

}  // namespace

TEST(Rhythm, IsEvenOnEveryDisplay) {
  const struct {
    double rate;
    int told;
    double expected;
  } displays[] = {{50, 50, 50},    {59.94, 59, 59.94},  {60, 60, 60},         {60, 50, 60},     {75, 75, 75},
                  {100, 100, 100}, {119.9, 119, 59.95}, {143.86, 144, 71.93}, {165, 165, 82.5}, {240, 240, 60}};
  for (auto& display : displays) {
    const Rhythm rhythm(display.told, 60);
    for (int beats : {rhythm.beats, 1}) {
      if (beats < rhythm.beats && display.rate > 150) continue;  // with so short beats it cannot be helped
      const auto shown = moments(display.rate, rhythm, beats);
      for (std::size_t i = 2; i < shown.size(); ++i)
        ASSERT_NEAR(shown[i] - shown[i - 1], 1 / display.expected, 1e-9) << display.rate << ", picture " << i;
    }
  }
}

TEST(Rhythm, KeepsTheWantedRateWhereNoDisplayDoes) {
  for (int wanted : {30, 60}) EXPECT_NEAR(moments(0, Rhythm(0, wanted), 0).back(), 1000.0 / wanted, 0.2) << wanted;
}
