// He watches an advertisement to its end.
#include "app/player/player.hpp"

namespace ladle::player {
namespace {

class Advertisements final : public Habit {
  bool act(Player& player) override {
    if (!player.isUppermost("advertisement")) return false;
    player.expect("the advertisement to end", [&] { return player.shown("advertisement/Top/Time/Done"); }, 60);
    player.tap("advertisement/Top/Close");
    player.expect("the advertisement to go", [&] { return !player.shown("advertisement"); });
    player.wait(0.5);  // for what it was watched for
    return true;
  }
};

const Learned<Advertisements> advertisements{"advertisements", Turn::Urgent};

}  // namespace
}  // namespace ladle::player
