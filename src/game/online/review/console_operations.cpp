/*
 * Adds a console command that starts the review request at once, past the checks for missions,
 * limits and time since the last prompt.
 */
#include "game/online/review/user_review_prompter_system.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

const GameConsole::Operations operations{
    {"ask-for-review", "",
     [](Container& world, Words&) { world.get<UserReviewPrompterSystem>().OpenUserReviewUI().forget(); }},
};

}  // namespace
}  // namespace ladle::world
