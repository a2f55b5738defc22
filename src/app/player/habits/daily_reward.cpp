// He fetches the daily reward when its button calls.
#include "app/player/player.hpp"

namespace ladle::player {
namespace {

class DailyReward final : public Habit {
  bool act(Player& player) override {
    const std::string button = "Sides/Right/Daily";
    auto calls = [&] { return player.shown("InGame/" + button + "/Badge/Mark") != nullptr; };
    if (!calls() || !player.canTap("InGame/" + button)) return false;
    player.open("DailyReward", button);
    player.tap("DailyReward/Panel/Body/Claim");
    player.noteDone("daily reward");
    player.clearTheView();
    player.expect("the daily reward's badge to go", [&] { return !calls(); });
    return true;
  }
};

const Learned<DailyReward> dailyReward{"daily reward", Turn::Leisure};

}  // namespace
}  // namespace ladle::player
