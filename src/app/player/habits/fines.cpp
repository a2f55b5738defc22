// He reads the inspector's fine, and pays it in coins.
#include "app/player/player.hpp"

namespace ladle::player {
namespace {

class Fines final : public Habit {
  bool act(Player& player) override {
    const std::string pay = "Inspector/Panel/Body/Fine/Pay";
    if (!player.isUppermost("Inspector") || !player.shown(pay)) return false;
    player.wait(1.2);  // it takes no tap in its first second
    if (player.shown(pay)) player.tap(pay);
    return true;
  }
};

const Learned<Fines> fines{"fines", Turn::Urgent};

}  // namespace
}  // namespace ladle::player
