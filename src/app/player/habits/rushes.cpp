// He joins every rush, and fetches its prizes when its button calls.
#include "app/player/player.hpp"
#include "game/events/rushes/weekly_events_accessor.hpp"

namespace ladle::player {
namespace {

const std::string popup = "CustomerRushEvent";

/// The first that he has not joined, or that has a prize for him.
std::optional<WeeklyEventType> rushThatCalls(const Player& player) {
  for (WeeklyEventType type : world::WeeklyEventsAccessor::Rushes) {
    const world::IEventRushAccessor& rush = player.get<world::WeeklyEventsAccessor>().Rush(type);
    if (rush.HasClaimableReward() || (rush.IsRunning() && !rush.IsAttendedToEvent())) return type;
  }
  return {};
}

class RushPopup final : public Habit {
  bool act(Player& player) override {
    if (!player.isUppermost(popup) || !rushThatCalls(player)) return false;
    const bool isInvitation = player.shown(popup + "/Panel/Body/Invitation") != nullptr;
    player.tap(popup + "/Panel/Body/Go");
    player.noteDone(isInvitation ? "joined a rush" : "prize of a rush");
    player.wait(1);
    return true;
  }
};

class RushButton final : public Habit {
  bool act(Player& player) override {
    const auto type = rushThatCalls(player);
    if (!type) return false;
    const std::string button = "Sides/Right/" + std::string(enumName(*type));
    if (!player.canTap("InGame/" + button)) return false;
    player.open(popup, button);
    return true;
  }
};

const Learned<RushPopup> rushPopup{"rush popup", Turn::Answer};
const Learned<RushButton> rushButton{"rushes", Turn::Chore};

}  // namespace
}  // namespace ladle::player
