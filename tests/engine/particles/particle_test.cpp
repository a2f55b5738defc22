/*
 * Runs emitters through simulated time and counts and measures the sprites they draw. Time passes
 * only through after(), and its seconds add up over a test, so each expectation rests on the steps
 * before it.
 */
#include <glm/gtc/matrix_transform.hpp>
#include <gtest/gtest.h>

#include "engine/gpu/world_frame.hpp"
#include "engine/mesh/mesh.hpp"
#include "engine/particles/particle_effect.hpp"
#include "engine/particles/particle_emitter.hpp"

using namespace ladle;

namespace {

struct Show {
  // Copies the effect, so later changes to the caller's do not reach the emitter.
  explicit Show(const ParticleEffect& effect) : emitter(std::make_shared<ParticleEffect>(effect)) {}
  std::vector<SpriteInstance> after(double seconds, const glm::mat4& place = glm::mat4(1)) {
    emitter.advance(seconds);
    frame.clear();
    emitter.draw(frame, place, {});
    return frame.sprites;
  }
  ParticleEmitter emitter;
  WorldFrame frame;
};

}  // namespace

TEST(Particles, ComeAtTheirRateAndLiveTheirTime) {
  ParticleEffect steam;
  steam.rate = 20;
  steam.life = {2, 2};
  Show show(steam);
  EXPECT_TRUE(show.after(1).empty()) << "not yet playing";
  show.emitter.play();
  EXPECT_NEAR(double(show.after(1).size()), 20, 1);
  // Three more seconds. With 20 a second that live for 2 seconds, 20 * 2 = 40 are in the air.
  for (int i = 0; i < 60; ++i) show.after(1 / 20.);
  EXPECT_NEAR(double(show.after(0).size()), 40, 2) << "as many go as come";
  EXPECT_NEAR(double(show.after(3600).size()), 40, 2) << "the same when nobody looked for an hour";
  show.emitter.stop();
  EXPECT_FALSE(show.emitter.isEmitting());
  // Only those born in the last second before the stop are left. After 2.01 seconds even the
  // youngest is gone.
  EXPECT_NEAR(double(show.after(1).size()), 20, 2) << "those in the air live on";
  EXPECT_TRUE(show.emitter.isAlive());
  EXPECT_TRUE(show.after(1.01).empty());
  EXPECT_FALSE(show.emitter.isAlive());
}

TEST(Particles, BurstOnceAndFall) {
  ParticleEffect confetti;
  confetti.isLooping = false;
  confetti.length = 0.1f;
  confetti.rate = 0;
  confetti.burst = 30;
  confetti.life = {1, 1};
  confetti.slowest = confetti.fastest = {0, 4, 0};
  confetti.pull = {0, -8, 0};
  confetti.scales = {1, 0};
  confetti.colours = {{1, 1, 1, 1}, {1, 0, 0, 1}};
  Show show(confetti);
  show.emitter.play();
  auto place = glm::translate(glm::mat4(1), glm::vec3(5, 0, 0));
  // Half a life in, the height is 4 * 0.5 - 8 * 0.5 * 0.5 / 2 = 1, and green is halfway from 1 to
  // 0.
  auto rising = show.after(0.5, place);
  ASSERT_EQ(rising.size(), 30u);
  EXPECT_NEAR(rising[0].centre.y, 1, 0.1) << "the highest point";
  EXPECT_NEAR(rising[0].centre.x, 5, 1e-4);
  EXPECT_NEAR(glm::length(rising[0].right), 0.1, 1e-3) << "half its width";
  EXPECT_NEAR(rising[0].colour.g, 0.5, 0.01);
  // This call passes no place, so the emitter is back at the origin.
  EXPECT_NEAR(show.after(0.25)[0].centre.x, 5, 1e-4) << "it does not follow the emitter";
  EXPECT_TRUE(show.after(0.3).empty());
  EXPECT_TRUE(show.after(0.8).empty()) << "no second round";
  EXPECT_FALSE(show.emitter.isAlive());
  show.emitter.setAmount(2);
  show.emitter.play();
  EXPECT_EQ(show.after(0.1).size(), 60u);
  show.emitter.clear();
  EXPECT_TRUE(show.after(0).empty());
  EXPECT_FALSE(show.emitter.isAlive());
}

TEST(Particles, LoopsBurstEachRound) {
  ParticleEffect pulse;
  pulse.rate = 0;
  pulse.burst = 1;
  pulse.length = 0.5f;
  pulse.life = {10, 10};
  Show show(pulse);
  show.emitter.play();
  // With the step below this makes 1.95 seconds, just short of a fifth burst at 2.
  for (int i = 0; i < 19; ++i) show.after(0.1);
  EXPECT_EQ(show.after(0.05).size(), 4u) << "at 0, 0.5, 1 and 1.5 seconds";
}
