#include "game/data/values/reward.hpp"
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/interfaces/controllers/offline_earning_controller.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

const GameConsole::Operations operations{
    {"add-accumulated-offline-income", "AMOUNT",
     [](Container& world, Words& words) {
       world.get<IOfflineEarningController>().IncrementAccumulatedIncomeAmount({"SC", words.Amount("AMOUNT")});
     }},
    {"add-reward", "ID AMOUNT",
     [](Container& world, Words& words) {
       Reward reward;
       std::string identifier = words.Text("ID");
       reward.AddCurrency({identifier, words.Amount("AMOUNT")}).Regenerate(world.get<Clock>());
       world.get<IRewardSystem>().RecogniseReward(reward);
       world.get<IRewardSystem>().RewardSequence({reward}).forget();
     }},
};

}  // namespace
}  // namespace ladle::world
