/*
 * Sends two exceptions through one console call: a plain error puts no prompt on screen, while a
 * refusal shows its reason in words until two more seconds have run.
 */
#include <gmock/gmock.h>

#include "game/world_core/exceptions.hpp"
#include "kernel/console.hpp"
#include "support/running_game.hpp"

using namespace ladle;

namespace {

TEST(RefusalPrompt, TellsWhyNothingWasBought) {
  RunningGame game;
  console::report(std::make_exception_ptr(std::runtime_error("a fault")), "testing");
  EXPECT_FALSE(game.Shows("Refusal"));
  console::report(std::make_exception_ptr(world::Refusal(game, world::Refusal::Reason::TooExpensive)), "testing");
  EXPECT_EQ(game.Text("Refusal/Text"), "Not enough coins");
  game.Do("run 2");
  EXPECT_FALSE(game.Shows("Refusal"));
  game.TakeFaults();
}

}  // namespace
