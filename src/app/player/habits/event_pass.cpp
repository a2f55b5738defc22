// In an event world he claims what its pass has for him, and all that is left if the event ends while that is open.
#include "app/player/player.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/text.hpp"

namespace ladle::player {
namespace {

using namespace world;

const std::string page = "EventPassCanvas", opener = "Sides/Right/EventPass",
                  collect = page + "/Panel/Body/Footer/Collect";

bool hasSomethingToClaim(const Player& player) {
  auto& passes = player.get<QuorEventPassContextAccessor>();
  return passes.IsCurrentEventWorld() && passes.GetCurrent().HasClaimableReward();
}

class LookAtThePass final : public Habit {
  bool act(Player& player) override {
    if (!hasSomethingToClaim(player) || !player.canTap("InGame/" + opener)) return false;
    player.tap("InGame/" + opener);
    player.expect("the pass", [&] { return player.isUppermost(page); });
    return true;
  }
};

class PassRewards final : public Habit {
  bool act(Player& player) override {
    if (!hasSomethingToClaim(player) || !player.isUppermost(page)) return false;
    const QuorEventPassAccessor& pass = player.get<QuorEventPassContextAccessor>().GetCurrent();
    player.expect("the pass to come to rest", [&] { return player.canTap(page + "/Panel/Close"); }, 15);
    player.canTap(collect) ? collectAll(player, pass) : claimEach(player, pass);
    return true;
  }

  static void collectAll(Player& player, const QuorEventPassAccessor& pass) {
    player.tap(collect);
    player.expect("all rewards of the pass", [&] { return !pass.HasClaimableReward(); });
    player.noteDone("collect the rewards of " + pass.WorldId());
  }

  static void claimEach(Player& player, const QuorEventPassAccessor& pass) {
    for (auto [threshold, group] : pass.ClaimableRewards()) {
      const std::string cell = toText(threshold) + "/" + std::string(enumName(group));
      player.tapInScrollView(page + "/Panel/Body/List/Rows/" + cell + "/Claim");
      player.expect("the reward " + cell, [&] { return pass.IsRewardClaimed(threshold, group); });
      player.noteDone("pass reward " + cell);
    }
  }
};

const Learned<LookAtThePass> lookAtThePass{"event pass", Turn::Chore};
const Learned<PassRewards> passRewards{"pass rewards", Turn::Answer};

}  // namespace
}  // namespace ladle::player
