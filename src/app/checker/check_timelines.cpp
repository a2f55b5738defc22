/*
 * Reads every timeline in the content, then checks that each player's tracks find their target
 * objects within the player's own object.
 */
#include "app/checker/prefab_rules.hpp"
#include "engine/scene/object.hpp"
#include "engine/timeline/timeline.hpp"

namespace ladle {
namespace {

/// Reading them tells what is wrong.
const Rule files([](Rules& rules) {
  for (auto& address : rules.content().list(""))
    if (liesIn(address, "timelines")) rules.content().get<Timeline>(address);
});

const ComponentRule targets("TimelinePlayer", [](Rules& rules, const WrittenComponent& player) {
  const JsonNode& address = player.fields["timeline"];
  // Players in a part are passed over, and so are addresses without a file, since there is nothing
  // to read the tracks from.
  if (player.isInPart || rules.content().file(address.text()).empty()) return;
  auto timeline = rules.content().get<Timeline>(address.text());
  if (!timeline) return;
  // Tracks may be null and are skipped.
  for (auto& track : timeline->tracks)
    if (track)
      rules.need(player.object.find(track->target), address,
                 player.prefab + " has no \"" + track->target + "\" for its timeline");
});

}  // namespace
}  // namespace ladle
