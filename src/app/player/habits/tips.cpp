// Now and then he empties the tip jar, if he happens to see it.
#include "app/player/player.hpp"
#include "game/service_sim/guests/cashier.hpp"

namespace ladle::player {
namespace {

class Tips final : public Habit {
  bool act(Player& player) override {
    if (player.now() < next_) return false;
    next_ = player.now() + 20;
    for (auto* desk : player.all<world::Cashier>()) {
      Object* jar = desk->object().find("Tips");
      if (!player.canTap(jar)) continue;
      player.tap(*jar);
      return true;
    }
    return false;
  }

  double next_ = 0;
};

const Learned<Tips> tips{"tips", Turn::Leisure};

}  // namespace
}  // namespace ladle::player
