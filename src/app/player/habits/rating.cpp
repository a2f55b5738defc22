// He likes the game, and says so when he is asked.
#include "app/player/player.hpp"

namespace ladle::player {
namespace {

class Rating final : public Habit {
  bool act(Player& player) override {
    if (!player.isUppermost("UserReview")) return false;
    player.wait(1);  // it takes no tap at first
    player.tap("UserReview/Panel/Body/Rate/Stars/5");
    player.tap("UserReview/Panel/Body/Send");
    player.expect("the rating to close", [&] { return !player.isUppermost("UserReview"); });
    player.noteDone("rating");
    return true;
  }
};

const Learned<Rating> rating{"rating", Turn::Answer};

}  // namespace
}  // namespace ladle::player
