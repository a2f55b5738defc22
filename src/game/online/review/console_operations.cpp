#include "game/online/review/user_review_prompter_system.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

const GameConsole::Operations operations{
    {"ask-for-review", "",
     [](Container& world, Words&) { world.get<UserReviewPrompterSystem>().OpenUserReviewUI().forget(); }},
    {"review-prompter", "0|1",
     [](Container& world, Words& words) {
       world.get<UserReviewPrompterSystem>().EnableReviewPrompter(words.Number("0 or 1") != 0);
     }},
};

}  // namespace
}  // namespace ladle::world
