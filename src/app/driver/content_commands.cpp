// What is loaded, and who holds it.
#include <algorithm>

#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "engine/bundles/bundle_system.hpp"
#include "foundation/assets/asset_consumers.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"

namespace ladle {
namespace {

/// Who holds on to what, and how often.
void assets(Driver& driver, Words&, JsonNode& answer) {
  // Turns pairs of address and count into one JSON object; it is generic because it serves both
  // the consumers' holdings and the bundles'.
  auto list = [](const auto& held) {
    JsonNode all = JsonNode::object();
    for (auto& [address, count] : held) all.set(address, int(count));
    return all;
  };
  // The host's container rather than the world's, so the command also answers while the player is
  // in no world.
  Container& project = driver.host().container();
  JsonNode consumers = JsonNode::list();
  for (auto& one : project.get<zeph::AssetConsumers>().Holdings()) {
    JsonNode consumer = JsonNode::object();
    consumer.set("consumer", one.consumer);
    consumer.set("holds", list(one.addresses));
    consumers.add(std::move(consumer));
  }
  answer.set("consumers", std::move(consumers));
  auto& bundles = project.get<BundleSystem>();
  answer.set("loaded", list(bundles.held().all()));
  answer.set("overdue", listOf(bundles.held().overdue()));
}

// Scenes are looked up by their exact name, and an unknown one is a failure that changes nothing.
void closeScene(Driver& driver, Words& words, JsonNode&) {
  std::string name = words.next("SCENE");
  Stage& stage = driver.host().stage();
  auto scene = std::ranges::find_if(stage.scenes(), [&](auto& one) { return one->name() == name; });
  if (scene == stage.scenes().end()) throw Command::Failure("no scene is called \"" + name + "\"");
  // Null while the player is in no world; then the scene is simply closed. A scene named like the
  // active world takes that world with it, through the universe manager.
  auto* world = driver.host().activeWorld();
  if (world && world->WorldIdentifier() == name)
    driver.container().get<universe::IUniverseManager>().UnloadWorld(name).forget();  // its rules rely on its scene
  else
    stage.close(**scene);
  // Neither branch waits for an end, so one frame passes before the answer.
  driver.host().loop().frame();
}

const Commands commands{
    {"assets", "", assets},
    {"close", "SCENE", closeScene},
};

}  // namespace
}  // namespace ladle
