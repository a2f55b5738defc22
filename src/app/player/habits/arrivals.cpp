// He brings in what has had its time.
#include "app/player/player.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/production/unlocks/unlock_timer_world_ui.hpp"

namespace ladle::player {
namespace {

using namespace world;

class Arrivals final : public Habit {
  bool act(Player& player) override {
    auto& ready = player.get<UnlockReadyAccessor>().GetAllReadyToUnlocks();
    if (ready.begin() == ready.end()) return false;
    player.expect("a tick over what is ready", [&] { return !player.all<UnlockReadyWorldUI>().empty(); });
    const Ref tick(player.all<UnlockReadyWorldUI>().front());
    player.tapInTheWorld(tick->object());
    player.expect("the tick to go", [&] { return !tick || !tick->isActive(); });
    return true;
  }
};

const Learned<Arrivals> arrivals{"arrivals", Turn::Chore};

}  // namespace
}  // namespace ladle::player
