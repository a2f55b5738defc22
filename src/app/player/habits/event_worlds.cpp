// While an event world is open he divides his time between it and his own restaurant, until its pass has nothing more
// for him, and collects at its end: events=visit or never.
#include "app/player/player.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"

namespace ladle::player {
namespace {

using namespace world;

constexpr double stay = 600;  // seconds, here as there

class EventWorlds final : public Habit {
 public:
  explicit EventWorlds(Player& player) : isWanted_(player.choice("events", {"visit", "never"}) == "visit") {}

 private:
  bool act(Player& player) override {
    if (!isWanted_) return false;
    auto& events = player.get<EventWorldContextAccessor>();
    auto& passes = player.get<QuorEventPassContextAccessor>();
    if (passes.IsCurrentEventWorld()) {
      if (!arrival_) arrival_ = player.now();
      if (player.now() - *arrival_ < stay) return false;
      nextVisit_ = player.now() + stay;
      player.travelTo(events.HomeWorld());
    }
    arrival_.reset();
    for (const EventWorldAccessor* event : events.GetAll()) {
      if (event->State() == EventWorldState::CollectRewards) return collect(player, *event);
      if (event->State() == EventWorldState::Active && player.now() >= nextVisit_ &&
          !passes.Get(event->WorldId()).AllThresholdsSurpassed())
        return enter(player, *event);
    }
    return false;
  }

  static std::string buttonOf(const EventWorldAccessor& event) { return "Sides/Right/" + event.WorldId() + "Event"; }

  static bool collect(Player& player, const EventWorldAccessor& event) {
    if (!player.canTap("InGame/" + buttonOf(event))) return false;
    player.open("EventWorldPopup", buttonOf(event));
    player.tap(go);
    player.expect("the event to be gone", [&] { return event.State() != EventWorldState::CollectRewards; });
    player.noteDone("collect the rewards of " + event.WorldId());
    return true;
  }

  bool enter(Player& player, const EventWorldAccessor& event) {
    if (!player.canTap("InGame/" + buttonOf(event))) return false;
    nextVisit_ = player.now() + stay;  // also if there is no network
    const std::string start = event.FullscreenUIAddress() + "/Panel/Body/Start";
    player.tap("InGame/" + buttonOf(event));
    player.expect("the event's page or popup", [&] { return player.canTap(start) || player.canTap(go); }, 10);
    if (!player.canTap(start)) player.tap(go);
    player.expect("the event's page", [&] { return player.canTap(start); }, 30);
    player.noteDone("travel to " + event.WorldId());
    player.tap(start);
    player.wait(60);  // which ends with this world
    throw Mishap("expected to arrive in " + event.WorldId());
  }

  static constexpr const char* go = "EventWorldPopup/Panel/Body/Go";
  const bool isWanted_;
  std::optional<double> arrival_;
  double nextVisit_ = 0;
};

const Learned<EventWorlds> eventWorlds{"event worlds", Turn::Leisure};

}  // namespace
}  // namespace ladle::player
