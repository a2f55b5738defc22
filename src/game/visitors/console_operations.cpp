#include "game/economy/rewards/restaurant_manager_system.hpp"
#include "game/visitors/inspector_manager.hpp"
#include "game/visitors/restaurant_mouse_path_manager.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

const GameConsole::Operations operations{
    {"hire-manager", "MINUTES EARNING_HOURS",
     [](Container& world, GameConsole::Words& words) {
       float hours = float(words.Number("MINUTES")) / 60;
       world.get<RestaurantManagerSystem>().IncreaseManagerDuration(hours, float(words.Number("EARNING_HOURS")));
     }},
    {"send-inspector", "", [](Container& world, GameConsole::Words&) { world.get<InspectorManager>().ComeAtOnce(); }},
    {"send-mouse", "",
     [](Container& world, GameConsole::Words&) { world.get<RestaurantMousePathManager>().SpawnMouse(); }},
};

}  // namespace
}  // namespace ladle::world
