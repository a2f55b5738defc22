/*
 * Checks the skins written on skin managers in prefabs against the world that sells their spot.
 * The cluster's identifier leads to a world's economy, and that world then decides which prices
 * and which text table its skins are held to. Without a seller the check stops after one message,
 * as neither is known.
 */
#include "app/checker/prefab_rules.hpp"
#include "engine/device/text_key.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/values/records.hpp"

namespace ladle {
namespace {

/// The economy of the world that sells this spot; none when no world does.
std::shared_ptr<const EconomicData> sellerOf(Rules& rules, std::string_view clusterID, std::string& world) {
  for (auto& name : rules.worlds()) {
    auto economy = rules.content().get<EconomicData>("data/" + name + "/ec.json");
    // A world whose economy cannot be had is passed over. The first world that has the spot wins,
    // and the name is written to the caller's variable only then.
    if (!economy || !Find(economy->decorationSpotEconomicData, clusterID)) continue;
    world = name;
    return economy;
  }
  return nullptr;
}

void checkSpot(Rules& rules, const WrittenComponent& spot) {
  const JsonNode& cluster = partOf(spot.fields, "skinCluster");
  std::string world, id(cluster["clusterID"].text());
  auto economy = sellerOf(rules, id, world);
  rules.need(economy != nullptr, cluster, "no world has a level for the spot \"" + id + '"');
  if (!economy) return;
  auto text = [&](const JsonNode& key) {
    // The prefab holds bare keys, which are completed with the table of the selling world.
    rules.textKey(WorldTable::of(world).name + "/" + std::string(key.text()), key);
  };
  text(cluster["clusterName"]);
  for (const JsonNode& skin : cluster["skins"].items()) {
    std::string skinID(skin["skinID"].text());
    rules.need(Find(economy->decorationEconomicData, skinID), skin,
               world + " has no price for the skin \"" + skinID + '"');
    text(skin["skinName"]);
    auto* picture = skin.find("skinIcon");
    // The icon is required, but objectAddress below is optional and is checked only where it is
    // written.
    rules.need(picture, skin, "the skin \"" + skinID + "\" has no skinIcon: scripts/photograph-skins takes them");
    if (picture) rules.file(std::string(picture->text()), *picture);
    if (auto* address = skin.find("objectAddress")) rules.prefab(std::string(address->text()), *address);
  }
}

// Both components write their cluster in the same fields, so one function serves them.
const ComponentRule objectSpots("QuorGameObjectSkinManager", checkSpot);
const ComponentRule shaderSpots("QuorShaderGroupSkinManager", checkSpot);

}  // namespace
}  // namespace ladle
