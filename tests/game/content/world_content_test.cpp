#include <gmock/gmock.h>

#include "changed_data.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "game/content/world/bundle_loader_system.hpp"
#include "game/content/world/next_world_loader_system.hpp"
#include "game/content/world/recipe_loader_system.hpp"
#include "game/content/world/world_download_steps.hpp"
#include "game/data/data_loaders.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "kernel/signals.hpp"
#include "support/finish.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using namespace testing;

/// Bundles that are loaded after so many tries.
struct Bundles final : universe::IWorldBundlesManager {
  zeph::SharedTracker<> EnsureBundlesOfWorld(const std::string& world, zeph::DownloadCallback fetched) override {
    asked.push_back(world);
    fetched(0, 1, "kitchen", world);
    return zeph::AssetProgressTracker<>::Complete();
  }
  bool WorldIsOnlyDownloaded(const std::string&) override { return false; }
  bool WorldIsFullyLoaded(const std::string&) override { return asked.size() >= triesNeeded; }

  std::vector<std::string> asked;
  std::size_t triesNeeded = 1;
};

/// The first world is followed by "NewWorld".
struct AnotherWorld : ChangedData {
  AnotherWorld() {
    for (std::string unit : {"ec", "vi", "in", "mi"}) Put("NewWorld/" + unit, Own("USWorld/" + unit));
    JsonNode universe = Own("Universe/un"), worlds = JsonNode::list();
    worlds.add(universe["allWorldIdentifiers"].items().front());
    AddAnother(worlds, "NewWorld");
    universe.set("allWorldIdentifiers", worlds);
    Put("Universe/un", universe);
  }
};

struct WorldContent : Test {
  WorldContent() {
    world.bindInstance<universe::IWorldBundlesManager>(bundles);
    world.bind<WorldDownloadSteps>();
  }
  bool HasData() { return game.Get<IDataLoaderManager>().GetWorldDataLoader("NewWorld").ManifestLoaded(); }

  AnotherWorld content;
  RunningGame game{{.content = {content.path()}, .cloud = packedFolder() / "cloud"}};
  Bundles bundles;
  Container world{&game.driver().container()};
};

TEST_F(WorldContent, IsEnsuredOnlineAndInThreeTries) {
  auto system = world.make<BundleLoaderSystem>();
  game.Do("network off");
  EXPECT_FALSE(finish(system->EnsureWorld("NewWorld", {})));
  EXPECT_FALSE(HasData());

  game.Do("network wifi");
  EXPECT_THROW(finish(system->EnsureWorld("USWorld", {})), std::runtime_error);
  bundles.triesNeeded = 5;
  EXPECT_FALSE(finish(system->EnsureWorld("NewWorld", {})));
  EXPECT_THAT(bundles.asked, SizeIs(3));
  EXPECT_TRUE(finish(system->EnsureWorld("NewWorld", {})));
  EXPECT_TRUE(HasData());
  EXPECT_THAT(game.Signals("PacksBundleDownloadEvent"), SizeIs(Ge(5)));
}

TEST_F(WorldContent, OfTheNextWorldComesWhenThreeMissionsAreLeft) {
  auto system = world.make<NextWorldLoaderSystem>();
  system->Initialize();
  auto& data = game.driver().world().Data();
  for (int left = data.MissionData->missionSystemSettings.unlockWorldMissionAmount - 1; left >= 0; --left) {
    data.StateData->persistentMissionData.completedMissions.Add(toText(left));
    game.driver().container().signals().fire(MissionCompleted{});
    game.Do("run 0.2");
    EXPECT_EQ(HasData(), left <= 3) << left;
  }
  EXPECT_THAT(bundles.asked, ElementsAre("NewWorld"));
}

TEST_F(WorldContent, OfTheNextWorldCostsNoMobileData) {
  auto& data = game.driver().world().Data();
  for (int number = 1; number <= data.MissionData->missionSystemSettings.unlockWorldMissionAmount; ++number)
    data.StateData->persistentMissionData.completedMissions.Add(toText(number));
  auto system = world.make<NextWorldLoaderSystem>();
  game.Do("network mobile");
  system->Initialize();
  game.Do("run 1");
  EXPECT_FALSE(HasData());
  EXPECT_THAT(bundles.asked, IsEmpty());

  game.Do("network wifi");
  game.Do("run 1");
  EXPECT_TRUE(HasData());
  EXPECT_THAT(bundles.asked, ElementsAre("NewWorld"));
}

TEST(Dishes, AreHeldWhileTheyAreOnTheMenu) {
  RunningGame game;
  auto held = [&] {
    std::string dishes;
    const JsonNode answer = game.Do("assets");
    for (auto& consumer : answer["consumers"].items())
      if (consumer["consumer"].text().ends_with("RecipeLoaderSystem"))
        for (auto& address : consumer["holds"].items()) dishes += std::filesystem::path(address.name()).stem();
    return dishes;
  };
  game.Do("run 0.2");
  EXPECT_EQ(held(), "burger");
  EXPECT_TRUE(game.Get<RecipeLoaderSystem>().LoadingComplete());

  game.driver().world().Data().StateData->persistentRecipeData.Find("soup")->isUnlocked = true;
  auto& deck = game.Get<MenuDeckAccessor>();
  deck.RequestDeckChange("soup", "burger");
  game.Do("run 0.2");
  EXPECT_EQ(held(), "soup");
  deck.RequestDeckChange("burger", "soup");
  deck.RequestDeckChange("soup", "burger");  // while the burger is on its way
  game.Do("run 0.2");
  EXPECT_EQ(held(), "soup");
}

}  // namespace
}  // namespace ladle::world
