// He goes on to the next world as soon as it is open: travel=soon or never.
#include "app/player/player.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"

namespace ladle::player {
namespace {

using namespace world;

class Travel final : public Habit {
 public:
  explicit Travel(Player& player) : isWanted_(player.choice("travel", {"soon", "never"}) == "soon") {}

 private:
  bool act(Player& player) override {
    auto& worlds = player.get<WorldUnlockAccessor>();
    if (!isWanted_ || !worlds.NextWorldExists() || !worlds.IsNextWorldUnlocked()) return false;
    player.travelTo(worlds.GetNextWorld().identifier);
  }

  const bool isWanted_;
};

const Learned<Travel> travel{"travel", Turn::Leisure};

}  // namespace
}  // namespace ladle::player
