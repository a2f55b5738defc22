// He goes on to the next world as soon as it is open: travel=soon or never.
#include "app/player/player.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/world_map/ui/saga_map_icon_mono.hpp"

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
    const std::string next = worlds.GetNextWorld().identifier;
    auto house = [&]() -> Object* {
      for (auto* icon : player.all<SagaMapIconMono>())
        if (icon->WorldId() == next) return icon->object().find("Button");
      return nullptr;
    };
    player.tap("InGame/Footer/Buttons/Worlds");
    player.expect(next + " on the map", [&] { return player.canTap(house()); }, 15);
    player.noteDone("travel to " + next);
    player.tap(*house());
    const std::string go = "Worlds/GoPopup/Panel/Body/Go";
    if (player.waitUntil([&] { return player.canTap(go); }, 1)) player.tap(go);
    player.wait(60);  // which ends with this world
    throw Mishap("expected to arrive in " + next);
  }

  const bool isWanted_;
};

const Learned<Travel> travel{"travel", Turn::Leisure};

}  // namespace
}  // namespace ladle::player
