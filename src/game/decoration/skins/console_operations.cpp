/*
 * Adds console commands that list the decoration spots, put a skin on one spot or on all, and ask
 * for the decoration mode to be switched. The operations table ties each command to its function,
 * and the two skin commands share one path that differs only in whether the skin is granted first.
 * Bad input is reported by exceptions.
 */
#include "engine/scene/scene.hpp"
#include "game/decoration/skins/quor_skin_manager.hpp"
#include "game/decoration/skins/skin_manager.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

/// One for each cluster.
std::vector<SkinManager*> Spots(Container& world) {
  std::vector<SkinManager*> spots;
  for (SkinManager* spot : world.get<Scene>("Spots").getAll<SkinManager>()) {
    auto isSame = [&](SkinManager* other) { return other->Cluster().clusterID == spot->Cluster().clusterID; };
    // Several active managers may share a cluster; the first one found stands for it, and inactive
    // ones are left out.
    if (spot->isActive() && std::none_of(spots.begin(), spots.end(), isSame)) spots.push_back(spot);
  }
  return spots;
}

void ListSpots(Container& world, Words& words) {
  auto& decorations = world.get<DecorationAccessor>();
  for (SkinManager* spot : Spots(world)) {
    const SkinCluster& cluster = spot->Cluster();
    words.Tell(cluster.clusterID + ": skin " + std::to_string(world.get<SkinShop>().Choice(cluster)) + ", from level " +
               std::to_string(decorations.LevelRequirementOfDecorationPlace(cluster.clusterID)) +
               (decorations.GetDecorationSkinIsDirty(cluster) ? ", dirty" : ""));
  }
}

enum class Pays { No, Yes };

void Wear(Container& world, Words& words, Pays pays) {
  std::string name = words.Text("SPOT");
  int index = words.Number("SKIN");
  auto spots = Spots(world);
  // For "all" nothing is filtered out; an unknown name leaves the list empty, which the next check
  // reports.
  if (name != "all") std::erase_if(spots, [&](SkinManager* spot) { return spot->Cluster().clusterID != name; });
  if (spots.empty()) throw std::out_of_range("There is no spot " + name);
  for (SkinManager* spot : spots) {
    const SkinData* skin = spot->Cluster().Skin(index);
    // The index is looked up in each spot's own cluster. With "all", the spots before a failing
    // one have already been handled.
    if (!skin) throw std::out_of_range("There is no skin " + std::to_string(index));
    // Granting comes before Unlock, which otherwise has to buy the skin.
    if (pays == Pays::No) world.get<SkinShop>().Grant(*skin);
    if (!spot->Unlock(index)) throw std::runtime_error(skin->skinID + " is too dear");
    world.get<UnlockAccessor>().AttemptUnlockDecorationSpot(spot->Cluster().clusterID);
    spot->Change(index, {}).forget();
  }
}

const GameConsole::Operations operations{
    {"spots", "", ListSpots},
    {"wear-skin", "SPOT|all SKIN", [](Container& world, Words& words) { Wear(world, words, Pays::No); }},
    {"buy-skin", "SPOT|all SKIN", [](Container& world, Words& words) { Wear(world, words, Pays::Yes); }},
    {"switch-decoration-mode", "", [](Container& world, Words&) { world.signals().fire(DecorationSwitching{true}); }},
};

}  // namespace
}  // namespace ladle::world
