#pragma once
#include <optional>
#include <string>

#include <gmock/gmock.h>

#include "game/leaderboard/leaderboard_accessor.hpp"
#include "game/leaderboard/quor_leaderboard_manager.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "support/running_game.hpp"

namespace ladle::world {

/// "Chef 1" to "Chef 100" or fewer. The last has served 1000 guests, and each before him 10 more.
inline zeph::PlayersList Chefs(int count = 100) {
  zeph::PlayersList chefs;
  for (int rank = 1; rank <= count; ++rank)
    chefs.list.push_back({.score = 1000 + 10 * (count - rank), .name = "Chef " + toText(rank)});
  return chefs;
}

/// The whole game, with top lists of the test's own in its cloud.
struct TopListsGame : testing::Test {
  void Upload(const std::string& address, const std::string& bytes) { data.write("cloud/eu-store/" + address, bytes); }
  void Publish(const zeph::PlayersList& chefs) {
    for (std::string file : {"topScorers.json", "DE_topScorers.json"}) Upload("Leaderboard/" + file, toJson(chefs));
  }
  RunningGame& Start(Driver::Settings settings = {}) {
    settings.data = data.path();
    running.emplace(std::move(settings));
    running->Do("run 0.5");
    return *running;
  }
  void Serve(int guests) { running->Get<SignalBus>().fire(TableServedEvent{guests, 0}); }
  zeph::QuorLeaderboardManager& Manager() { return running->Get<zeph::QuorLeaderboardManager>(); }

  TemporaryFolder data;
  std::optional<RunningGame> running;
};

}  // namespace ladle::world
